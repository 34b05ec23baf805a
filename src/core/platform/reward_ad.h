#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/base/delegate.h"
#include "engine/base/singleton.h"

namespace racer::core {

class NativeClass;

// The connection to the native ad module, which controls loading, showing, rewards and retries. The
// module calls the methods OnAd… by name, with the placement's id as text. Without the module no ad
// is ever ready.
class AndroidAdBridge : public engine::MonoSingleton<AndroidAdBridge> {
 public:
  using Action = std::function<void()>;

  void OnCreated() override;

  // Whether there is an ad module. If not, the game must not offer ads.
  bool HasAds() const { return adBridgeClass != nullptr; }
  void LoadAd(int viewId);
  void ShowAd(int viewId);
  bool IsAdLoaded(int viewId) const;
  bool IsAdLoadedWhenShow(int viewId) const;
  bool IsLoadAdOnVideoClose(int viewId) const;
  std::string GetTransferFlowAds() const;

  // Each ad has one callback of each kind. A later registration replaces it.
  void RegisterAdLoaded(int viewId, Action callback) { adLoadedActions[viewId] = callback; }
  void RegisterAdRewarded(int viewId, Action callback) { adRewardedActions[viewId] = callback; }
  void RegisterAdClicked(int viewId, Action callback) { adClickedActions[viewId] = callback; }
  void RegisterAdClosed(int viewId, Action callback) { adClosedActions[viewId] = callback; }
  void RegisterAdFailure(int viewId, Action callback) { adFailureActions[viewId] = callback; }
  // Removes all callbacks.
  void Dispose();

  void OnAdLoaded(const std::string& viewIdString) { Run(adLoadedActions, viewIdString); }
  void OnAdRewarded(const std::string& viewIdString) { Run(adRewardedActions, viewIdString); }
  void OnAdClicked(const std::string& viewIdString) { Run(adClickedActions, viewIdString); }
  void OnAdClosed(const std::string& viewIdString) { Run(adClosedActions, viewIdString); }
  void OnAdFailure(const std::string& viewIdString) { Run(adFailureActions, viewIdString); }
  void OnAdBdImp(const std::string& bdPriceString);

 private:
  using Actions = std::map<int, Action>;
  static void Run(const Actions& actions, const std::string& viewIdString);

  const NativeClass* adBridgeClass = nullptr;
  Actions adLoadedActions, adRewardedActions, adClickedActions, adClosedActions, adFailureActions;

  BOOST_DESCRIBE_CLASS(AndroidAdBridge, (engine::Component), (), (), ())
};

// A place in the game where the player can watch an ad. OnVideoRewarded is raised before
// OnVideoClosed. A newer AppRewardAd with the same id takes over the events.
class AppRewardAd : public engine::Tracked {
 public:
  // Uses the scene's AndroidAdBridge, which must exist.
  static std::shared_ptr<AppRewardAd> Setup(int viewId);
  AppRewardAd(int viewId, AndroidAdBridge& adBridge);

  const int ViewId;
  engine::Event<> OnVideoLoaded, OnVideoRewarded, OnVideoClosed, OnVideoClicked, OnVideoFailure;

  void LoadAd();
  void ShowAd();
  bool IsLoaded() const;
  // Whether an ad can be shown now.
  bool IsLoadedWhenShow() const;

 private:
  void RegisterCallbacks(AndroidAdBridge& adBridge);
};

}  // namespace racer::core
