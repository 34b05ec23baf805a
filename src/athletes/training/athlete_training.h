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

// Trains the athlete that a screen shows: asks for a level, lets its strengths rise, and goes on
// while the button is held. Stands where the screen has its strengths and the button.
class AthleteTraining : public engine::Component {
 public:
  // What the screen around does.
  struct Screen {
    std::function<void(bool)> Lock;  // keeps touches out while the server is asked
    std::function<void()> Celebrate;
    // The rating of the grown athlete. While it is not complete another level follows.
    std::function<void(float speed, bool complete)> ShowPower;
    std::function<void()> LongClick;  // a press that may become a hold has begun
  };

  void Setup(Screen value);
  void Show(std::int32_t athleteId);
  // A level is asked for, or its rise is being shown.
  bool IsBusy() const;
  // A finger is on the button.
  bool IsPressed() const;
  // What rises around an athlete that has grown.
  static void PlayLevelUp(const engine::ParticleSystem& effect,
                          const roster::SoldierRunBase& model);

  void OnCreated() override;

 private:
  std::shared_ptr<roster::AthleteInfo> GetAthlete() const;
  void DoLvUpgrade(float animScale);
  void OnRequestFailed();
  void ShowLostLevel(std::int32_t athleteId);
  void OnUpgradeLv(const pb::AthleteUpgradeLvResp& resp);
  void OnPointsShown(bool wasLongClick);

  engine::Ref<AthleteAttrPanel> attrPanel;
  engine::Ref<AthleteUpgradeBtn> upgradeBtn;

  Screen screen;
  std::int32_t curAthleteId = 0;

  BOOST_DESCRIBE_CLASS(AthleteTraining, (Component), (), (), (attrPanel, upgradeBtn))
};

}  // namespace racer::athletes
