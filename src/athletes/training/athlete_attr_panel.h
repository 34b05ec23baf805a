#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/rect_transform.h"
#include "engine/tween/tween.h"
#include "roster/athletes/athlete_info.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::engine {
class CanvasGroup;
class Icon;
class ParticleSystem;
class Shape;
class Text;
}  // namespace racer::engine
namespace racer::ui {
class WrappedSlider;
}

namespace racer::athletes {

// The look of a row when its stat increases. There is one for each size of an increase.
struct AttrItemAnimData {
  engine::Color BgPrepareColor, BgReadyColor, TextReadyColor;
  float UpMarkStartX = 98;   // offset from which the mark slides in
  std::string UpMarkSprite;  // the mark's face
  engine::Ref<engine::ParticleSystem> UpMarkParticle;
};
BOOST_DESCRIBE_STRUCT(AttrItemAnimData, (),
                      (BgPrepareColor, BgReadyColor, TextReadyColor, UpMarkStartX, UpMarkSprite,
                       UpMarkParticle))

// A stat of an athlete. A tap explains it. Template: athletes/attr_row.
class AthleteAttrItem : public engine::Component {
 public:
  void Setup(roster::AthleteAttrType attrType, std::int32_t value);

  // The row's animations during training. The caller runs and stops them.
  engine::Tween PrepareAnim();
  engine::Tween ReadyAnim(int upPoint, std::int32_t upValue, std::int32_t finalValue);
  engine::Tween CompleteAnim();
  roster::AthleteAttrType GetAttrType() const { return AttrType; }

  void OnClick();
  void OnCreated() override;

 private:
  struct Colors {
    engine::Color name, value, ground;
  };

  void ShowValue(std::int32_t value);
  // The template's colors, which are only known after the row has been shown.
  const Colors& GetRestColors();
  engine::Tween LevelAnim(const std::string& icon);

  engine::Ref<engine::Text> nameText, valueText, upValueText;
  engine::Ref<engine::Icon> icon, levelImg;  // icons of the stat and its grade
  engine::Ref<engine::ParticleSystem> levelParticle;
  engine::Ref<engine::Shape> upMarkImg, bgImg;
  engine::Ref<engine::CanvasGroup> upMarkCanvas;
  engine::Ref<engine::RectTransform> content;
  engine::Ref<ui::WrappedSlider> bar;  // progress to the next grade
  std::vector<AttrItemAnimData> animData;

  roster::AthleteAttrType AttrType = roster::AthleteAttrType::Speed;
  engine::Vector2 upMarkFinalPos{0};
  std::optional<Colors> rest;  // unset before the first training

  BOOST_DESCRIBE_CLASS(AthleteAttrItem, (Component), (OnClick), (),
                       (nameText, valueText, upValueText, icon, levelImg, levelParticle, upMarkImg,
                        bgImg, upMarkCanvas, content, bar, animData))
};

// An athlete's stats. Training is animated in three phases: the rows flicker while the server is
// answering, then show their increases one by one, and then return to normal.
class AthleteAttrPanel : public engine::Component {
 public:
  void Show(const roster::AthleteInfo& athlete) { CreateAttr(athlete.BasicInfo); }
  void CreateAttr(const roster::AthleteBasicInfo& basicInfo);

  void ShowPrepareAnim(float animTimeScale);
  // `onPointComplete` runs when all rows have shown their increase.
  void ShowReadyAnim(const pb::AthleteUpgradeLvResp& resp, std::function<void()> onPointComplete);
  void ShowCompleteAnim();
  // Called when the training has failed. The rows return to normal.
  void CancelPrepareAnim();
  void ClearAnim();
  // Whether the rows are showing their increases.
  bool IsRising() const { return static_cast<bool>(readySeq); }
  // Whether any training animation is running.
  bool IsMoving() const { return IsPreparing() || readySeq || completeSeq; }

  void OnDestroyed() override { ClearAnim(); }

 private:
  bool IsPreparing() const { return !prepareSeq.empty() && prepareSeq.front(); }
  void StopPrepare();

  engine::Ref<AthleteAttrItem> itemPerf;
  engine::Ref<engine::SceneObject> itemParent;
  std::optional<ui::InstantiatePool<AthleteAttrItem>> itemPool;
  std::vector<engine::Tween> prepareSeq;  // by row
  engine::Tween readySeq, completeSeq;
  float seqTimeScale = 1;

  BOOST_DESCRIBE_CLASS(AthleteAttrPanel, (Component), (), (), (itemPerf, itemParent))
};

}  // namespace racer::athletes
