#pragma once

#include <vector>

#include "core/events/event_change_lang.h"
#include "core/items/reward_data.h"
#include "engine/physics/collider.h"
#include "engine/tween/tween.h"
#include "ui/home/hub_interact.h"

namespace racer::engine {
class Animator;
class SpriteRenderer;
class WorldText;
}  // namespace racer::engine
namespace racer::net {
struct OfflineResLvCfg;
}

namespace racer::economy {

struct EventOfflineResUpdate;

// A gift box at home. Closed it hops, since something is in it.
class OfflineResBox : public engine::Component {
 public:
  using Action = std::function<void()>;

  void ReIdle();
  void OpenIdle(Action onComplete);
  void ClaimAnim(Action onComplete);  // it vanishes
  void SetAniSpeed(float speed);

  void OnCreated() override;

 private:
  void AnimationCallBack(const std::string& evt);

  engine::Ref<engine::Animator> anim;
  Action openComplete, claimComplete;

  BOOST_DESCRIBE_CLASS(OfflineResBox, (Component), (), (), (anim))
};

// The sign above the boxes: packing, with the time until the next one is full, or ready to collect.
class OfflineResTip : public engine::Component {
 public:
  void Setup(bool max, int boxNum, std::function<void()> click);
  void SetTimeText(std::int32_t leftTime);
  // Shrinks away, or comes back.
  engine::Tween Hide(bool hide);

  void OnCreated() override;
  void OnUpdate() override { CheckClick(); }

 private:
  void CheckClick() const;
  void ShowTexts();
  void ShowTime(const std::string& words);
  void OnChangeLang(const core::EventChangeLang&) { ShowTexts(); }

  engine::Ref<engine::SpriteRenderer> timeIcon;
  engine::Ref<engine::WorldText> timeText, msgText;
  std::vector<engine::Ref<engine::SceneObject>> bgs;              // waiting, ready
  std::vector<engine::Color> timeColor, timeIconColor, msgColor;  // the same
  engine::Ref<engine::SceneObject> redDot;
  engine::Ref<engine::WorldText> redDotNum;
  engine::Ref<engine::Collider> touchArea;  // on a layer of its own
  int index = 0;
  bool timeMax = false;
  std::function<void()> onClick;

  BOOST_DESCRIBE_CLASS(OfflineResTip, (Component), (), (),
                       (timeIcon, timeText, msgText, bgs, timeColor, timeIconColor, msgColor,
                        redDot, redDotNum, touchArea))
};

// The gift boxes at home. They pile up as they get ready; once claimed, they open one after another
// and what was in them flies to its counters.
class OfflineResControl : public engine::Component, public ui::IHubControl {
 public:
  // The player uses the furniture on which they stand.
  void OnClick() override;

  void OnFirstFrame() override;
  void OnDestroyed() override;

 private:
  void OnUpdated(const EventOfflineResUpdate&) { ChangeState(); }
  void ChangeState();
  void OnCountDown(std::int32_t leftTime);
  void ShowDetailDialog();

  void GenerateBoxAnim(int boxNum);
  void GenerateBox(int boxNum);
  void ClaimAnim();
  void BoxClaimAnim(engine::Ref<OfflineResBox> box, int index);
  // The sign stands on the pile, and all of the pile can be touched.
  void SetTipPos();
  // The counters show what the player had before, until something lands on them.
  void HoldCounters(int boxes) const;
  void FlyRewards(engine::Vector3 fromPos) const;
  static std::optional<engine::Vector3> CalScreenPos(engine::Vector3 worldPos);

  std::vector<engine::Ref<engine::SceneObject>> boxContent, tipContentPos;  // by number of boxes
  engine::Ref<engine::SceneObject> boxPer;                                  // an OfflineResBox
  engine::Ref<OfflineResTip> tip;
  engine::Ref<engine::SceneObject> tipContent;
  engine::Vector3 boxScale{1}, flyOffset{0};
  std::vector<float> colliderY;  // how high the furniture can be touched, by number of boxes

  std::vector<engine::Ref<OfflineResBox>> boxList;
  int ready = 0;  // boxes that were ready when they were last shown; an empty one stands there, too
  std::int64_t claimTime = -1;  // the last one then
  engine::Tween claimSeq, genAnim;
  const net::OfflineResLvCfg* cfg = nullptr;
  bool isAnimating = false;

  BOOST_DESCRIBE_CLASS(OfflineResControl, (Component), (OnClick), (),
                       (boxContent, tipContentPos, boxPer, tip, tipContent, boxScale, flyOffset,
                        colliderY))
};

}  // namespace racer::economy
