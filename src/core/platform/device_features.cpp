/*
 * Answers both questions from the registered native classes, which it looks up anew on each call,
 * so a class or method that is added or removed counts at once.
 */
#include "core/platform/device_features.h"

#include "core/platform/native_class.h"
#include "core/platform/reg.h"
#include "engine/base/find_value.h"

namespace racer::core {
namespace {

bool HasBridge(const char* method) {
  const auto* const bridge =
      engine::FindValue(NativeClass::All(), Reg::GetJavaClassName("engineInterface.EngineBridge"));
  return bridge && bridge->Has(method);
}

}  // namespace

bool CanSendFeedback() { return HasBridge("rateUs"); }
bool CanVibrate() { return HasBridge("vibrate"); }

}  // namespace racer::core
