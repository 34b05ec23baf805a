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

// A gift box at home. Hops while it is closed, to show that it is full.
class OfflineResBox : public engine::Component {
 public:
  using Action = std::function<void()>;

  void ReIdle();
  void OpenIdle(Action onComplete);
  void ClaimAnim(Action onComplete);  // the box disappears
  void SetAniSpeed(float speed);

  void OnCreated() override;

 private:
  void AnimationCallBack(const std::string& evt);

  engine::Ref<engine::Animator> anim;
  Action openComplete, claimComplete;

  BOOST_DESCRIBE_CLASS(OfflineResBox, (Component), (), (), (anim))
};

// The sign above the boxes. Shows either the time until the next box is full, or that boxes are
// ready to collect.
class OfflineResTip : public engine::Component {
 public:
  void Setup(bool max, int boxNum, std::function<void()> click);
  void SetTimeText(std::int32_t leftTime);
  // Shrinks the sign away or brings it back.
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
  std::vector<engine::Ref<engine::SceneObject>> bgs;              // [0] waiting, [1] ready
  std::vector<engine::Color> timeColor, timeIconColor, msgColor;  // [0] waiting, [1] ready
  engine::Ref<engine::SceneObject> redDot;
  engine::Ref<engine::WorldText> redDotNum;
  engine::Ref<engine::Collider> touchArea;  // on its own layer, so that nothing else blocks taps
  int index = 0;
  bool timeMax = false;
  float msgHeight = 0;  // position of msgText when the time is below it
  std::function<void()> onClick;

  BOOST_DESCRIBE_CLASS(OfflineResTip, (Component), (), (),
                       (timeIcon, timeText, msgText, bgs, timeColor, timeIconColor, msgColor,
                        redDot, redDotNum, touchArea))
};

// The pile of gift boxes at home. It grows as boxes fill. When they are claimed, they open one
// after another and their rewards fly to the counters.
class OfflineResControl : public engine::Component, public ui::IHubControl {
 public:
  // Called when the player taps the furniture under the boxes.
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
  // Moves the sign to the top of the pile and makes the whole pile tappable.
  void SetTipPos();
  // Sets the counters back to the balance before the claim, until the rewards land on them.
  void HoldCounters(int boxes) const;
  void FlyRewards(engine::Vector3 fromPos) const;
  static std::optional<engine::Vector3> CalScreenPos(engine::Vector3 worldPos);

  std::vector<engine::Ref<engine::SceneObject>> boxContent, tipContentPos;  // indexed by box
  engine::Ref<engine::SceneObject> boxPer;                                  // an OfflineResBox
  engine::Ref<OfflineResTip> tip;
  engine::Ref<engine::SceneObject> tipContent;
  engine::Vector3 boxScale{1}, flyOffset{0};
  std::vector<float> colliderY;  // height of the furniture's touch area, indexed by box

  std::vector<engine::Ref<OfflineResBox>> boxList;
  int ready = 0;  // full boxes when last shown; if there are none, one empty box is shown
  std::int64_t claimTime = -1;  // LastClaimTime when last shown
  engine::Tween claimSeq, genAnim;
  const net::OfflineResLvCfg* cfg = nullptr;
  bool isAnimating = false;

  BOOST_DESCRIBE_CLASS(OfflineResControl, (Component), (OnClick), (),
                       (boxContent, tipContentPos, boxPer, tip, tipContent, boxScale, flyOffset,
                        colliderY))
};

}  // namespace racer::economy
