/*
 * Declares a lobby that serves both as a scene component and as the HomeUI through which other
 * code reaches the home. Its visibility is the active state of uIContent, so there is no second
 * flag to keep in step. The event handlers ignore what the event contains and read the current
 * values afresh.
 */
#pragma once

#include "economy/resources/currency_manager.h"
#include "engine/scene/scene_object.h"
#include "home/lobby/home_ui.h"

namespace racer::economy {
class PlayerHead;
class PlayerLevelUpdater;
}  // namespace racer::economy
namespace racer::engine {
class Text;
}
namespace racer::social {
struct EventUserInfoUpdate;
}

namespace racer::home {

// What stands over the home room: the player's name and balances, and the ways to everything else.
class CampLobby : public engine::Component, public HomeUI {
 public:
  bool OnShowing() const override { return uIContent->IsActive(); }
  void HideUI(bool hide) override;
  void ModuleShowImmediately(net::ModuleType, std::shared_ptr<MainPanelData>) override;
  void ShopScrollToOrOpen(std::int32_t tabId) override;
  void ShowAnim() override {}

  void OnCreated() override;
  void OnFirstFrame() override;
  void OnDestroyed() override;

  void OpenSettings();
  void OpenRace();

 private:
  // Runs for a change of any resource, which costs one needless redraw if the trophies stayed the
  // same.
  void OnResChange(const economy::EventResChange&) { ShowTrophies(); }
  void OnUserInfoUpdate(const social::EventUserInfoUpdate&) { ShowPlayer(); }
  void ShowTrophies();
  void ShowPlayer();

  // HideUI() switches this object and OnShowing() reads it.
  engine::Ref<engine::SceneObject> uIContent;
  engine::Ref<engine::Text> trophyTxt, nameTxt;
  engine::Ref<economy::PlayerHead> playerHead;
  engine::Ref<economy::PlayerLevelUpdater> levelUpdater;

  BOOST_DESCRIBE_CLASS(CampLobby, (Component), (OpenSettings, OpenRace), (),
                       (uIContent, trophyTxt, nameTxt, playerHead, levelUpdater))
};

}  // namespace racer::home
