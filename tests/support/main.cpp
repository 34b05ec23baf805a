#include <gtest/gtest.h>

#include "engine/host/device.h"

namespace {

// Gives each test an empty data folder of its own.
class FreshData : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    folder = testing::TempDir() + "racer_" + std::to_string(getpid());
    racer::engine::Device::SetDataFolder(folder);
  }
  void OnTestEnd(const testing::TestInfo&) override { std::filesystem::remove_all(folder); }

  std::filesystem::path folder;
};

}  // namespace

// These libraries keep what they have read to the end.
extern "C" const char* __lsan_default_suppressions() { return "leak:libfontconfig\nleak:libicuuc"; }

int main(int argc, char** argv) {
  // Whatever the developer's language, tests read English first.
  setenv("LC_ALL", "C", 1);
  // Nor do they ask the desktop's services.
  setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/none", 1);
  // Sound runs without being heard.
  setenv("ALSOFT_DRIVERS", "null", 0);
  testing::InitGoogleTest(&argc, argv);
  testing::UnitTest::GetInstance()->listeners().Append(new FreshData());
  return RUN_ALL_TESTS();
}
