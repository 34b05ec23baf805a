/*
 * Translates the platform API into calls of native methods by name. Initialize looks up the
 * classes and stores pointers to them; the other methods go through CallNative or Ask, which check
 * the pointer before they use it. Game code can therefore call the API even if a lookup failed.
 */
#include "core/platform/android_api.h"

#include "core/platform/device_features.h"
#include "core/platform/native_class.h"
#include "core/platform/reg.h"
#include "core/settings/game_options.h"
#include "engine/base/log.h"

namespace racer::core {
namespace {

using Text = std::string;

// The native analytics methods take texts, so values of varying type are formatted before the
// call.
std::string ToText(const IPlatformAPI::Any& value) {
  return engine::FormatWith("{0}", {&value, 1});
}

// For methods without a result: the call is dropped if the class was not loaded.
template <class... Args>
void CallNative(const NativeClass* native, const char* method, const Args&... args) {
  if (native) native->Call(method, args...);
}

// The type of otherwise also sets the result type that is requested from the native method. That
// is why callers write Text("0") and -1.0f: a plain "0" would make R a character pointer, and -1
// would make it an int.
template <class R, class... Args>
R Ask(const NativeClass* native, R otherwise, const char* method, const Args&... args) {
  return native ? native->Call<R>(method, args...) : otherwise;
}

}  // namespace

void AndroidAPI::Initialize() {
  const auto load = [](const char* name) {
    return &NativeClass::Load(Reg::GetJavaClassName(name));
  };
  // The first failure ends the block, so the order counts: if AnalyticsHelper cannot be loaded,
  // the three classes before it work, while it and the Firebase helper stay null. The error is
  // logged and the game goes on.
  try {
    activityClass = load("EnginePlayerActivity");
    engineBridgeClass = load("engineInterface.EngineBridge");
    androidUtility = load("util.Utility");
    analyticsHelperClass = load("analytics.AnalyticsHelper");
    firebaseAnalyticsHelperClass = load("analytics.FirebaseAnalyticsHelper");
  } catch (const std::exception& failure) {
    engine::LogError(fmt::format("API initialize failed!\n{}", failure.what()));
  }
}

Text AndroidAPI::GetHttpHeader() { return Ask(androidUtility, Text(), "getHttpHeader"); }
Text AndroidAPI::GetDeviceId() { return Ask(androidUtility, Text(), "getDeviceId"); }
Text AndroidAPI::GetAppId() { return Ask(androidUtility, Text("0"), "getAppId"); }
int AndroidAPI::GetVersionCode() { return Ask(androidUtility, 0, "getVersionCode"); }
float AndroidAPI::GetSafeAreaTopHeight() {
  // The fallback is -1 rather than 0, so it can be told apart from a screen whose safe area
  // reaches the top.
  return Ask(androidUtility, -1.0f, "getSafeAreaTopHeight");
}
bool AndroidAPI::IsAppInstalled(const Text& appStoreId) {
  return Ask(androidUtility, false, "isAppInstalled", appStoreId);
}
bool AndroidAPI::OpenInMarket(const Text& appStoreId) {
  return Ask(androidUtility, false, "openInMarket", appStoreId);
}
void AndroidAPI::CopyToClipboard(const Text& input) {
  CallNative(androidUtility, "copyToClipboard", input);
}

void AndroidAPI::ContactUs() {
  // A loaded bridge is not enough: on desktops, sendFeedback and rateUs are registered only by
  // FakePhone.
  if (CanSendFeedback()) CallNative(engineBridgeClass, "sendFeedback");
}
void AndroidAPI::RateUs() {
  if (CanSendFeedback()) CallNative(engineBridgeClass, "rateUs");
}
void AndroidAPI::Vibrate(int vibrateTime) {
  // The device must be able to vibrate and the player must have left vibration on.
  if (!CanVibrate() || !GameOptions::Instance().IsVibrateOn()) return;
  CallNative(engineBridgeClass, "vibrate", vibrateTime);
}
// Unscrambles, while eudd scrambles. Without the bridge, both return an empty text rather than
// their input.
Text AndroidAPI::eud(const Text& str) { return Ask(engineBridgeClass, Text(), "unscramble", str); }
Text AndroidAPI::eudd(const Text& str) { return Ask(engineBridgeClass, Text(), "scramble", str); }
void AndroidAPI::HidePlatformSplash() { CallNative(engineBridgeClass, "hideSplash"); }
void AndroidAPI::EndPreLoadingAnim() { CallNative(engineBridgeClass, "endPreLoadingAnim"); }
void AndroidAPI::SaveUserInfo(const Text& userId, const Text& token) {
  // Logs only whether the bridge is loaded, so that the user id and token stay out of the log.
  engine::LogInfo(fmt::format("AndroidAPI SaveUserInfo engineBridgeClass => {}",
                              engineBridgeClass ? "loaded" : "missing"));
  CallNative(engineBridgeClass, "saveUserInfo", userId, token);
}

void AndroidAPI::SetLanguage(const Text& language) {
  CallNative(activityClass, "setLanguage", language);
}
void AndroidAPI::RestartShowSplash() { CallNative(activityClass, "restartShowSplash"); }
// Shares the native name logEvent with the overload below; the arguments tell the two apart, so
// their number and types must match the registered methods.
void AndroidAPI::RecordFbAppEvent(const Text& name) { CallNative(activityClass, "logEvent", name); }
void AndroidAPI::RecordFbAppEvent(const Text& name, const Text& valueToSumString,
                                  const Text& paramsString) {
  CallNative(activityClass, "logEvent", name, valueToSumString, paramsString);
}
void AndroidAPI::RecordPurchaseSuccess(const Text& valueToSumString, const Text& paramsString) {
  CallNative(activityClass, "purchaseSuccess", valueToSumString, paramsString);
}

void AndroidAPI::ReportEvent(const Text& category, const Any& action, const Any& label) {
  CallNative(analyticsHelperClass, "sendEvents", category, ToText(action), ToText(label));
}
void AndroidAPI::ReportRealTimeEvent(const Text& category, const Any& action, const Text& label) {
  CallNative(analyticsHelperClass, "sendRealTimeEvents", category, ToText(action), label);
}
void AndroidAPI::ReportBasicAnalytics(const Text& type) {
  CallNative(analyticsHelperClass, "sendBasicEvents", type);
}
void AndroidAPI::ReportEventByFireBase(const Text& eventName, const Text& paramsJson) {
  CallNative(firebaseAnalyticsHelperClass, "sendEvent", eventName, paramsJson);
}

}  // namespace racer::core
