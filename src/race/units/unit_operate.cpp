/*
 * Turns the whistle states of the tracked athlete into feedback: a repeating sound with vibration,
 * a trail, sweat and a shifted camera. UpdateOperateEffect is the entry from the battle states. It
 * drops other units, other skills and arena races, then hands one flag, whether the whistle is in
 * effect, to the steps. OnOperate can also be called directly, and then those checks do not apply.
 * soundAni and playerTrail remember what was last asked for, so a repeated state does not start a
 * second sound loop or trail.
 */
#include "race/units/unit_operate.h"

#include "core/audio/audio_controller.h"
#include "core/platform/vibration.h"
#include "net/account/login_helper.h"
#include "race/athlete/athlete_runner.h"
#include "race/flow/game_flow_manager.h"
#include "race/room/battle_room_manager.h"
#include "race/stage/race_cameras.h"
#include "race/units/game_core_manager.h"
#include "race/units/game_core_setting.h"
#include "race/units/unit_types.h"

namespace racer::race {

namespace {

// Gives false while the game data or the room detail is not there, so the whistle feedback is not
// held back then.
bool IsArenaRace() {
  const auto data = GameFlowManager::Instance().GetGameData();
  return data && data->RoomDetail &&
         data->RoomDetail->GetCompetitionType() == CompetitionType::Arena;
}

// The camera that follows the tracked athlete; null while another camera is active.
GameCameraPlayerFollow* CheckCamera() {
  // The cast of a null pointer or of another camera type gives null, so the caller needs a single
  // check.
  const auto cameras = GameCameraManager::Instance();
  return cameras ? dynamic_cast<GameCameraPlayerFollow*>(
                       cameras->GetCameraBase(cameras->GetCurCameraType()))
                 : nullptr;
}

}  // namespace

void UnitOperate::UpdateOperateEffect(const response::SkillAndBuffState& effectState,
                                      const AthleteUnitFullData& fullData) {
  // Without Data the unit cannot be identified and counts as not tracked.
  const bool isTracked =
      fullData.Data && fullData.Data->UnitId == GameCoreManager::Instance().GetTrackedUnit();
  if (!isTracked || effectState.skillid() != ManualSpeedUpSkill || IsArenaRace()) return;
  // This is StateBegins. Any other flag, such as StateEnds (2), ends the feedback.
  const bool inOperate = effectState.stateflag() == 1;
  ControlSoundEffect(inOperate);
  OnOperate(inOperate, fullData);
  // The camera looks a little ahead while the whistle has an effect.
  constexpr engine::Vector3 accOffsetAdd{-1.5f, -2.5f, 2}, Normal{0, 0, 1};
  if (auto* followCamera = CheckCamera()) {
    // The offset is assigned, not added to the old one, so repeated states do not push the camera
    // further and further.
    followCamera->ExLookOffset = inOperate ? accOffsetAdd : Normal;
  }
}

void UnitOperate::OnOperate(bool inOperate, const AthleteUnitFullData& fullData) {
  // SetTrailEffect and SetSweatEffect dereference the model without a check of their own and rely
  // on this one. Sound and camera do not need the model and work without it.
  if (!fullData.Model) return;
  SetTrailEffect(inOperate, fullData);
  SetSweatEffect(inOperate, fullData);
}

void UnitOperate::ControlSoundEffect(bool inOperate) {
  // The exchange empties soundAni as well as ending the loop. A killed tween left in the member
  // could make the next start look like a loop that is still running.
  if (!inOperate) return std::exchange(soundAni, {}).Kill();
  // Keeps a running loop, because restarting it for each repeated state would bring back the first
  // 0.1 s wait and could keep the sound from ever playing. The choice of whistle below is
  // therefore fixed until the loop is stopped.
  if (soundAni) return;
  const bool isGold = BattleRoomManager::Room().SelectedItem(net::LoginHelper::GetUserId(),
                                                             core::ResType::ItemGoldWhistle);
  const char* sound = isGold ? core::AudioConstant::SfxWhistleGoldContinuous
                             : core::AudioConstant::SfxWhistleNormalContinuous;
  // One round lasts 0.1 + 0.1 = 0.2 s for the gold whistle and 0.1 + 0.2 = 0.3 s for the normal
  // one. The loop has no end of its own, so ControlSoundEffect(false), StopAllOperate or the
  // destructor must kill it.
  soundAni = engine::Sequence()
                 .AppendInterval(0.1f)
                 .AppendCallback([sound] {
                   core::AudioController::PlayShotWithLoad(sound);
                   core::PlatformVibration::Vibrate(GameCoreSetting::CoreConfig().ShockTime,
                                                    core::ImpactStyle::Soft);
                 })
                 .AppendInterval(isGold ? 0.1f : 0.2f)
                 .SetLoops(engine::Endless);
}

void UnitOperate::SetTrailEffect(bool inOperate, const AthleteUnitFullData& fullData) {
  AthleteRunner& model = *fullData.Model;
  // Stores the new request and keeps the previous one for comparison. Two states in a row with
  // flag 1 give hadTrail == inOperate the second time, so the trail is not started again.
  const bool hadTrail = std::exchange(playerTrail, inOperate);
  if (!model.InSkill() || hadTrail == inOperate) return;
  if (inOperate) {
    model.PlayTrailEffect();
  } else {
    model.HideTrailEffect();
  }
}

void UnitOperate::SetSweatEffect(bool inOperate, const AthleteUnitFullData& fullData) {
  if (!fullData.Mono) return;
  const AthleteRunner& model = *fullData.Model;
  const auto& without = GameCoreSetting::NotSkillEffect;
  // A model on the list shows no sweat while it is in its skill, but does outside it. Models that
  // are not listed sweat in both cases.
  const bool isDry = std::ranges::find(without, model.BigAnimalData.ModelId) != without.end();
  fullData.Mono->GetSweatEffect().SetActive(inOperate && !(isDry && model.InSkill()));
}

// Clears only what this object remembers. Sweat, a visible trail and the camera offset are not
// touched here. With playerTrail false, the next whistle counts as a change again.
void UnitOperate::StopAllOperate() {
  std::exchange(soundAni, {}).Kill();
  playerTrail = false;
}

}  // namespace racer::race
