#include "engine/base/crash_report.h"

#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "engine/base/log.h"
#include "engine/data/files.h"

namespace racer::engine {
namespace {

void Crash(const std::filesystem::path& file) {
  CrashReport::Start(file);
  CrashReport::SetUserData("userId", "7");
  CrashReport::SetUserData("userId", "200001");
  for (int i = 1; i <= CrashReport::LogLines + 1; ++i)
    LogInfo(fmt::format("line {} of the log", i));
  std::abort();
}

TEST(CrashReportTest, ACrashLeavesTheLastLinesOfTheLog) {
  const std::filesystem::path file =
      std::filesystem::temp_directory_path() / fmt::format("crash-{}", getpid());
  EXPECT_EXIT(Crash(file), testing::KilledBySignal(SIGABRT), "");
  const std::string report = ReadFile(file).value_or("");
  std::filesystem::remove(file);
  EXPECT_NE(report.find("userId: 200001\nline 2 of the log\n"), report.npos) << report;
  EXPECT_TRUE(report.ends_with("\nline 51 of the log\n")) << report;
}

}  // namespace
}  // namespace racer::engine
