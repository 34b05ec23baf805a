/*
 * Declares the lobby canvas, which implements HomeUI for callers elsewhere and offers click
 * handlers for its buttons. The private steps from ShowSaveFailure() to ExpiredPopup() are run in
 * turn by ShowPendingMessages(). Two flags carry state between frames: isReady holds back the
 * first frame, and hasPendingMessages asks for another pass through the steps.
 */
#pragma once

#include <vector>

#include "engine/scene/scene_object.h"
#include "ui/home/home_ui.h"

namespace racer::core {
struct AdvertiseShowNext;
struct EventStateReceived;
}  // namespace racer::core
namespace racer::progression {
class PlayerLevelUpdater;
}  // namespace racer::progression
namespace racer::home {

class HomeCampModulePanel;
class HomeCampRedDotPanel;
class HomeLayoutControl;
class HomeTabController;

// The lobby: the interface over the living room, and the tabs beside it.
class HomeCampCanvas : public engine::Component, public ui::HomeUI {
 public:
  // Also false if a parent of the content is inactive, unlike the plain IsActive() test in
  // FollowDialogs().
  bool OnShowing() const override;
  bool IsAt(net::ModuleType type) const override;
  void ModuleShowImmediately(net::ModuleType type,
                             std::shared_ptr<ui::MainPanelData> data) override;
  void ShopScrollToOrOpen(std::int32_t tabId) override;

  // Called by the tabs of the navigation bar through the callback set in OnFirstFrame().
  void ModuleClick(net::ModuleType type, bool animated);
  void OnPlayerLevelClick();
  void OnTaskClick();
  void OnHubLayoutClick();
  void ShowMail();

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnLateUpdate() override;

 private:
  void FollowDialogs();
  void HideUI(bool hide);
  void ShowHomeSceneView();
  void ShowOpenParts();
  void CheckModelUnlock();
  bool IsFree() const;
  void ShowPendingMessages();
  void ShowSaveFailure();
  void ShowSignedOut();
  void ShowRefusedReceipts();
  void ShowUnseenRace();
  void ShowLateResults();
  void ShowRaceChange();
  void CheckUpgrade();
  void ShowLateRewards();
  void TriggerHomeGuide();
  void ShowInvitation();
  void ShowLeague();
  void ExpiredPopup();
  // Only notes the request. The next late update in which the lobby is free opens the message, so
  // a publisher never gets a dialog in the middle of its own work.
  void OnMessagePending(const core::AdvertiseShowNext&) { hasPendingMessages = true; }
  void OnStateReceived(const core::EventStateReceived&);

  engine::Ref<engine::SceneObject> uIContent;
  engine::Ref<HomeCampRedDotPanel> homeCampRedDotPanel;
  engine::Ref<HomeCampModulePanel> homeCampModulePanel;
  engine::Ref<progression::PlayerLevelUpdater> levelUpdater;
  std::vector<engine::Ref<HomeLayoutControl>> homeLayoutControls;
  engine::Ref<HomeTabController> homeTab;
  bool isReady = false;
  // Starts as true so that messages left from before the lobby existed are looked for without an
  // event.
  bool hasPendingMessages = true;  // whether something may be waiting to be shown

  BOOST_DESCRIBE_CLASS(HomeCampCanvas, (Component),
                       (OnPlayerLevelClick, OnTaskClick, OnHubLayoutClick, ShowMail), (),
                       (uIContent, homeCampRedDotPanel, homeCampModulePanel, levelUpdater,
                        homeLayoutControls, homeTab))
};

}  // namespace racer::home
