#pragma once

#include <string>

#include "core/events/event_dispatcher.h"
#include "core/platform/platform_api.h"

namespace racer::core {

// Process-wide access to the race's event dispatcher and the platform API.
class Reg {
 public:
  static core::EventDispatcher& EventDispatcher();
  static IPlatformAPI& PlatformAPI();
  // Returns the full name of a native class.
  static std::string GetJavaClassName(const std::string& className);
};

}  // namespace racer::core
