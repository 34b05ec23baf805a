#pragma once

#include "progression/guide/common_guide_click.h"

namespace racer::roster {
struct AthleteInfo;
}  // namespace racer::roster
namespace racer::engine {
class Icon;
class Shape;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

// Base class of the cells in all lists of athletes. Shows the athlete in a frame for its rarity,
// with its trait, grade and stars. Guides can point at it.
class AthleteCell : public engine::Component, public progression::ICommonGuideClick {
 public:
  net::GuidePipelineType GetType() const override { return guideType; }
  int GetStep() const override { return guideStep; }
  engine::RectTransform* GetClickTransform() const override { return &GetRect(); }
  ui::AnimatedButton* GetClickButton() const override { return guideButton.Get(); }

 protected:
  void ShowAthlete(const roster::AthleteInfo& athlete);
  void ShowPicture(const std::string& icon, std::int32_t rarityOfItem);
  void ShowTrait(std::int32_t traitId);  // 0: none
  void ShowStars(std::int32_t count);
  void ShowGrade(const std::string& icon);  // of the combat power
  void SetGuide(net::GuidePipelineType type, int step);

 private:
  engine::Ref<engine::Shape> bgRarity;
  engine::Ref<engine::Icon> rewardItem;  // the athlete's icon
  engine::Ref<engine::Icon> runStyleIcon;
  engine::Ref<engine::SceneObject> traitRarity;
  engine::Ref<engine::Shape> trait;
  engine::Ref<engine::Icon> traitIcon;
  engine::Ref<engine::Text> stars;
  engine::Ref<ui::AnimatedButton> guideButton;
  net::GuidePipelineType guideType = net::GuidePipelineType::None;
  int guideStep = 0;

  BOOST_DESCRIBE_CLASS(AthleteCell, (Component), (), (),
                       (bgRarity, rewardItem, runStyleIcon, traitRarity, trait, traitIcon, stars,
                        guideButton))
};

}  // namespace racer::athletes
