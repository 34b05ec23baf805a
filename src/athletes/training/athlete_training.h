#pragma once

#include <functional>
#include <memory>

#include "engine/scene/scene_object.h"
#include "roster/athletes/athlete_info.h"

namespace racer::roster {
class SoldierRunBase;
}  // namespace racer::roster
namespace racer::engine {
class ParticleSystem;
}

namespace racer::athletes {

class AthleteAttrPanel;
class AthleteUpgradeBtn;

// Trains the athlete shown on a screen: requests a level, animates the stats, and continues while
// the button is held. Placed on the object that contains the screen's stats and the button.
class AthleteTraining : public engine::Component {
 public:
  // Callbacks to the surrounding screen.
  struct Screen {
    std::function<void(bool)> Lock;  // blocks touches while the server is answering
    std::function<void()> Celebrate;
    // Shows the athlete's new combat power. If `complete` is false, another level follows.
    std::function<void(float speed, bool complete)> ShowPower;
    std::function<void()> LongClick;  // called on a press that may become a long press
  };

  void Setup(Screen value);
  void Show(std::int32_t athleteId);
  // Whether a level has been requested or is being shown.
  bool IsBusy() const;
  // Whether the button is being pressed.
  bool IsPressed() const;
  // Plays the level-up effect around an athlete.
  static void PlayLevelUp(const engine::ParticleSystem& effect,
                          const roster::SoldierRunBase& model);

  void OnCreated() override;

 private:
  std::shared_ptr<roster::AthleteInfo> GetAthlete() const;
  void DoLvUpgrade(float animScale);
  void OnRequestFailed();
  void ShowRecoveredLevel(std::int32_t athleteId);
  void OnUpgradeLv(const pb::AthleteUpgradeLvResp& resp);
  void OnPointsShown(bool wasLongClick);

  engine::Ref<AthleteAttrPanel> attrPanel;
  engine::Ref<AthleteUpgradeBtn> upgradeBtn;

  Screen screen;
  std::int32_t curAthleteId = 0;
  bool isAwaiting = false;  // whether this screen has requested the next level

  BOOST_DESCRIBE_CLASS(AthleteTraining, (Component), (), (), (attrPanel, upgradeBtn))
};

}  // namespace racer::athletes
