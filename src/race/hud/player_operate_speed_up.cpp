/*
 * Runs the whistle button, from the press to the message that reports the hold, along with its
 * animations and sounds. The shared state is holdUnit: it is set while a hold lasts and names the
 * athlete for which it began, so the release reaches the same athlete even if another one is
 * tracked by then. Lifting the finger, following another athlete or Manual_Speed_Finish ends the
 * hold. Meanwhile FixedUpdateOperate reads the tracked athlete's stamina and drives the shine, the
 * shade and the hints. Init has to run first, because it connects the events.
 */
#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "net/account/login_helper.h"
#include "progression/guide/guide_manager.h"
#include "race/athlete/athlete_runner.h"
#include "race/athlete/operate_handler.h"
#include "race/hud/hud_tools.h"
#include "race/hud/player_operates.h"
#include "race/room/battle_events.h"
#include "race/room/battle_room_manager.h"
#include "race/room/game_analyzer.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::race {

using core::OperateSpeedUpType;

using namespace engine;
using core::AppEventType;
using net::GuidePipelineType;

RACER_COMPONENT(PlayerOperateSpeedUp);

namespace {

AthleteUnitFullData GetTrackedAthlete() {
  const AthleteCoreData& athletes = GameCoreManager::Instance().AthleteData;
  return athletes.GetFullData(athletes.TrackedUnit);
}

void PublishSpeedUp(OperateSpeedUpType type) {
  core::Bus().Publish(core::EventOperateSpeedUp{type});
}

}  // namespace

void PlayerOperateSpeedUp::Init() {
  // Read before PrepareEffect first shrinks the image, because every later pop-up grows to this
  // size.
  expressionImgDefScale = expressionImg->GetTransform().GetLocalScale();
  core::EventDispatcher& dispatcher = core::Reg::EventDispatcher();
  dispatcher.AddEventListener(AppEventType::Start_Run,
                              Bind<&PlayerOperateSpeedUp::SetDefault>(this));
  dispatcher.AddEventListener(AppEventType::Manual_Speed_Finish,
                              Bind<&PlayerOperateSpeedUp::HandButtonUp>(this));
  core::Bus().Subscribe<core::EventChangeFollow>(Bind<&PlayerOperateSpeedUp::ChangeFollow>(this));
  core::Bus().Subscribe<EventRoomConnected>(Bind<&PlayerOperateSpeedUp::ResendHold>(this));
}

// Each listener that Init adds to the dispatcher is removed here with the same event and binding.
// A listener added there needs its counterpart here, or the dispatcher would call a destroyed
// object.
void PlayerOperateSpeedUp::OnDestroyed() {
  core::EventDispatcher& dispatcher = core::Reg::EventDispatcher();
  dispatcher.RemoveEventListener(AppEventType::Start_Run,
                                 Bind<&PlayerOperateSpeedUp::SetDefault>(this));
  dispatcher.RemoveEventListener(AppEventType::Manual_Speed_Finish,
                                 Bind<&PlayerOperateSpeedUp::HandButtonUp>(this));
}

void PlayerOperateSpeedUp::SetDefault(core::AppEvent&) {
  constexpr float GrowSeconds = 0.3f;
  content->GetTransform().SetLocalScale(1);
  showAni.Kill();
  // The sequence has to exist before ShowGuide, which appends its wait to it.
  showAni = Sequence(*this);
  auto* const guides = core::Context::FindService<progression::GuideManager>();
  if (guides && !guides->IsFinished(GuidePipelineType::FirstTimeOperate)) ShowGuide();
  showAni.Join(Tween::Scale(*content, contentDefScale, GrowSeconds));

  goldWhistle = BattleRoomManager::Room().SelectedItem(net::LoginHelper::GetUserId(),
                                                       core::ResType::ItemGoldWhistle);
  // Index 0 is the normal whistle and index 1 the golden one. The choice is made anew at each
  // start, and PrepareEffect uses it for the sound.
  for (int i = 0; i < std::ssize(whistles); ++i) whistles[i]->SetActive(i == int{goldWhistle});
}

// New players see two seconds of the race before the whistle appears.
void PlayerOperateSpeedUp::ShowGuide() {
  constexpr float WaitSeconds = 2;
  content->SetActive(false);
  PublishSpeedUp(OperateSpeedUpType::GuideReady);
  // Only this callback shows the content again, so hiding it and appending the callback belong
  // together.
  showAni.AppendInterval(WaitSeconds).AppendCallback([this] {
    content->SetActive(true);
    PublishSpeedUp(OperateSpeedUpType::GuideTrigger);
    // If the athlete has finished, the guide waits for the next race.
    const AthleteCoreData& athletes = GameCoreManager::Instance().AthleteData;
    if (athletes.IsFinish(athletes.TrackedUnit)) return;
    if (auto* const guides = core::Context::FindService<progression::GuideManager>()) {
      guides->InterruptGuides();  // the guide that led into this race would block this guide
      guides->Trigger(GuidePipelineType::FirstTimeOperate, 1);
    }
  });
}

