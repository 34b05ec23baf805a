/*
 * Provides C++ versions of the native classes, so that AndroidAPI can run on a desktop. The Define
 * functions register methods under the mapped class names during static initialization, before
 * AndroidAPI looks them up. Methods with no desktop counterpart only write their name and
 * arguments to NativeCallLog, while others return real data. FakeAds and FakePhone add further
 * methods on request and can play the part of the ad service or the phone.
 */
#include "core/platform/desktop_native.h"

#include <fmt/ranges.h>
#include <openssl/rand.h>

#include "core/platform/native_class.h"
#include "core/platform/reg.h"
#include "core/platform/reward_ad.h"
#include "core/platform/scrambler.h"
#include "core/platform/vibration.h"
#include "core/settings/game_options.h"
#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/localisation.h"
#include "engine/host/device.h"
#include "engine/loop/engine.h"

namespace racer::core {
namespace {

using Text = std::string;

constexpr std::size_t KeptCalls = 1000;
constexpr int AppId = 258, VersionCode = 1550, ServerProtocol = 25;
constexpr std::size_t DeviceIdBytes = 16;

// Written as JSON for the HTTP header, so the short field names are part of the format.
struct BasicInfo {
  int svc = ServerProtocol, cvc = VersionCode;
  Text device = "Linux", uid, chan = "10001", adid, gaid, network = "wifi", lang, pf = "android";
  int appid = AppId;
  BOOST_DESCRIBE_CLASS(BasicInfo, (),
                       (svc, cvc, device, uid, chan, adid, gaid, network, lang, pf, appid), (), ())
};
// Shared by two native methods: saveUserInfo sets uid, and GetHttpHeader sends it. Until then uid
// is empty.
BasicInfo basicInfo;

Text MakeDeviceId() {
  std::array<unsigned char, DeviceIdBytes> bytes;
  // RAND_bytes returns 1 only on success. Throwing is better than an id made from unfilled bytes,
  // which others might guess.
  if (RAND_bytes(bytes.data(), static_cast<int>(bytes.size())) != 1) {
    throw std::runtime_error("no random numbers for a device id");
  }
  // Two digits per byte, with a leading zero: 10 and 255 become "0aff". The 16 bytes thus always
  // give the 32 characters that GetDeviceId checks for.
  return fmt::format("{:02x}", fmt::join(bytes, ""));
}

// Returns the device id. It is a secret, because it grants access to a guest's account. It is
// created once, in a file that only the owner can read.
Text GetDeviceId() {
  const auto file = engine::Device::GetDataFolder() / "device_id";
  // A file of another length, for example one cut short, counts as unusable and is overwritten
  // with a new id.
  if (const auto known = engine::ReadFile(file); known && known->size() == 2 * DeviceIdBytes) {
    return *known;
  }
  const Text fresh = MakeDeviceId();
  engine::WritePrivateFile(file, fresh);
  return fresh;
}

Text GetHttpHeader() {
  // Set at each call, because the language can change while the game runs.
  basicInfo.lang = engine::Localisation::Instance().GetLanguage().code;
  return engine::EncodeBase64(engine::WriteJson(basicInfo));
}

float GetSafeAreaTopHeight() {
  const engine::Host& host = engine::Engine::Instance().GetHost();
  const engine::Rect safe = host.GetSafeArea();
  // The safe area is measured from the lower edge: on a screen 2000 high, with y 50 and height
  // 1850, 100 remain at the top.
  return host.GetScreenSize().y - (safe.y + safe.height);
}

// Creates a native method that only records its calls.
template <class... Args>
auto Note(const char* method) {
  // A call of Note<Text, Text>("sendEvent") with "a" and "b" records "sendEvent a b". The lambda
  // keeps only the pointer to the name, so the name must outlive it, as a literal does.
  return [method](const Args&... args) {
    Text line = method;
    ((line += " " + engine::Format("{0}", args)), ...);
    NativeCallLog::Add(line);
  };
}

// The same name leads to the same class, so FakePhone can add to the bridge that DefineBridge has
// begun.
NativeClass& Define(const char* name) { return NativeClass::All()[Reg::GetJavaClassName(name)]; }

void DefineActivity() {
  Define("EnginePlayerActivity")
      .Add("logEvent", Note<Text>("logEvent"))
      .Add("logEvent", Note<Text, Text, Text>("logEvent"))
      .Add("purchaseSuccess", Note<Text, Text>("purchaseSuccess"))
      .Add("restartShowSplash", Note<>("restartShowSplash"))
      .Add("setLanguage", Note<Text>("setLanguage"));
}

void DefineBridge() {
  Define("engineInterface.EngineBridge")
      .Add("hideSplash", Note<>("hideSplash"))
      .Add("endPreLoadingAnim", Note<>("endPreLoadingAnim"))
      .Add("scramble", [](const Text& text) { return Scramble(text); })
      .Add("unscramble",
           [](const Text& text) { return Scramble(engine::DecodeBase64(text).value_or("")); })
      // Ignores the token, because LoginHelper stores it.
      .Add("saveUserInfo", [](const Text& userId, const Text&) { basicInfo.uid = userId; });
}

// The result types must fit what AndroidAPI requests through Ask, such as int for getVersionCode
// and float for getSafeAreaTopHeight.
void DefineUtility() {
  Define("util.Utility")
      .Add("getHttpHeader", &GetHttpHeader)
      .Add("getDeviceId", &GetDeviceId)
      .Add("getAppId", [] { return std::to_string(AppId); })
      .Add("getVersionCode", [] { return VersionCode; })
      .Add("getSafeAreaTopHeight", &GetSafeAreaTopHeight)
      .Add("isAppInstalled", [](const Text&) { return false; })
      .Add("openInMarket", [](const Text&) { return false; })
      .Add("copyToClipboard",
           [](const Text& text) { engine::Engine::Instance().GetHost().SetClipboard(text); });
}

void DefineAnalytics() {
  Define("analytics.AnalyticsHelper")
      .Add("sendEvents", Note<Text, Text, Text>("sendEvents"))
      .Add("sendRealTimeEvents", Note<Text, Text, Text>("sendRealTimeEvents"))
      .Add("sendBasicEvents", Note<Text>("sendBasicEvents"));
  Define("analytics.FirebaseAnalyticsHelper").Add("sendEvent", Note<Text, Text>("sendEvent"));
}

// Exists only for its initializer, which runs the registrations without a call from elsewhere.
[[maybe_unused]] const bool isDefined = [] {
  DefineActivity();
  DefineBridge();
  DefineUtility();
  DefineAnalytics();
  return true;
}();

}  // namespace

void NativeCallLog::Add(std::string line) {
  // Drops the oldest line at the limit, so the log holds the last 1000 calls.
  if (lines.size() == KeptCalls) lines.erase(lines.begin());
  lines.push_back(std::move(line));
}

void FakeAds::Install() {
  // Reads the set at each call, so ads delivered after Install count too.
  const auto isReady = [](int viewId) { return ready.contains(viewId); };
  Define("adbridge.EngineAdBridge")
      .Add("loadAd", Note<int>("loadAd"))
      .Add("showAd", Note<int>("showAd"))
      .Add("isAdLoaded", isReady)
      .Add("isAdLoadedWhenShow", isReady)
      .Add("isLoadAdOnVideoClose", [](int) { return isLoadedAgain; })
      .Add("getTransferFlowAds", [] { return Text(); });
}

// The three methods exist only as long as this object does. The destructor removes them by name,
// so both lists must agree.
FakePhone::FakePhone() {
  Define("engineInterface.EngineBridge")
      .Add("sendFeedback", Note<>("sendFeedback"))
      .Add("rateUs", Note<>("rateUs"))
      .Add("vibrate", [](int milliseconds) { VibrateDevice(milliseconds); });
}

FakePhone::~FakePhone() {
  for (const char* method : {"sendFeedback", "rateUs", "vibrate"}) {
    Define("engineInterface.EngineBridge").Remove(method);
  }
}

void FakeAds::Deliver(int viewId) {
  // Marked as ready before the bridge is told, so that a listener that asks isAdLoaded at once
  // gets true.
  ready.insert(viewId);
  if (auto bridge = AndroidAdBridge::Instance()) bridge->OnAdLoaded(std::to_string(viewId));
}

void FakeAds::End(int viewId, bool isRewarded) {
  // The ad is used up before the callbacks run. A reward is reported before the closing, and the
  // closing is reported with or without one.
  ready.erase(viewId);
  const auto bridge = AndroidAdBridge::Instance();
  if (!bridge) return;
  if (isRewarded) bridge->OnAdRewarded(std::to_string(viewId));
  bridge->OnAdClosed(std::to_string(viewId));
}

// Only records the call, because desktops cannot vibrate.
void VibrateDevice(std::int64_t milliseconds) {
  NativeCallLog::Add(fmt::format("vibrate {}", milliseconds));
}

void PlatformVibration::VibrateAndroid(std::int64_t milliseconds) {
  // The setting is checked here because VibrateDevice does not. Calls through the native vibrate
  // method are checked in AndroidAPI::Vibrate.
  if (GameOptions::Instance().IsVibrateOn()) VibrateDevice(milliseconds);
}

}  // namespace racer::core
