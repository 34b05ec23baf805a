#pragma once

#include <cmath>

#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::engine {
class CanvasGroup;
class Icon;
class RectTransform;
}  // namespace racer::engine

namespace racer::race {

// The natural skill on an athlete's status card. A shade can show its remaining duration.
class MatchStateSkill : public engine::Component {
 public:
  void SetUp(int skillId);
  void UpdateSkillSlide(float remainCd, float allCd);
  void ChangeSkillMask(bool hide);
  // Whether the skill is inactive. A duration without end counts as inactive.
  bool CdOk() const { return remainCd < 1 || std::isinf(remainCd); }

 private:
  engine::Ref<engine::Icon> skillIcon;
  engine::Ref<engine::CanvasGroup> skillMask;      // dims the icon
  engine::Ref<engine::RectTransform> skillSlider;  // its height is the remaining duration
  float remainCd = -1;
  bool isDimmed = true;
  engine::Tween fade;

  BOOST_DESCRIBE_CLASS(MatchStateSkill, (Component), (), (), (skillIcon, skillMask, skillSlider))
};

}  // namespace racer::race
