#pragma once

#include <sys/types.h>

#include <string>

namespace racer::test {

// Runs one disabled test in a process of its own. Environment variables tell it the rest.
pid_t StartOtherTest(std::string name);

}  // namespace racer::test
