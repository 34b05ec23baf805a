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

int Overflow(int depth) {
  volatile char room[1024] = {static_cast<char>(depth)};
  return depth == 0 ? 0 : Overflow(depth + 1) + room[0];
}

std::string GetReport(const std::filesystem::path& file) {
  const std::string report = ReadFile(file).value_or("");
  std::filesystem::remove(file);
  return report;
}

TEST(CrashReportTest, ACrashLeavesItsPlaceAndTheLastLinesOfTheLog) {
  const std::filesystem::path file =
      std::filesystem::temp_directory_path() / fmt::format("crash-{}", getpid());
  EXPECT_EXIT(
      {
        CrashReport::Start(file);
        Overflow(1);
      },
      testing::KilledBySignal(SIGSEGV), "");
  const std::string overflow = GetReport(file);
  EXPECT_TRUE(overflow.starts_with("SIGSEGV\n")) << overflow;
  EXPECT_NE(overflow.find("_tests("), overflow.npos) << overflow;

  EXPECT_EXIT(Crash(file), testing::KilledBySignal(SIGABRT), "");
  const std::string report = GetReport(file);
  EXPECT_NE(report.find("userId: 200001\nline 2 of the log\n"), report.npos) << report;
  EXPECT_TRUE(report.ends_with("\nline 51 of the log\n")) << report;
}

}  // namespace
}  // namespace racer::engine
