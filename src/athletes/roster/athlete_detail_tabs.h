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

// What the tabs of the details know about the dialog around them.
struct AthDetailTabVm {
  std::function<std::shared_ptr<roster::AthleteInfo>()> AthInfo;
  std::function<roster::SoldierRunBase*()> RunBase;    // null while it loads
  std::function<roster::BigAnimalData&()> AnimalData;  // how the model looks
  std::function<void()> WearOwn;                       // puts it into the athlete's own clothes
  std::function<void(bool)> PanelLock;                 // keeps touches out
  std::function<void(bool hide)> PanelHide;            // for screens that cover the dialog
  std::function<void()> OnAthLvUp;
};

// A page of the details. It comes up from below and goes there again.
class AthDetailTab : public engine::Component {
 public:
  engine::Ref<engine::RectTransform> content;
  engine::Ref<engine::CanvasGroup> canvasGroup;

  virtual AthDetailTabType TabType() const = 0;
  virtual void Setup(const AthDetailTabVm& value);
  // As it is now.
  virtual void ShowAthlete(const roster::AthleteInfo& athlete) = 0;
  // Something moves on the page that no news may cut short.
  virtual bool IsBusy() const { return false; }
  // What the finger holds there is no swipe.
  virtual bool HoldsFinger() const { return false; }
  virtual void OnTabShow();
  virtual void OnTabHide() { GetObject().SetActive(false); }
  virtual void ReadyTabHide();  // it starts to leave

 protected:
  AthDetailTabVm vm;

 private:
  engine::Ref<engine::SceneObject> headPanel;  // what stands beside the athlete on this page only

  BOOST_DESCRIBE_CLASS(AthDetailTab, (Component), (content, canvasGroup), (), (headPanel))
};

// A tab's button, whose two looks fade into each other.
class AthDetailTabBtn : public engine::Component {
 public:
  AthDetailTabType tabType = AthDetailTabType::None;

  void SetSelected(bool isSelected);

 private:
  engine::Ref<engine::CanvasGroup> selectedGroup, unSelectedGroup;

  BOOST_DESCRIBE_CLASS(AthDetailTabBtn, (Component), (tabType), (),
                       (selectedGroup, unSelectedGroup))
};

// Strengths and training on the first page, skill and badges on the second.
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
  engine::Ref<AthleteSkillPanel> skillPanel, skillCard;  // the whole of it, and in short
  engine::Ref<AthleteBadgePanel> badgePanel;
  engine::Ref<engine::Text> levelText;
  engine::Ref<ui::AnimatedButton> starUpgradeBtn;
  engine::Ref<engine::RectTransform> scrollContent;
  engine::Ref<engine::ScrollView> scrollRect;
  engine::Ref<engine::SceneObject> attrBottom;  // on the first page only
  std::vector<engine::Ref<engine::Graphic>> selectPoints;
  std::vector<float> selectPointSize;  // of the current page's point, of the others
  std::vector<engine::Color> selectPointColor;

  engine::Tween scrollAim;
  float firstPageX = 0, pressedPlace = 0;

  BOOST_DESCRIBE_CLASS(AthDetailAttrTab, (AthDetailTab), (ToStarUpgrade, ShowSkillPage), (),
                       (powerPanel, training, skillPanel, skillCard, badgePanel, levelText,
                        starUpgradeBtn, scrollContent, scrollRect, attrBottom, selectPoints,
                        selectPointSize, selectPointColor))
};

// One number of an athlete's career.
class AthDetailCareerItem : public engine::Component {
 public:
  enum ShowType { Number = 0, Pace = 1, Percent = 2 };

  void SetTitle(const std::string& inTitle);
  void SetUp(float inInfo, ShowType showType);  // 0 is nothing yet
  void SetTimeShow(std::int64_t seconds);       // a day, from Unix seconds

 private:
  engine::Ref<engine::Text> title, info;

  BOOST_DESCRIBE_CLASS(AthDetailCareerItem, (Component), (), (), (title, info))
};

// What the athlete has done in races.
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

// What the athlete wears.
class AthDetailSkinTab : public AthDetailTab {
 public:
  AthDetailTabType TabType() const override { return AthDetailTabType::AthSkin; }
  // The wardrobe follows by itself.
  void ShowAthlete(const roster::AthleteInfo&) override {}
  void OnTabShow() override;
  void OnTabHide() override;

 private:
  engine::Ref<DressUpPanel> dressUpPanel;

  BOOST_DESCRIBE_CLASS(AthDetailSkinTab, (AthDetailTab), (), (), (dressUpPanel))
};

}  // namespace racer::athletes
