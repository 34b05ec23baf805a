/*
 * Creates the dispatcher and the platform API on first use and never deletes them, so references
 * to them stay valid until the process ends.
 */
#include "core/platform/reg.h"

#include "core/platform/android_api.h"
#include "engine/host/device.h"

namespace racer::core {

EventDispatcher& Reg::EventDispatcher() {
  static auto* dispatcher = new core::EventDispatcher();
  return *dispatcher;
}

IPlatformAPI& Reg::PlatformAPI() {
  static auto* api = new AndroidAPI();
  return *api;
}

std::string Reg::GetJavaClassName(const std::string& className) {
  return fmt::format("{}.{}", engine::Device::GetPackageIdentifier(), className);
}

}  // namespace racer::core
