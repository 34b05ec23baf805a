#pragma once

#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::engine {
class CanvasGroup;
class Icon;
class RectTransform;
}  // namespace racer::engine

namespace racer::race {

// The natural skill on the card of an athlete. A shade over it can show how long it still works.
class MatchStateSkill : public engine::Component {
 public:
  void SetUp(int skillId);
  void UpdateSkillSlide(float remainCd, float allCd);
  void ChangeSkillMask(bool hide);
  // It does not work now.
  bool CdOk() const { return remainCd < 1; }

 private:
  engine::Ref<engine::Icon> skillIcon;
  engine::Ref<engine::CanvasGroup> skillMask;      // dims the icon …
  engine::Ref<engine::RectTransform> skillSlider;  // … and is as high as the time that is left
  float remainCd = -1;
  bool isDimmed = true;
  engine::Tween fade;

  BOOST_DESCRIBE_CLASS(MatchStateSkill, (Component), (), (), (skillIcon, skillMask, skillSlider))
};

}  // namespace racer::race
