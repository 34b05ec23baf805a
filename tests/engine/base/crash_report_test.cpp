/*
 * Crashes child processes on purpose and reads the reports they leave. EXPECT_EXIT runs the crash
 * in a child that writes to crashFile, then the parent checks the text from GetReport, which also
 * deletes the file for the next test.
 */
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
  for (int i = 1; i <= CrashReport::LogLines + 1; ++i) {
    LogInfo(fmt::format("line {} of the log", i));
    LogError("what fails in each frame");
  }
  std::abort();
}

std::string GetReport(const std::filesystem::path& file) {
  const std::string report = ReadFile(file).value_or("");
  std::filesystem::remove(file);
  return report;
}

// The path is fixed at start-up, before the child is forked, so both processes use the same file.
const std::filesystem::path crashFile =
    std::filesystem::temp_directory_path() / fmt::format("crash-{}", getpid());

#if !__has_feature(address_sanitizer)  // the sanitizer handles this signal itself
// The volatile array and the addition after the call keep each call's 1 KB on the stack, so the
// recursion cannot become a loop.
int Overflow(int depth) {
  volatile char room[1024] = {static_cast<char>(depth)};
  return depth == 0 ? 0 : Overflow(depth + 1) + room[0];
}

TEST(CrashReportTest, StackOverflowIsReportedWithItsPlace) {
  EXPECT_EXIT(
      {
        CrashReport::Start(crashFile);
        Overflow(1);
      },
      testing::KilledBySignal(SIGSEGV), "");
  const std::string overflow = GetReport(crashFile);
  EXPECT_TRUE(overflow.starts_with("SIGSEGV\n")) << overflow;
  EXPECT_NE(overflow.find("_tests("), overflow.npos) << overflow;
}
#endif

TEST(CrashReportTest, ReportEndsWithLastLogLines) {
  EXPECT_EXIT(Crash(crashFile), testing::KilledBySignal(SIGABRT), "");
  const std::string report = GetReport(crashFile);
  // LogLines is 50, so the first of 51 numbered lines has dropped out. The second userId has
  // replaced the first.
  EXPECT_NE(report.find("userId: 200001\nline 2 of the log\n"), report.npos) << report;
  EXPECT_TRUE(report.ends_with("\nline 51 of the log\n")) << report;
}

}  // namespace
}  // namespace racer::engine
