/*
 * Judges how long the player holds a button while a marker rises. Show connects the button to
 * StartLift and EndLift, and UpdateGame raises the marker in between. EndLift passes a finished
 * lift to Judge, which scores it or counts a miss and then blocks input for a moment. liftingTime
 * carries the difficulty from lift to lift, and ResetArrow turns it into the marker's speed.
 */
#include "home/games/game_weight_lift_dialog.h"

#include "core/audio/audio_controller.h"
#include "engine/effects/particle_system.h"
#include "engine/loop/time.h"
#include "home/games/hub_game_base_panel.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/soldier_run_base.h"
#include "ui/widgets/long_click_button.h"

namespace racer::home {

RACER_COMPONENT(WeightLiftScene);
RACER_COMPONENT(GameWeightLiftDialog);

using engine::Bind;
using engine::Tween;
using roster::AnimHeroAnim;

void GameWeightLiftDialog::Show() {
  HubGameDialog::Show();
  background->SetActive(false);
  weightLiftScene = MakeStage<WeightLiftScene>(*weightLiftScenePreb);
  weightLiftScene->CreateAnimal(dialogContext.AthId, [this] { HandOverBarbell(); });
  Ready([this] { playUI->SetActive(true); });
  longClickButton->onLongClick += Bind<&GameWeightLiftDialog::StartLift>(this);
  longClickButton->exitLongClick += Bind<&GameWeightLiftDialog::EndLift>(this);
  const float place = animUI->GetAnchoredPosition().x;
  animUI->SetAnchoredX(place - BgMoveDistance);
  Tween::AnchoredMoveX(*animUI, place, BgMoveDuration).OnComplete([this] {
    background->SetActive(true);
  });
  // Also sets the first speed, 300 / 2 = 150 units per second. Without this call arrowSpeed would
  // stay 0 and the marker would not rise.
  ResetArrow(false);
}

// The athlete bends down to the barbell on the floor, which is then replaced by one in the hands.
void GameWeightLiftDialog::HandOverBarbell() {
  constexpr float BendTime = 0.4f, StepTime = 0.2f;
  const engine::Ref athlete = weightLiftScene->RunBase;
  // Hidden at first, but its position already shows where the hands hold a barbell.
  barbell = &engine::Instantiate(*barbellPreb, athlete->barbell.Get());
  barbell->SetActive(false);
  weightLiftScene->Animate(&AnimHeroAnim::WeightIdleDown);
  engine::Sequence(*this)
      .AppendInterval(BendTime)
      .AppendCallback([this, athlete] {
        // Measured after the bend, when the hands are low. Moving the whole athlete by this offset
        // brings the hidden barbell onto the one on the floor, so the swap after the step shows no
        // jump.
        const engine::Vector3 way = weightLiftScene->barbell->GetTransform().GetPosition() -
                                    barbell->GetTransform().GetPosition();
        Tween::Move(*athlete, athlete->GetTransform().GetPosition() + way, StepTime);
      })
      .AppendInterval(StepTime)
      .AppendCallback([this] {
        weightLiftScene->barbell->SetActive(false);
        barbell->SetActive(true);
      });
}

void GameWeightLiftDialog::StartLift() {
  constexpr float UsualSpeed = 250;  // marker speed at which the animation plays at normal speed
  // Refuses presses before the start, during the pause after a lift and while the player is asked
  // about quitting.
  if (!panel->GameStartFlag) return;
  weightLiftScene->Animate(&AnimHeroAnim::WeightFromFloor);
  // The first lift plays at 150 / 250 = 0.6 of the normal speed.
  weightLiftScene->SetAnimSpeed(arrowSpeed / UsualSpeed);
  isLongClick = true;
}

void GameWeightLiftDialog::UpdateGame() {
  if (!isLongClick) return;
  const float y = arrow->GetLocalPosition().y + arrowSpeed * engine::Time::Delta();
  arrow->SetAnchoredY(y);
  // A lift held to the top of the bar ends by itself and is judged there like a release.
  if (y >= progressBg->GetLocalPosition().y + progressBg->GetHeight() / 2) EndLift();
}

void GameWeightLiftDialog::EndLift() {
  // Lets each lift end once. After a lift that ended at the top, the later release finds false
  // here and is not judged again.
  if (!std::exchange(isLongClick, false)) return;
  // A lift cut off by the quit question or a pause is put down without a score or a miss, and
  // liftingTime stays as it is.
  const bool isInterrupted = !panel->GameStartFlag || engine::Time::GetScale() == 0;
  isInterrupted ? PutDown() : Judge();
}

void GameWeightLiftDialog::Judge() {
  constexpr float Pressed = 60, Free = 100;  // the marker's width
  float pause = SuccessInterval;
  if (IsOn(*greenBg)) {
    Score(true);
    // Score has only scheduled ResetArrow, which runs 0.2 s later and so already uses the shorter
    // time. After the first perfect lift that is 1.7 s, or about 176 units per second.
    if (liftingTime > ArrowMinLiftingTime) liftingTime -= ArrowLiftingTimePerChange;
  } else if (IsOn(*yellowBg)) {
    Score(false);
  } else {
    Miss();
    pause = FailInterval;
  }
  arrowAnim.Kill();
  arrow->SetWidth(Pressed);
  arrowAnim = Tween::Width(*arrow, Free, 0.1f);
  IgnoreInput(pause);
}

void GameWeightLiftDialog::Score(bool perfect) {
  PutDown();
  effect->GetTransform().SetLocalPosition(arrow->GetLocalPosition());
  effect->Restart();
  panel->AddScore(perfect);
}

void GameWeightLiftDialog::PutDown() {
  constexpr float Delay = 0.2f;
  weightLiftScene->Animate(&AnimHeroAnim::WeightDownToFloor);
  engine::DelayedCall(*this, Delay, [this] { ResetArrow(true); });
}

void GameWeightLiftDialog::Miss() {
  // Must come before ResetArrow, which derives the speed from it.
  liftingTime = LiftingTime;
  ResetArrow(false);
  weightLiftScene->Animate(&AnimHeroAnim::WeightFall);
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SFXHubGameMiss);
}

// Ignores the player's input for a moment.
void GameWeightLiftDialog::IgnoreInput(float seconds) {
  // This is the panel's own flag, so UpdateGame pauses too.
  panel->GameStartFlag = false;
  engine::DelayedCall(*this, seconds, [this] { panel->GameStartFlag = true; });
}

void GameWeightLiftDialog::ResetArrow(bool isScored) {
  // The marker starts at -300 and gets to 0 after liftingTime seconds, so this speed fits a green
  // zone centred near 0.
  arrowSpeed = ArrowMoveToGreenDistance / liftingTime;
  Tween::LocalMoveY(*arrow, -ArrowMoveToGreenDistance,
                    isScored ? SuccessResetArrowDuration : FailResetArrowDuration)
      .SetEase(isScored ? engine::Ease::Linear : engine::Ease::OutBounce);
}

bool GameWeightLiftDialog::IsOn(const engine::RectTransform& zone) const {
  return std::abs(arrow->GetLocalPosition().y - zone.GetLocalPosition().y) <= zone.GetHeight() / 2;
}

// Removes the barbell, because the athlete's model is reused.
void GameWeightLiftDialog::OnDestroyed() {
  engine::Destroy(barbell);
  HubGameDialog::OnDestroyed();
}

}  // namespace racer::home
