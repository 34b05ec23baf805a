#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "athletes/roster/athlete_screens.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::roster {
class SoldierRunBase;
struct BigAnimalData;
}  // namespace racer::roster
namespace racer::engine {
class CanvasGroup;
class Graphic;
class Icon;
class ScrollView;
class Text;
}  // namespace racer::engine
namespace racer::ui {
class AnimatedButton;
}

namespace racer::athletes {

class AthleteBadgePanel;
class AthletePowerPanel;
class AthleteSkillPanel;
class AthleteTraining;
class DressUpPanel;

// The tabs' access to the dialog around them.
struct AthDetailTabVm {
  std::function<std::shared_ptr<roster::AthleteInfo>()> AthInfo;
  std::function<roster::SoldierRunBase*()> RunBase;    // null while loading
  std::function<roster::BigAnimalData&()> AnimalData;  // what the model wears
  std::function<void()> RestoreOwnClothes;             // puts the athlete's own clothes back on
  std::function<void(bool)> PanelLock;                 // blocks touches
  std::function<void(bool hide)> PanelHide;            // for screens that cover the dialog
  std::function<void()> OnAthLvUp;
};

// A tab of the details. Slides in from below and out again.
class AthDetailTab : public engine::Component {
 public:
  engine::Ref<engine::RectTransform> content;
  engine::Ref<engine::CanvasGroup> canvasGroup;

  virtual AthDetailTabType TabType() const = 0;
  virtual void Setup(const AthDetailTabVm& value);
  // Shows the athlete's current state.
  virtual void ShowAthlete(const roster::AthleteInfo& athlete) = 0;
  // Whether an animation is running that updates must not interrupt.
  virtual bool IsBusy() const { return false; }
  // Whether the touch is holding something on the tab, so that it is not a swipe.
  virtual bool HoldsFinger() const { return false; }
  virtual void OnTabShow();
  virtual void OnTabHide() { GetObject().SetActive(false); }
  virtual void ReadyTabHide();  // called before it slides out
  virtual void OnModel() {}     // called when the athlete has appeared on the stage

 protected:
  AthDetailTabVm vm;

 private:
  engine::Ref<engine::SceneObject> headPanel;  // shown next to the athlete, on this tab only

  BOOST_DESCRIBE_CLASS(AthDetailTab, (Component), (content, canvasGroup), (), (headPanel))
};

// A tab's button, which fades between its selected and unselected state.
class AthDetailTabBtn : public engine::Component {
 public:
  AthDetailTabType tabType = AthDetailTabType::None;

  void SetSelected(bool isSelected);

 private:
  engine::Ref<engine::CanvasGroup> selectedGroup, unSelectedGroup;

  BOOST_DESCRIBE_CLASS(AthDetailTabBtn, (Component), (tabType), (),
                       (selectedGroup, unSelectedGroup))
};

// Stats and training on the first page, skill and badges on the second.
class AthDetailAttrTab : public AthDetailTab {
 public:
  AthDetailTabType TabType() const override { return AthDetailTabType::AthAttr; }
  void Setup(const AthDetailTabVm& value) override;
  void ShowAthlete(const roster::AthleteInfo& athlete) override;
  bool IsBusy() const override;
  bool HoldsFinger() const override;
  void OnTabShow() override;

  void ToStarUpgrade();
  void ShowSkillPage() { ScrollTo(1); }
  void OnCreated() override;
  void OnUpdate() override;

 private:
  void ShowLevel(const roster::AthleteInfo& athlete);
  void ShowPower(float speed, bool complete);
  void SnapPage();
  void ScrollTo(int page);
  void ShowPage(int page);
  float GetPageWidth() const;
  float GetPlace() const;

  engine::Ref<AthletePowerPanel> powerPanel;
  engine::Ref<AthleteTraining> training;
  engine::Ref<AthleteSkillPanel> skillPanel, skillCard;  // full description; short description
  engine::Ref<AthleteBadgePanel> badgePanel;
  engine::Ref<engine::Text> levelText;
  engine::Ref<ui::AnimatedButton> starUpgradeBtn;
  engine::Ref<engine::RectTransform> scrollContent;
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<engine::SceneObject> attrBottom;  // on the first page only
  std::vector<engine::Ref<engine::Graphic>> selectPoints;
  std::vector<float> selectPointSize;  // [0] current page, [1] others
  std::vector<engine::Color> selectPointColor;

  engine::Tween scrollAim;
  float firstPageX = 0, pressedPlace = 0;

  BOOST_DESCRIBE_CLASS(AthDetailAttrTab, (AthDetailTab), (ToStarUpgrade, ShowSkillPage), (),
                       (powerPanel, training, skillPanel, skillCard, badgePanel, levelText,
                        starUpgradeBtn, scrollContent, scrollRect, attrBottom, selectPoints,
                        selectPointSize, selectPointColor))
};

// A value in an athlete's race statistics.
class AthDetailCareerItem : public engine::Component {
 public:
  enum ShowType { Number = 0, Pace = 1, Percent = 2 };

  void SetTitle(const std::string& inTitle);
  void SetUp(float inInfo, ShowType showType);  // 0 is shown as "--"
  void SetTimeShow(std::int64_t seconds);       // shows a date, given in Unix seconds

 private:
  engine::Ref<engine::Text> title, info;

  BOOST_DESCRIBE_CLASS(AthDetailCareerItem, (Component), (), (), (title, info))
};

// The athlete's race statistics.
class AthDetailCareerTab : public AthDetailTab {
 public:
  AthDetailTabType TabType() const override { return AthDetailTabType::AthCareer; }
  void ShowAthlete(const roster::AthleteInfo& athlete) override;
  void OnTabShow() override;

 private:
  void MakeItems();

  engine::Ref<AthDetailCareerItem> item;
  engine::Ref<engine::SceneObject> scoreParent, careerParent;
  std::vector<engine::Ref<AthDetailCareerItem>> items;

  BOOST_DESCRIBE_CLASS(AthDetailCareerTab, (AthDetailTab), (), (),
                       (item, scoreParent, careerParent))
};

// The athlete's wardrobe.
class AthDetailSkinTab : public AthDetailTab {
 public:
  AthDetailTabType TabType() const override { return AthDetailTabType::AthSkin; }
  // The wardrobe updates by itself.
  void ShowAthlete(const roster::AthleteInfo&) override {}
  void OnTabShow() override;
  void OnTabHide() override;
  void OnModel() override;

 private:
  engine::Ref<DressUpPanel> dressUpPanel;

  BOOST_DESCRIBE_CLASS(AthDetailSkinTab, (AthDetailTab), (), (), (dressUpPanel))
};

}  // namespace racer::athletes
