#pragma once

#include "economy/resources/currency_manager.h"
#include "engine/scene/scene_object.h"

namespace racer::economy {
class PlayerHead;
class PlayerLevelSlider;
}  // namespace racer::economy
namespace racer::engine {
class Text;
}
namespace racer::social {
struct EventUserInfoUpdate;
}

namespace racer::home {

// What stands over the home room: the player's name and balances, and the ways to everything else.
class CampLobby : public engine::Component {
 public:
  void OnCreated() override;
  void OnFirstFrame() override;
  void OnDestroyed() override;

  void OpenSettings();
  void OpenRace();

 private:
  void OnResChange(const economy::EventResChange&) { ShowBalances(); }
  void OnUserInfoUpdate(const social::EventUserInfoUpdate&) { ShowPlayer(); }
  void ShowBalances();
  void ShowPlayer();

  engine::Ref<engine::Text> coinTxt, milkTxt, gemTxt, trophyTxt, nameTxt;
  engine::Ref<economy::PlayerHead> playerHead;
  engine::Ref<economy::PlayerLevelSlider> levelSlider;

  BOOST_DESCRIBE_CLASS(CampLobby, (Component), (OpenSettings, OpenRace), (),
                       (coinTxt, milkTxt, gemTxt, trophyTxt, nameTxt, playerHead, levelSlider))
};

}  // namespace racer::home
