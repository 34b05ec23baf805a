#pragma once

#include "core/dialog/dialog.h"
#include "progression/player/player_screens.h"

namespace racer::engine {
class LocalisedText;
class Text;
}  // namespace racer::engine

namespace racer::progression {

class PlayerLevelUpgradeDialog : public core::Dialog<LevelChangeCtx> {
 public:
  void Show() override;
  void OnDestroyed() override;

 private:
  using Terms = std::vector<std::string>;

  void ShowUnlocks();
  void ShowLevel();
  // Scales the panel down if several levels at once unlock more than fits.
  void FitToScreen();
  // Adds a title and a line for each term. Does nothing if there are no terms.
  void AddSection(const std::string& title, std::int32_t titleLevel,
                  const engine::SceneObject& line, const Terms& terms);
  void AddLine(const engine::SceneObject& source, const std::string& term,
               std::vector<std::string> arguments = {});

  engine::Ref<engine::LocalisedText> title;
  engine::Ref<engine::Text> level;
  engine::Ref<engine::SceneObject> badge, confetti;
  // Templates of the lines: a title, something unlocked, and something that comes next.
  engine::Ref<engine::SceneObject> unlockTitle, unlockObj, nextObj;
  engine::Ref<engine::SceneObject> unlockParent;
  engine::Ref<engine::SceneObject> scaled;  // parent of the panel, whose own scale is animated
  int lines = 0;

  BOOST_DESCRIBE_CLASS(PlayerLevelUpgradeDialog, (Dialog<LevelChangeCtx>), (), (),
                       (title, level, badge, confetti, unlockTitle, unlockObj, nextObj,
                        unlockParent, scaled))
};

}  // namespace racer::progression
