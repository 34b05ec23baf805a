#pragma once

#include <optional>

#include "core/events/app_event.h"
#include "core/events/race_events.h"
#include "engine/ui/pointer_events.h"
#include "race/hud/player_operate_view.h"

namespace racer::race {

struct EventRoomConnected;

// A tap on the race itself: the athlete attacks, and uses what it carries.
class PlayerOperateClick : public PlayerOperateBase {
 public:
  bool Unlocked() const override;
  void UpdateOperate() override;

 private:
  bool IsTapped(engine::Vector2 screenPoint) const;
  void OnClick();
  // False when the athlete may not attack.
  bool HandlerPlayerOperate(const AthleteUnitFullData& fullData);

  double lastOperateTime = 0;

  BOOST_DESCRIBE_CLASS(PlayerOperateClick, (PlayerOperateBase), (), (), ())
};

// The whistle: the athlete runs faster while it is held. Stamina pays for it, and the server ends
// it when there is none left.
class PlayerOperateSpeedUp : public PlayerOperateBase,
                             public engine::PointerDownHandler,
                             public engine::PointerUpHandler {
 public:
  bool Unlocked() const override { return true; }
  void Init() override;
  void Stop() override { idleAni.Kill(); }
  void FixedUpdateOperate() override;
  void OnViewShow() override { MoveBy(doMoveOffset); }
  void OnViewHide() override { MoveBy(-doMoveOffset); }

  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnDestroyed() override;

 private:
  static constexpr float contentDefScale = 1.2f, contentDefScaleTime = 0.2f;

  void SetDefault(core::AppEvent& event);
  void ShowGuide();
  void HandButtonUp(core::AppEvent& event);
  void ChangeFollow(const core::EventChangeFollow& change);
  void TellHold(const EventRoomConnected&);
  bool OperateReady() const;
  void AskToBePressed();
  void ReleaseHold();
  void ShowReleased();
  void PrepareEffect();
  void MoveBy(float way);

  // The button as it is drawn, plain and golden.
  std::vector<engine::Ref<engine::SceneObject>> whistles;
  engine::Ref<engine::SceneObject> content;        // what scales and bounces
  engine::Ref<engine::SceneObject> pressed;        // dims it under the finger, in vain or not
  engine::Ref<engine::SceneObject> shine;          // around it while it works
  engine::Ref<engine::CanvasGroup> expressionImg;  // pops up when the whistle is blown
  float doMoveOffset = 50;

  engine::Tween showAni, idleAni, expressionAni, scaleAni;
  std::optional<int> holdUnit;  // who runs faster
  int holdFinger = 0;
  bool goldWhistle = false;
  engine::Vector3 expressionImgDefScale{1};

  BOOST_DESCRIBE_CLASS(PlayerOperateSpeedUp, (PlayerOperateBase), (), (),
                       (whistles, content, pressed, shine, expressionImg, doMoveOffset))
};

// Steering to the side, which no player has yet.
class PlayerOperateMove : public PlayerOperateBase {
 public:
  bool Unlocked() const override { return false; }

 private:
  BOOST_DESCRIBE_CLASS(PlayerOperateMove, (PlayerOperateBase), (), (), ())
};

}  // namespace racer::race
