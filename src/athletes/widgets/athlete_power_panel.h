#pragma once

#include <string>
#include <vector>

#include "engine/math/math.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::engine {
class Icon;
class ParticleSystem;
class RectTransform;
class Shape;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

// An athlete's combat power and its grade. Counts up when the athlete gets stronger. The
// GoldWhistle style includes the golden whistle's bonus.
class AthletePowerPanel : public engine::Component {
 public:
  enum Style { Plain = 0, GoldWhistle = 1 };

  // `animTimeScale` is the speed of the animation. If `complete` is false, the panel stays
  // enlarged, because another change follows.
  void ShowAthlete(std::int32_t id, int style, bool immediately, float animTimeScale,
                   bool complete);
  void PlayLevelUp();

  void OnDestroyed() override { upAnim.Kill(); }

 private:
  std::int32_t GetPower(int style) const;
  void ChangeImmediately(std::int32_t power, std::int32_t powerLv, int style);
  void UpAnim(std::int32_t power, std::int32_t powerLv, int style, float speed, bool complete);
  void SetBgStyle(int style);

  engine::Ref<engine::Text> powerText;
  std::vector<engine::Color> powerColor;  // by style
  engine::Ref<engine::Icon> powerLvIcon;
  engine::Ref<engine::RectTransform> powerPanel;  // enlarged during a change
  engine::Ref<engine::SceneObject> numBg;         // shown in the GoldWhistle style
  engine::Ref<engine::ParticleSystem> levelUpEffect;
  bool upAnimation = true;

  std::int32_t athleteId = 0, lastAthlete = 0;
  std::int32_t oldPower = 0, lastPowerLv = 0;
  engine::Tween upAnim;

  BOOST_DESCRIBE_CLASS(AthletePowerPanel, (Component), (), (),
                       (powerText, powerColor, powerLvIcon, powerPanel, numBg, levelUpEffect,
                        upAnimation))
};

}  // namespace racer::athletes
