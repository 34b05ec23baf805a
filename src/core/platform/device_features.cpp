#include "core/platform/device_features.h"

#include "core/platform/native_class.h"
#include "core/platform/reg.h"

namespace racer::core {
namespace {

bool HasBridge(const char* method) {
  const auto bridge =
      NativeClass::All().find(Reg::GetJavaClassName("engineInterface.EngineBridge"));
  return bridge != NativeClass::All().end() && bridge->second.Has(method);
}

}  // namespace

bool CanSendFeedback() { return HasBridge("rateUs"); }
bool CanVibrate() { return HasBridge("vibrate"); }

}  // namespace racer::core