bool PlayerOperateSpeedUp::OperateReady() const {
  const auto race = AnimalsRunManager::Instance();
  const auto athlete = GetTrackedAthlete();
  // Both have to be running, because the race can go on after this athlete has stopped. The
  // pointers are checked first, since either may be null.
  return race && race->IsRunning() && athlete.Data && athlete.Data->Running;
}

void PlayerOperateSpeedUp::OnPointerDown(PointerEvent& event) {
  // The button looks pressed even if no hold begins, for example before the start.
  pressed->SetActive(true);
  // Both animations scale the content, so either would work against the return to the normal size.
  idleAni.Kill();
  scaleAni.Kill();
  scaleAni = Tween::Scale(*content, contentDefScale, contentDefScaleTime);
  // A second finger does not take over a hold. If the athlete is not ready yet, holding on does
  // not start one later: the player has to press again.
  if (!holdUnit && OperateReady()) {
    holdUnit = GameCoreManager::Instance().GetTrackedUnit();
    holdFinger = event.finger;
    PrepareEffect();
    BattleEventsSender::PressHold(true, *holdUnit);
  }
  PublishSpeedUp(OperateSpeedUpType::PointDown);
}

// Releasing a second finger does not end the hold of the first.
void PlayerOperateSpeedUp::OnPointerUp(PointerEvent& event) {
  // Without a hold, any finger passes. This resets a button that was pressed too early, and
  // ReleaseHold then sends nothing.
  if (holdUnit && event.finger != holdFinger) return;
  ReleaseHold();
  ShowReleased();
}

void PlayerOperateSpeedUp::HandButtonUp(core::AppEvent&) {
  // Sends no release, unlike ReleaseHold, because the speed-up is already over. Emptying holdUnit
  // also lets the next press start a new hold while the finger's own release sends nothing.
  if (std::exchange(holdUnit, std::nullopt)) ShowReleased();
}

// Releases the whistle, because it was held for the previous athlete.
void PlayerOperateSpeedUp::ChangeFollow(const core::EventChangeFollow& change) {
  // Restarts even without a hold, because the breath tracked so far belongs to the previous
  // athlete.
  whistleBreath.Restart();
  if (!holdUnit || holdUnit == change.UintId) return;
  ReleaseHold();
  ShowReleased();
}

// Sends whether the whistle is held, because that may have changed while disconnected.
void PlayerOperateSpeedUp::ResendHold(const EventRoomConnected&) {
  whistleBreath.Restart();
  // If nothing is held, holdUnit no longer tells which athlete was meant, so the release is sent
  // for the tracked one.
  BattleEventsSender::PressHold(holdUnit.has_value(),
                                holdUnit.value_or(GameCoreManager::Instance().GetTrackedUnit()));
}

void PlayerOperateSpeedUp::ReleaseHold() {
  // Empties holdUnit before sending, so a second call sends nothing.
  if (const auto unit = std::exchange(holdUnit, std::nullopt))
    BattleEventsSender::PressHold(false, *unit);
}

void PlayerOperateSpeedUp::ShowReleased() {
  pressed->SetActive(false);
  // Turned off at once rather than at the next applied frame.
  shine->SetActive(false);
  GameAnalyzer::RecordWhistleUsed();
  PublishSpeedUp(OperateSpeedUpType::PointUp);
}

