#pragma once

#include <optional>

#include "core/events/app_event.h"
#include "core/events/race_events.h"
#include "engine/ui/pointer_events.h"
#include "race/hud/player_operate_view.h"
#include "race/hud/whistle_breath.h"

namespace racer::race {

struct EventRoomConnected;

// A tap on the race: the athlete attacks and uses what it carries.
class PlayerOperateClick : public PlayerOperateBase {
 public:
  bool Unlocked() const override;
  void UpdateOperate() override;

 private:
  bool IsTapped(engine::Vector2 screenPoint) const;
  void OnClick();
  // Returns false if the athlete cannot attack.
  bool HandlerPlayerOperate(const AthleteUnitFullData& fullData);

  double lastOperateTime = 0;

  BOOST_DESCRIBE_CLASS(PlayerOperateClick, (PlayerOperateBase), (), (), ())
};

// The whistle. While the player holds it, the athlete runs faster and loses stamina. The server
// ends this when no stamina is left.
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
  void ResendHold(const EventRoomConnected&);
  bool OperateReady() const;
  void ShowRecovery();
  void PlayReadyHint();
  void PlayIdleHint();
  void ReleaseHold();
  void ShowReleased();
  void PrepareEffect();
  void MoveBy(float way);

  // The normal and the golden whistle.
  std::vector<engine::Ref<engine::SceneObject>> whistles;
  engine::Ref<engine::SceneObject> content;        // scaled by the animations
  engine::Ref<engine::SceneObject> pressed;        // dims the button while it is pressed
  engine::Ref<engine::SceneObject> shine;          // visible while the whistle works
  engine::Ref<engine::RectTransform> recovery;     // the shade over the button; see ShowRecovery
  engine::Ref<engine::SceneObject> hold, breathe;  // captions: ready, and recovering
  engine::Ref<engine::CanvasGroup> expressionImg;  // pops up when the whistle is blown
  float doMoveOffset = 50;

  engine::Tween showAni, idleAni, expressionAni, scaleAni;
  std::optional<int> holdUnit;  // the athlete for which the whistle is held
  int holdFinger = 0;
  bool goldWhistle = false;
  WhistleBreath whistleBreath;
  engine::Vector3 expressionImgDefScale{1};

  BOOST_DESCRIBE_CLASS(PlayerOperateSpeedUp, (PlayerOperateBase), (), (),
                       (whistles, content, pressed, shine, recovery, hold, breathe, expressionImg,
                        doMoveOffset))
};

// Steering, which no race allows yet.
class PlayerOperateMove : public PlayerOperateBase {
 public:
  bool Unlocked() const override { return false; }

 private:
  BOOST_DESCRIBE_CLASS(PlayerOperateMove, (PlayerOperateBase), (), (), ())
};

}  // namespace racer::race
