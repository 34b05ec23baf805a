#pragma once

#include "core/dialog/dialog.h"
#include "engine/scene/copy.h"
#include "home/games/games_screens.h"
#include "roster/model/game_base_scene.h"

namespace racer::home {

class HubGameBasePanel;

// Base class of the home's games, with the scene behind the interface and the common panel.
class HubGameDialog : public core::Dialog<GameAthlete> {
 public:
  bool HandleBackEvent() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 protected:
  // Called in every frame in which the player's taps count, but not while the game is paused.
  virtual void UpdateGame() {}
  void ShowAppearance() override {}

  template <class Stage>
  engine::Ref<Stage> MakeStage(const engine::SceneObject& preb) {
    auto* const made = engine::Instantiate(preb).GetComponent<Stage>();
    stage = made;
    return made;
  }
  // Call it at the end of Show. `start` runs when the player starts the game.
  void Ready(std::function<void()> start = {});
  // Whether the player has just tapped, but not on the interface.
  static bool IsTapped();

  engine::Ref<HubGameBasePanel> panel;

 private:
  engine::Ref<roster::GameBaseScene> stage;

  BOOST_DESCRIBE_CLASS(HubGameDialog, (Dialog<GameAthlete>), (), (panel), ())
};

}  // namespace racer::home
