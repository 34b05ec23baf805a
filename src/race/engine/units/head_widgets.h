#pragma once

#include "engine/scene/scene_object.h"

namespace racer::engine {
class SpriteText;
}
namespace racer::athletes {
class AthleteTraitTip;
}

namespace racer::race {

// An athlete's race power and its level.
class AthletePowerTip : public engine::Component {
 public:
  void ShowPower(int power, int powerLv, float scale);
  void ShowPowerAnim();
  void HidePower(bool immediately);
};

// The bar over the player's athlete: what is left of its skill, and how often it comes again.
class AthleteSkillSliderTip : public engine::Component {
 public:
  int ModelId = 0;

  void Setup();
  void SetTimeDown(int times, int exTimes);
  void ShowPlayerSlider(float progress);
  void HidePlayerSlider();
};

// The same widgets over athletes outside a race.
class AthleteUnitTip : public engine::Component {
 public:
  engine::SceneObject& GetSelfTag() const { return *selfTag; }
  engine::SpriteText& GetNameText() const { return *nameText; }
  athletes::AthleteTraitTip& GetTraitTip() const { return *traitTip; }
  AthletePowerTip& GetPowerTip() const { return *powerTip; }

 private:
  engine::Ref<engine::SceneObject> selfTag;
  engine::Ref<engine::SpriteText> nameText;
  engine::Ref<athletes::AthleteTraitTip> traitTip;
  engine::Ref<AthletePowerTip> powerTip;
};

}  // namespace racer::race
