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

// One number of a skill, and what the last star added to it; the template athletes/skill_value.
class AthleteSkillDetailItem : public engine::Component {
 public:
  void SetValue(const std::string& value);
  void ShowValueAdd(const std::string& added);
  void DisableValueAdd();

  void OnDestroyed() override { grow.Kill(); }

 private:
  engine::Ref<engine::Shape> textBg;
  std::vector<engine::Color> textBgColor;  // at rest, while something was added
  engine::Ref<engine::Text> skillValueText, skillValueAddText;
  engine::Ref<engine::SceneObject> shiny;
  engine::Tween grow;

  BOOST_DESCRIBE_CLASS(AthleteSkillDetailItem, (Component), (), (),
                       (textBg, textBgColor, skillValueText, skillValueAddText, shiny))
};

// What an athlete's own skill does; templates leave out what they don't show.
class AthleteSkillPanel : public engine::Component {
 public:
  void Setup(const roster::AthleteInfo& athlete);
  // What the present level does better than the one before.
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

// The same in short: of an athlete of the player, or of a species that he could still get.
class AthletePanelMini : public engine::Component {
 public:
  void ShowDetail(std::int32_t athId);

 private:
  engine::Ref<engine::Text> speedValueText, acceleraValueText, countValueText;
  engine::Ref<engine::Text> skillDescText, skillNameText, nameText, toUpgradeText, LvText;
  engine::Ref<engine::SceneObject> LvObj, btnObj;  // the level; the way to a new athlete

  BOOST_DESCRIBE_CLASS(AthletePanelMini, (Component), (), (),
                       (speedValueText, acceleraValueText, countValueText, skillDescText,
                        skillNameText, nameText, toUpgradeText, LvText, LvObj, btnObj))
};

}  // namespace racer::athletes
