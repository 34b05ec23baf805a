#pragma once

#include <string>

#include "core/events/event_dispatcher.h"
#include "core/platform/platform_api.h"

namespace racer::core {

// The two things of which the process has one: the race's event dispatcher and the way to the
// machine's own side.
class Reg {
 public:
  static core::EventDispatcher& EventDispatcher();
  static IPlatformAPI& PlatformAPI();
  // The full name of a class of the native side.
  static std::string GetJavaClassName(const std::string& className);
};

}  // namespace racer::core
