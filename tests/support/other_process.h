#pragma once

#include <sys/types.h>

#include <string>

namespace racer::test {

// Runs one disabled test in its own process. Pass settings to it in environment variables.
pid_t StartOtherTest(std::string name);

}  // namespace racer::test