void PlayerOperateSpeedUp::PrepareEffect() {
  constexpr float FadeSeconds = 0.2f, ShownSeconds = 0.1f;
  // Quick presses do not restart the pop-up, which lasts 0.2 + 0.1 + 0.2 = 0.5 seconds. They also
  // play no further sound, but OnPointerDown still reports the hold.
  if (expressionAni.IsPlaying()) return;
  core::AudioController::PlayShotWithLoad(goldWhistle ? core::AudioConstant::SfxWhistleGold
                                                      : core::AudioConstant::SfxWhistleNormal);
  const Vector3 shown = expressionImgDefScale, small = shown * 0.5f;
  // Made transparent and half as large before it is activated, so the image does not flash at full
  // size.
  expressionImg->SetAlpha(0);
  expressionImg->GetTransform().SetLocalScale(small);
  expressionImg->GetObject().SetActive(true);
  expressionAni = Sequence(*this);
  expressionAni.Append(Tween::Fade(*expressionImg, 1, FadeSeconds))
      .Join(Tween::Scale(*expressionImg, shown, FadeSeconds).SetEase(Ease::OutBack))
      .AppendCallback([] {
        // Looked up here rather than at the press, because the tracked athlete may have changed
        // during the fade.
        const AthleteUnitFullData athlete = GetTrackedAthlete();
        if (athlete.Model) {
          athlete.Model->OperateHandler->OperateToAcc();
        }
      })
      .AppendInterval(ShownSeconds)
      .Append(Tween::Fade(*expressionImg, 0, FadeSeconds))
      .Join(Tween::Scale(*expressionImg, small, FadeSeconds))
      .OnComplete([this] { expressionImg->GetObject().SetActive(false); });
}

void PlayerOperateSpeedUp::FixedUpdateOperate() {
  const response::UnitState* state = FindUnitState(AnimalsRunManager::Instance()->GetUnitStateMap(),
                                                   GameCoreManager::Instance().GetTrackedUnit());
  // Without stamina data the button keeps its last look.
  if (!state || !state->has_hpprogressstate()) return;
  const response::ProgressState& breath = state->hpprogressstate();
  // Has to come before IsWorking and ShowRecovery, which read the result.
  whistleBreath.Update(GetRatio(breath.progressvalue(), breath.progressmaxvalue()),
                       breath.arrowtype() < 0, holdUnit.has_value());
  shine->SetActive(holdUnit && whistleBreath.IsWorking());
  ShowRecovery();
  const bool isFull = breath.progressvalue() >= breath.progressmaxvalue();
  // Counting idleAni as busy keeps the endless hint from being started again in each applied
  // frame.
  const bool isBusy = holdUnit || idleAni.IsPlaying() || showAni.IsPlaying();
  if (isFull && !isBusy && OperateReady()) PlayIdleHint();
}

// Shades the button while the athlete recovers. If half of the recovery is left, the lower half of
// the button is shaded.
void PlayerOperateSpeedUp::ShowRecovery() {
  const bool isRecovering = whistleBreath.IsRecovering();
  const float rest = whistleBreath.GetRest();
  if (rest != recovery->GetAnchorMax().y) recovery->SetAnchors({0, 0}, {1, rest});
  // The active state of `breathe` serves as the memory of the last call, so the lines below run
  // only when recovery begins or ends.
  if (isRecovering == breathe->IsActive()) return;
  breathe->SetActive(isRecovering);
  hold->SetActive(!isRecovering);
  // Plays once at the end of a recovery, and not under a finger that still holds the whistle.
  if (!isRecovering && !holdUnit) PlayReadyHint();
}

void PlayerOperateSpeedUp::PlayReadyHint() {
  // Grows from 1.2 to 1.44 and returns in 0.2 seconds.
  constexpr float GrowSeconds = 0.15f, Large = contentDefScale * 1.2f;
  scaleAni.Kill();
  scaleAni = Sequence(*this);
  scaleAni.Append(Tween::Scale(*content, Large, GrowSeconds))
      .Append(Tween::Scale(*content, contentDefScale, contentDefScaleTime));
}

void PlayerOperateSpeedUp::PlayIdleHint() {
  constexpr float WaitSeconds = 2, BounceSeconds = 0.2f, LargeScale = contentDefScale * 1.1f;
  idleAni = Sequence(*this);
  idleAni.AppendInterval(WaitSeconds).AppendCallback([this] {
    // Another animation may have changed the size during the wait, so the bounces start from the
    // normal size.
    content->GetTransform().SetLocalScale(contentDefScale);
  });
  // Two bounces between 1.2 and 1.32. With the wait, one round takes 2 + 4 * 0.2 = 2.8 seconds.
  for (const float scale : {LargeScale, contentDefScale, LargeScale, contentDefScale}) {
    idleAni.Append(Tween::Scale(*content, scale, BounceSeconds));
  }
  // Runs until OnPointerDown or Stop kills it.
  idleAni.SetLoops(Endless);
}

// Moves relative to the current position, so showing and hiding have to alternate: 50 and then -50
// lead back to the same place.
void PlayerOperateSpeedUp::MoveBy(float way) {
  constexpr float Seconds = 0.25f;
  Tween::LocalMoveY(*this, GetTransform().GetLocalPosition().y + way, Seconds);
}

}  // namespace racer::race
