/*
 * Judges taps by where a sweeping marker stands on a bar. Show builds the scene and gives
 * StartGame to the panel, Sweep then restarts itself at each end of the bar, and UpdateGame passes
 * taps to Tap. Score and Miss change perfectCount, which sets the duration of the next sweep and
 * the animation speed.
 */
#include "home/games/game_treadmill_dialog.h"

#include "core/audio/audio_controller.h"
#include "engine/animation/animator.h"
#include "engine/effects/particle_system.h"
#include "engine/math/random.h"
#include "home/games/hub_game_base_panel.h"
#include "roster/model/anim_hero_anim.h"

namespace racer::home {

RACER_COMPONENT(TreadmillScene);
RACER_COMPONENT(GameTreadmillDialog);

using engine::Random;
using engine::Tween;
using roster::AnimHeroAnim;

namespace {

// Tests the marker's centre, not its edges, and a centre exactly on the zone's border still
// counts.
bool IsOn(const engine::RectTransform& zone, const engine::RectTransform& marker) {
  return std::abs(marker.GetLocalPosition().x - zone.GetLocalPosition().x) <= zone.GetWidth() / 2;
}

}  // namespace

void GameTreadmillDialog::Show() {
  HubGameDialog::Show();
  background->SetActive(false);
  const float place = animUI->GetAnchoredPosition().y;
  animUI->SetAnchoredY(place - BgMoveDistance);
  Tween::AnchoredMoveY(*animUI, place, BgMoveDuration).OnComplete([this] {
    background->SetActive(true);
  });
  treadmillScene = MakeStage<TreadmillScene>(*treadmillScenePreb);
  treadmillScene->CreateAnimal(dialogContext.AthId);
  arrow->SetAnchoredX(-BgWidth / 2);
  Ready([this] { StartGame(); });
}

void GameTreadmillDialog::StartGame() {
  Sweep(1);
  treadmillScene->treadmill->SetTrigger("Run");
  treadmillScene->Animate(&AnimHeroAnim::Run);
}

void GameTreadmillDialog::Sweep(float side) {
  // Read once per sweep, so a perfect tap speeds up the next sweep, not the current one. Three
  // perfect taps give 3 - 0.5 * 3 = 1.5 s, and from four on it stays at 1 s.
  const float seconds =
      ArrowDoMoveDuration - ArrowDoMoveDurationPerChange * static_cast<float>(perfectCount);
  Tween::LocalMoveX(*arrow, side * BgWidth / 2, std::max(seconds, ArrowDoMoveMinDuration))
      .SetEase(engine::Ease::Linear)
      .OnComplete([this, side] { Sweep(-side); });
}

void GameTreadmillDialog::UpdateGame() {
  if (!failPause && IsTapped()) Tap();
}

void GameTreadmillDialog::Tap() {
  constexpr float Pressed = 70, Free = 100;  // the marker's height
  arrowAnim.Kill();
  arrow->SetHeight(Pressed);
  arrowAnim = Tween::Height(*arrow, Free, 0.1f);
  if (IsOn(*greenBg, *arrow)) {
    // A pending return to Run from an earlier perfect tap would cut this sprint short.
    sprint.Kill();
    treadmillScene->Animate(&AnimHeroAnim::Sprint);
    sprint = engine::DelayedCall(*this, SprintDuration,
                                 [this] { treadmillScene->Animate(&AnimHeroAnim::Run); });
    Score(true);
  } else if (IsOn(*yellowBg, *arrow)) {
    Score(false);
  } else {
    Miss();
  }
  // Comes after Score or Miss to use the new count: 1.4 after two perfect taps, 1.6 from three on,
  // 1 after a miss.
  treadmillScene->SetAnimSpeed(
      std::min(AnimatorInitialSpeed + AnimatorChangePerCount * static_cast<float>(perfectCount),
               AnimatorMaxSpeed));
}

void GameTreadmillDialog::Score(bool perfect) {
  MoveZones();
  // A good tap adds 0, so it neither raises nor resets the count.
  perfectCount += perfect;
  effect->GetTransform().SetLocalPosition(arrow->GetLocalPosition());
  effect->Restart();
  panel->AddScore(perfect);
}

void GameTreadmillDialog::Miss() {
  failPause = true;
  perfectCount = 0;
  // Otherwise the delayed Run could replace the fall.
  sprint.Kill();
  treadmillScene->Animate(&AnimHeroAnim::FallA);
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SFXHubGameMiss);
  engine::DelayedCall(*this, FailInterval, [this] {
    failPause = false;
    treadmillScene->Animate(&AnimHeroAnim::FallARecover);
  });
}

// Moves the zones to the other side of the bar.
void GameTreadmillDialog::MoveZones() {
  constexpr float Farthest = 350;
  Random& random = Random::Shared();
  const float distance = random.Range(BgDoMoveMinRate, BgDoMoveMaxRate) * BgWidth;
  const float x = yellowBg->GetLocalPosition().x;
  const bool isToTheLeft = x != 0 ? x > 0 : random.Value() > 0.5f;
  // The distance is 225 to 450, so anything above 350 is cut to keep the zones on the bar.
  const float place = std::clamp(isToTheLeft ? -distance : distance, -Farthest, Farthest);
  for (const auto& zone : {yellowBg, greenBg}) zone->SetAnchoredX(place);
}

}  // namespace racer::home
