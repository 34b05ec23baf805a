/*
 * Carries ad requests to the native module and its events back to the game. A request goes from
 * AppRewardAd through the scene's bridge to the native class. An event arrives with an id as text;
 * Run finds the action registered for that id, and the action raises the matching event of the
 * AppRewardAd. The bridge looks the native class up only once, on creation, so the class must be
 * registered by then.
 */
#include "core/platform/reward_ad.h"

#include "core/platform/native_class.h"
#include "core/platform/reg.h"
#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/data/text_form.h"

namespace racer::core {

RACER_COMPONENT(AndroidAdBridge);

void AndroidAdBridge::OnCreated() {
  MonoSingleton::OnCreated();
  const auto& classes = NativeClass::All();
  // Stays null without an ad module; requests then do nothing, and queries return false or an
  // empty text. The pointer leads into the map, so the class must stay there while the bridge is
  // in use.
  adBridgeClass = engine::FindValue(classes, Reg::GetJavaClassName("adbridge.EngineAdBridge"));
}

void AndroidAdBridge::LoadAd(int viewId) {
  if (adBridgeClass) adBridgeClass->Call("loadAd", viewId);
}
void AndroidAdBridge::ShowAd(int viewId) {
  if (adBridgeClass) adBridgeClass->Call("showAd", viewId);
}
bool AndroidAdBridge::IsAdLoaded(int viewId) const {
  return adBridgeClass && adBridgeClass->Call<bool>("isAdLoaded", viewId);
}
bool AndroidAdBridge::IsAdLoadedWhenShow(int viewId) const {
  return adBridgeClass && adBridgeClass->Call<bool>("isAdLoadedWhenShow", viewId);
}
bool AndroidAdBridge::IsLoadAdOnVideoClose(int viewId) const {
  return adBridgeClass && adBridgeClass->Call<bool>("isLoadAdOnVideoClose", viewId);
}
std::string AndroidAdBridge::GetTransferFlowAds() const {
  return adBridgeClass ? adBridgeClass->Call<std::string>("getTransferFlowAds") : std::string();
}

void AndroidAdBridge::Dispose() {
  for (Actions* actions : {&adLoadedActions, &adRewardedActions, &adClickedActions,
                           &adClosedActions, &adFailureActions}) {
    actions->clear();
  }
}

void AndroidAdBridge::Run(const Actions& actions, const std::string& viewIdString) {
  int viewId = 0;
  if (!engine::ParseText(viewIdString, viewId)) {
    throw std::invalid_argument("An ad's id is not a number: " + viewIdString);
  }
  const auto* const found = engine::FindValue(actions, viewId);
  // An event without a callback is normal and ignored, unlike an id that is not a number, which
  // throws.
  if (!found || !*found) return;
  // Calls a copy, because the action may register its own replacement.
  const Action action = *found;
  action();
}

void AndroidAdBridge::OnAdBdImp(const std::string& bdPriceString) {
  int bdPrice = 0;
  // A text that cannot be parsed is logged as price 0, next to the text itself.
  if (!engine::ParseText(bdPriceString, bdPrice)) bdPrice = 0;
  engine::LogInfo(fmt::format("OnAdBdImp bdPrice:{} bdPriceString:{}", bdPrice, bdPriceString));
}

std::shared_ptr<AppRewardAd> AppRewardAd::Setup(int viewId) {
  return std::make_shared<AppRewardAd>(viewId, *AndroidAdBridge::Instance());
}

AppRewardAd::AppRewardAd(int viewId, AndroidAdBridge& adBridge) : ViewId(viewId) {
  RegisterCallbacks(adBridge);
}

void AppRewardAd::RegisterCallbacks(AndroidAdBridge& adBridge) {
  // The actions stay in the bridge after the ad is destroyed, so they hold a Ref and do nothing
  // once it is empty.
  const auto raise = [self = engine::Ref<AppRewardAd>(this)](engine::Event<> AppRewardAd::*event) {
    return [self, event] {
      if (self) (self.Get()->*event).Raise();
    };
  };
  adBridge.RegisterAdLoaded(ViewId, raise(&AppRewardAd::OnVideoLoaded));
  adBridge.RegisterAdRewarded(ViewId, raise(&AppRewardAd::OnVideoRewarded));
  adBridge.RegisterAdClicked(ViewId, raise(&AppRewardAd::OnVideoClicked));
  adBridge.RegisterAdFailure(ViewId, raise(&AppRewardAd::OnVideoFailure));
  // Handlers of the closed event run before the next ad is requested. The id is captured by value,
  // so loading goes on even when the AppRewardAd is gone.
  adBridge.RegisterAdClosed(ViewId, [closed = raise(&AppRewardAd::OnVideoClosed), viewId = ViewId,
                                     bridge = engine::Ref<AndroidAdBridge>(&adBridge)] {
    closed();
    if (bridge && bridge->IsLoadAdOnVideoClose(viewId)) bridge->LoadAd(viewId);
  });
}

void AppRewardAd::LoadAd() { AndroidAdBridge::Instance()->LoadAd(ViewId); }
void AppRewardAd::ShowAd() { AndroidAdBridge::Instance()->ShowAd(ViewId); }
bool AppRewardAd::IsLoaded() const { return AndroidAdBridge::Instance()->IsAdLoaded(ViewId); }
bool AppRewardAd::IsLoadedWhenShow() const {
  return AndroidAdBridge::Instance()->IsAdLoadedWhenShow(ViewId);
}

}  // namespace racer::core
