/*
 * Checks that OpenWebPage refuses other schemes, incomplete addresses and options, and hands a web
 * page over unchanged. A script called xdg-open, found first in PATH, takes the place of the
 * browser.
 */
#include "engine/host/device.h"

#include <gtest/gtest.h>

#include <fstream>
#include <thread>

namespace racer::engine {
namespace {

TEST(Device, OnlyWebPagesReachTheBrowser) {
  // A browser that records the requested pages.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("racer_browser_" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  // Streaming a path puts it in quotation marks, so the shell reads it as one word.
  std::ofstream(folder / "xdg-open") << "#!/bin/sh\nprintf '%s|' \"$@\" >> " << folder / "asked";
  std::filesystem::permissions(folder / "xdg-open", std::filesystem::perms::owner_all);
  const std::string path = std::getenv("PATH");
  setenv("PATH", (folder.string() + ":" + path).c_str(), 1);

  for (const char* refused : {"file:///etc/passwd", "javascript:alert(1)", "http://", "",
                              "https://a.example/ b", "--help", "ftp://a.example"}) {
    EXPECT_FALSE(Device::OpenWebPage(refused)) << refused;
  }
  const std::string page = "HTTPS://a.example/?q=$(touch${IFS}x);a&b='c'";
  EXPECT_TRUE(Device::OpenWebPage(page));
  std::string asked;
  // The script may run later than the call returns, so this waits up to 500 * 10 ms = 5 seconds.
  for (int i = 0; i < 500 && asked.empty(); ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    std::getline(std::ifstream(folder / "asked"), asked);
  }
  // A refused address that got through would stand here too, and a split one would contain more
  // than one "|".
  EXPECT_EQ(asked, page + "|");
  setenv("PATH", path.c_str(), 1);
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace racer::engine
