#pragma once

#include "core/dialog/dialog.h"
#include "engine/scene/copy.h"
#include "home/games/games_screens.h"
#include "roster/model/game_base_scene.h"

namespace racer::home {

class HubGameBasePanel;

// What the dialogs of the home's games share: a stage behind the interface, the common panel, and
// the lobby that steps aside.
class HubGameDialog : public core::Dialog<GameAthlete> {
 public:
  bool HandleBackEvent() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 protected:
  // Every frame in which the player's taps count. Never while the game stands still.
  virtual void UpdateGame() {}
  void ShowAppearance() override {}

  template <class Stage>
  engine::Ref<Stage> MakeStage(const engine::SceneObject& preb) {
    auto* const made = engine::Instantiate(preb).GetComponent<Stage>();
    stage = made;
    return made;
  }
  // The last step of opening. The action begins the game.
  void Ready(std::function<void()> start = {});
  // The player has just tapped, and not on the interface.
  static bool IsTapped();

  engine::Ref<HubGameBasePanel> panel;

 private:
  engine::Ref<roster::GameBaseScene> stage;

  BOOST_DESCRIBE_CLASS(HubGameDialog, (Dialog<GameAthlete>), (), (panel), ())
};

}  // namespace racer::home
