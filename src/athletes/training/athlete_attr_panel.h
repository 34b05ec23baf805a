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

// How a row looks when its strength rises by so much; there is one for each grade of a rise.
struct AttrItemAnimData {
  engine::Color BgPrepareColor, BgReadyColor, TextReadyColor;
  float UpMarkStartX = 98;   // from where the mark slides in, seen from its place
  std::string UpMarkSprite;  // its face
  engine::Ref<engine::ParticleSystem> UpMarkParticle;
};
BOOST_DESCRIBE_STRUCT(AttrItemAnimData, (),
                      (BgPrepareColor, BgReadyColor, TextReadyColor, UpMarkStartX, UpMarkSprite,
                       UpMarkParticle))

// One strength of an athlete; the template athletes/attr_row. A tap tells what it is good for.
class AthleteAttrItem : public engine::Component {
 public:
  void Setup(roster::AthleteAttrType attrType, std::int32_t value);

  // What happens in a row during a training. The caller runs them and stops them.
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
  // The template's own, which are there once the row has been seen.
  const Colors& GetRestColors();
  engine::Tween LevelAnim(const std::string& icon);

  engine::Ref<engine::Text> nameText, valueText, upValueText;
  engine::Ref<engine::Icon> icon, levelImg;  // of the strength; of the grade that it has reached
  engine::Ref<engine::ParticleSystem> levelParticle;
  engine::Ref<engine::Shape> upMarkImg, bgImg;
  engine::Ref<engine::CanvasGroup> upMarkCanvas;
  engine::Ref<engine::RectTransform> content;
  engine::Ref<ui::WrappedSlider> bar;  // the way to the next grade
  std::vector<AttrItemAnimData> animData;

  roster::AthleteAttrType AttrType = roster::AthleteAttrType::Speed;
  engine::Vector2 upMarkFinalPos{0};
  std::optional<Colors> rest;  // not before its first training

  BOOST_DESCRIBE_CLASS(AthleteAttrItem, (Component), (OnClick), (),
                       (nameText, valueText, upValueText, icon, levelImg, levelParticle, upMarkImg,
                        bgImg, upMarkCanvas, content, bar, animData))
};

// An athlete's strengths. A training shows in three phases: the rows flicker while the server is
// asked, then tell one by one what it brought, then come to rest.
class AthleteAttrPanel : public engine::Component {
 public:
  void Show(const roster::AthleteInfo& athlete) { CreateAttr(athlete.BasicInfo); }
  void CreateAttr(const roster::AthleteBasicInfo& basicInfo);

  void ShowPrepareAnim(float animTimeScale);
  // The action runs when all rows have told their rise.
  void ShowReadyAnim(const pb::AthleteUpgradeLvResp& resp, std::function<void()> onPointComplete);
  void ShowCompleteAnim();
  // Nothing came of it: the rows come to rest.
  void CancelPrepareAnim();
  void ClearAnim();
  // The rows tell what a training has brought.
  bool IsRising() const { return static_cast<bool>(readySeq); }
  // A training is being shown.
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
