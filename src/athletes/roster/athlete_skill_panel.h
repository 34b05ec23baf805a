#pragma once

#include <string>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::roster {
struct AthleteInfo;
}  // namespace racer::roster
namespace racer::engine {
class Icon;
class Shape;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

// A value of a skill, and its increase from the last star. Template: athletes/skill_value.
class AthleteSkillDetailItem : public engine::Component {
 public:
  void SetValue(const std::string& value);
  void ShowValueAdd(const std::string& added);
  void DisableValueAdd();

  void OnDestroyed() override { grow.Kill(); }

 private:
  engine::Ref<engine::Shape> textBg;
  std::vector<engine::Color> textBgColor;  // [0] normal, [1] with an increase
  engine::Ref<engine::Text> skillValueText, skillValueAddText;
  engine::Ref<engine::SceneObject> shiny;
  engine::Tween grow;

  BOOST_DESCRIBE_CLASS(AthleteSkillDetailItem, (Component), (), (),
                       (textBg, textBgColor, skillValueText, skillValueAddText, shiny))
};

// Describes an athlete's natural skill. Templates omit what they don't show.
class AthleteSkillPanel : public engine::Component {
 public:
  void Setup(const roster::AthleteInfo& athlete);
  // Shows the increase from the previous level.
  void ShowValueAdd(const roster::AthleteInfo& athlete);
  void DisableValueAdd();

  void OnDestroyed() override { upAnim.Kill(); }

 private:
  engine::Ref<engine::Icon> skillIcon;
  engine::Ref<engine::RectTransform> upIcon;
  engine::Ref<engine::Text> skillName, skillDes, skillLv;
  engine::Ref<AthleteSkillDetailItem> speedItem, timesItem, durationItem;
  engine::Tween upAnim;

  BOOST_DESCRIBE_CLASS(AthleteSkillPanel, (Component), (), (),
                       (skillIcon, upIcon, skillName, skillDes, skillLv, speedItem, timesItem,
                        durationItem))
};

// A short description of the skill of an athlete, or of a species that the player does not have
// yet.
class AthletePanelMini : public engine::Component {
 public:
  void ShowDetail(std::int32_t athId);

 private:
  engine::Ref<engine::Text> speedValueText, acceleraValueText, countValueText;
  engine::Ref<engine::Text> skillDescText, skillNameText, nameText, toUpgradeText, LvText;
  // LvObj: the skill's level. btnObj: leads to new athletes, if the player lacks this species.
  engine::Ref<engine::SceneObject> LvObj, btnObj;

  BOOST_DESCRIBE_CLASS(AthletePanelMini, (Component), (), (),
                       (speedValueText, acceleraValueText, countValueText, skillDescText,
                        skillNameText, nameText, toUpgradeText, LvText, LvObj, btnObj))
};

}  // namespace racer::athletes
