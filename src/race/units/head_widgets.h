#pragma once

#include <vector>

#include "engine/effects/sprite_renderer.h"
#include "engine/text/sprite_text.h"
#include "engine/text/world_text.h"
#include "engine/tween/tween.h"
#include "ui/widgets/sprite_slider.h"

namespace racer::athletes {
class AthleteTraitTip;
}

// Widgets that float over athletes.
namespace racer::race {

// An athlete's race power and its level.
class AthletePowerTip : public engine::Component {
 public:
  void ShowPower(int power, int powerLv, float scale);
  void ShowPowerAnim();
  void HidePower(bool immediately);

 private:
  engine::Ref<engine::WorldText> powerText;
  engine::Ref<engine::SpriteRenderer> powerLvIcon;
  engine::Tween powerAnim;
  bool showing = false;

  BOOST_DESCRIBE_CLASS(AthletePowerTip, (Component), (), (), (powerText, powerLvIcon))
};

// The bar over the player's athlete: the rest of its skill's duration, and the uses left.
class AthleteSkillSliderTip : public engine::Component {
 public:
  int ModelId = 0;

  void Setup();
  // Sets the number of remaining uses, and of extra uses gained from buffs.
  void SetTimeDown(int times, int exTimes);
  void ShowPlayerSlider(float progress);
  void HidePlayerSlider();

  void OnDestroyed() override;

 private:
  void UpTimeDown();
  void HideSliderAnim(engine::Ref<engine::WorldText> copy);
  void DoHidePlayerSlider();
  void SetSliderFade(float alpha);
  engine::WorldText& CopyText(int shownTimes, float alpha, float height);
  engine::Color GetTextColor(bool isAdded) const;
  int GetAllTimes() const { return timeDown + exTimeDown; }

  engine::Ref<ui::SpriteSlider> playerSlider;
  engine::Ref<engine::WorldText> timeDownText;
  std::vector<engine::Color> timeDownColor;  // normally, and after the count has grown
  engine::Vector3 normalSliderPos{0};
  float timeDownDefaultY = 0;
  std::vector<engine::Ref<engine::SpriteRenderer>> sliderRenderers;

  int timeDown = 0, exTimeDown = 0;            // latest values
  int lastTimeDown = -1, lastExTimeDown = -1;  // the values that are shown; -1: none yet
  bool timeDownAdd = false;
  bool playerSliderShowing = false;  // the skill is active
  bool playerSliderShow = false;     // bar and count are visible
  bool timeDownHide = false;         // bar and count are fading out
  engine::Tween sliderShowAni, sliderCloseAni, timeDownAni;
  engine::Ref<engine::SceneObject> newTextObj;

  BOOST_DESCRIBE_CLASS(AthleteSkillSliderTip, (Component), (), (),
                       (playerSlider, timeDownText, timeDownColor))
};

// The widgets over an athlete outside a race.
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

  BOOST_DESCRIBE_CLASS(AthleteUnitTip, (Component), (), (), (selfTag, nameText, traitTip, powerTip))
};

}  // namespace racer::race
