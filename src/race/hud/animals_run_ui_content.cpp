/*
 * Runs the race's HUD from two sides: events drive the countdown and the start, while direct calls
 * bring in applied frames and rendered frames. An applied frame only stores the tracked unit's
 * distance as a target, and the slider then glides towards it on rendered frames.
 * ShowSliderProgressDetail has to come before that, because it sets the slider's range to the
 * map's length. Sliding the top bar in and out shares one flag and one tween, so repeated calls
 * are harmless and the two moves do not compete.
 */
#include "race/hud/animals_run_ui_content.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/platform/reg.h"
#include "core/platform/vibration.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/loop/time.h"
#include "engine/ui/canvas.h"
#include "engine/widgets/slider.h"
#include "race/hud/ath_tracked_view.h"
#include "race/hud/athlete_badge_game_view.h"
#include "race/hud/athlete_item_view.h"
#include "race/hud/athlete_state_view.h"
#include "race/hud/progress_markers.h"
#include "race/hud/run_view_handler.h"
#include "race/room/battle_room_manager.h"
#include "race/stage/game_maps.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"
#include "race/units/game_core_setting.h"

namespace racer::race {

using namespace engine;
using core::AppEventType;

RACER_COMPONENT(AnimalsRunUIContent);

void AnimalsRunUIContent::OnCreated() {
  prepareUI->SetActive(true);
  HideMatchLayer();
  // Keeps the position from the scene, because ShowCountDown moves the image away and needs a
  // fixed place to return to. The same holds for the top bar's y below.
  countDownPos = countDownImg->GetAnchoredPosition();
  countDownImg->GetObject().SetActive(false);
  topContentStartPosY = topContentTrans->GetAnchoredPosition().y;
  core::EventDispatcher& dispatcher = core::Reg::EventDispatcher();
  dispatcher.AddEventListener(AppEventType::Start_Run, Bind<&AnimalsRunUIContent::StartRun>(this));
  dispatcher.AddEventListener(AppEventType::Start_Run_Count_Down,
                              Bind<&AnimalsRunUIContent::UpdateCountDown>(this));
  core::Bus().Subscribe<core::EventAthleteAllReachFinish>(
      Bind<&AnimalsRunUIContent::AllReachFinish>(this));
}

void AnimalsRunUIContent::OnDestroyed() {
  core::EventDispatcher& dispatcher = core::Reg::EventDispatcher();
  dispatcher.RemoveEventListener(AppEventType::Start_Run,
                                 Bind<&AnimalsRunUIContent::StartRun>(this));
  dispatcher.RemoveEventListener(AppEventType::Start_Run_Count_Down,
                                 Bind<&AnimalsRunUIContent::UpdateCountDown>(this));
}

void AnimalsRunUIContent::ShowMatchLayer() {
  matchUICanvas->GetObject().SetActive(true);
  matchUICanvas->SetSortingLayer("UI");
}

void AnimalsRunUIContent::HideMatchLayer() { matchUICanvas->GetObject().SetActive(false); }

void AnimalsRunUIContent::SetUp(AthleteCoreData& coreData) {
  athleteStateView->SetUp(coreData);
  runViewHandler->InitView();
}

void AnimalsRunUIContent::ShowSliderProgressDetail() {
  ShowMatchLayer();
  prepareUI->SetActive(true);
  countDownImg->GetObject().SetActive(false);

  auto* const maps = core::Context::FindService<GameMaps>();
  const MapData* map = maps ? maps->GetMapData(BattleRoomManager::Room().MapId) : nullptr;
  // Without the map service or the map's data, the length is 0 and the slider gets the range 0 to
  // 0.
  const int length = map ? map->MapLength : 0;
  sliderTargetValue = 0;
  progressSlide->SetRange(0, static_cast<float>(length));
  progressSlide->SetValue(0);
  animalsTipContentMag->ItemCreate(length);
}

// The value is 1 for "ready" and 0 for "go". Higher values show nothing.
void AnimalsRunUIContent::UpdateCountDown(core::AppEvent& event) {
  prepareUI->SetActive(true);
  const int viewData = event.GetValue<int>();
  // Higher steps still show prepareUI, but return before any sound, vibration or image.
  if (viewData > 1) return;
  const bool isGo = viewData == 0;
  core::AudioController::PlayShotWithLoad(isGo ? core::AudioConstant::SfxCommonStart
                                               : core::AudioConstant::SfxCountdown);
  core::PlatformVibration::Vibrate(GameCoreSetting::CoreConfig().ShockTime,
                                   isGo ? core::ImpactStyle::Heavy : core::ImpactStyle::Rigid);
  cheer->SetActive(isGo);
  ShowCountDown(isGo);
}

void AnimalsRunUIContent::ShowCountDown(bool isGo) {
  constexpr float Seconds = 0.5f, LargeScale = 1.5f, Rise = 10;
  readySprite->SetActive(!isGo);
  goSprite->SetActive(isGo);
  countDownImg->GetObject().SetActive(true);
  // The image starts at 1.5 times its size and 10 units off in y, then settles at its stored place
  // within half a second. The former sequence is killed first, so that "ready" cannot go on moving
  // the image once "go" has begun.
  countDownImg->SetLocalScale(LargeScale);
  countDownImg->SetAnchoredPosition(countDownPos + Vector2(0, Rise));
  countDownAnim.Kill();
  countDownAnim = Sequence();
  countDownAnim.Join(Tween::Scale(*countDownImg, 1, Seconds).SetEase(Ease::InBack))
      .Join(Tween::AnchoredMove(*countDownImg, countDownPos, Seconds).SetEase(Ease::InBack));
}

void AnimalsRunUIContent::StartRun(core::AppEvent&) {
  prepareUI->SetActive(false);
  ShowMatchLayer();
  countDownImg->GetObject().SetActive(false);
  ShowSliderProgress();
}

// Ignores a repeated call, because Start_Run is dispatched twice.
void AnimalsRunUIContent::ShowSliderProgress() {
  constexpr float Overshoot = 2;
  if (isShowSlider) return;
  isShowSlider = true;
  topContentTrans->GetObject().SetActive(true);
  // Stops a slide-out that is still running, which would otherwise deactivate the bar at its end.
  topMove.Kill();
  // The stored y is the bar's place outside the view, and the shown place is 200 below it. A
  // stored y of 150, for example, gives a target of -50, which OutBack passes a little before it
  // settles.
  topMove = Tween::AnchoredMoveY(*topContentTrans, topContentStartPosY - SliderDoMoveY,
                                 SliderDoMoveDuration)
                .SetEase(Ease::OutBack, Overshoot);
  runViewHandler->ShowView();
  Tween::AnchoredMoveX(*leftContentTrans, 0, SliderDoMoveDuration);
  Tween::AnchoredMoveX(*rightContentTrans, 0, SliderDoMoveDuration);
}

void AnimalsRunUIContent::HideSliderProgress() {
  // OnReachFinish can call this more than once, and only the first call after the bar was shown
  // may start the move.
  if (!isShowSlider) return;
  isShowSlider = false;
  topMove.Kill();
  // Deactivates the bar when it has moved out, because it would still be visible beside a notch.
  topMove = Tween::AnchoredMoveY(*topContentTrans, topContentStartPosY, SliderDoMoveDuration)
                .OnComplete([this] { topContentTrans->GetObject().SetActive(false); });
}

void AnimalsRunUIContent::UpdateRunCampAnimalsTip(const UnitDistances& distances) {
  animalsTipContentMag->UpdateItemsAbsPos(distances);
  const auto* const tracked =
      engine::FindValue(distances, GameCoreManager::Instance().GetTrackedUnit());
  // If the tracked unit has no distance in this frame, the last target stays, so that the slider
  // does not run back to 0.
  if (tracked) sliderTargetValue = *tracked;
}

// Starts the drum roll so that its last beat falls on the countdown's first step.
void AnimalsRunUIContent::RollDrums() {
  constexpr int FramesBeforeStart = 56, Late = 5;
  const auto race = AnimalsRunManager::Instance();
  const int due = GameCoreSetting::RunStartFrame() - FramesBeforeStart;
  // The window is five frames wide, so the roll still starts if the exact frame is passed over.
  // With a start frame of 100, it can begin in frames 44 to 48. If the first call comes after
  // that, there is no roll, because it would end too late.
  if (race && race->GetFrameId() >= due && race->GetFrameId() < due + Late) {
    drumRoll->SetActive(true);
  }
}

void AnimalsRunUIContent::UpdateFrameEntity(const UnitStateMap& unitStateMap) {
  RollDrums();
  badgeView->UpdateView(unitStateMap);
  athleteStateView->UpdateView(unitStateMap);
  athleteItemView->UpdateView(unitStateMap);
  trackedView->UpdateView(unitStateMap);
}

void AnimalsRunUIContent::UpdateRankSlideLerp() {
  const float value = progressSlide->GetValue(), way = sliderTargetValue - value;
  // Once the slider is within 0.01 of the target, it is left alone, which spares needless updates.
  if (std::abs(way) <= 0.01f) return;
  // Moves by a share of the remaining way, so the slider slows down near the target. With an
  // interpolation of 5 and a frame of 0.02 seconds, the share is 0.1, and a slider at 100 with the
  // target 200 goes to 110. The limit of 1 keeps a long frame from carrying it past the target.
  progressSlide->SetValue(
      value + way * std::min(GameCoreSetting::SliderLerpInterpolation * Time::Delta(), 1.0f));
}

void AnimalsRunUIContent::OnReachFinish(const AthleteUnitFullData& fullData) {
  // The run views go only when the tracked unit finishes, whereas the progress bar below goes at
  // any call, even one without data.
  if (fullData.Data && fullData.Data->UnitId == GameCoreManager::Instance().GetTrackedUnit()) {
    runViewHandler->HideView();
  }
  HideSliderProgress();
}

void AnimalsRunUIContent::OnStopGame() { HideMatchLayer(); }

}  // namespace racer::race
