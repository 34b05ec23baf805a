#include "support/other_process.h"

#include <gtest/gtest.h>
#include <spawn.h>

namespace racer::test {

pid_t StartOtherTest(std::string name) {
  std::string filter = "--gtest_filter=" + std::move(name);
  std::string disabled = "--gtest_also_run_disabled_tests", brief = "--gtest_brief=1";
  char* arguments[] = {program_invocation_name, filter.data(), disabled.data(), brief.data(),
                       nullptr};
  // Turns off sharding for the new process, which could otherwise skip its only test.
  unsetenv("GTEST_TOTAL_SHARDS");
  unsetenv("GTEST_SHARD_INDEX");
  pid_t process = 0;
  EXPECT_EQ(posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, arguments, environ), 0);
  return process;
}

}  // namespace racer::test
