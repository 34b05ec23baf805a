/*
 * Turns a finger lifted from the race into an attack by the tracked athlete. UpdateOperate looks
 * for a touch that has just ended, IsTapped checks what lies under it, and OnClick applies the
 * cooldown. HandlerPlayerOperate then starts the attack, triggers the carried units and sends the
 * input.
 */
#include "engine/base/find_value.h"
#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "net/config/boot_config_manager.h"
#include "progression/unlock/unlock_check.h"
#include "race/athlete/athlete_runner.h"
#include "race/athlete/operate_handler.h"
#include "race/effects/game_effect_manager.h"
#include "race/hud/player_operates.h"
#include "race/room/battle_events.h"
#include "race/units/carry_unit.h"
#include "race/units/game_core_manager.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(PlayerOperateClick);

namespace {

// Returns 0 if the animal has no row, so that such an athlete can attack without waiting.
float GetCoolDown(const AthleteUnitFullData& fullData) {
  const auto& animals = net::BootConfigManager::Animal->AnimalBasic;
  const auto* const row =
      engine::FindValue(animals, fullData.Model ? fullData.Model->BigAnimalData.ModelId : 0);
  return row ? row->AtkTimeConv() : 0;
}

}  // namespace

bool PlayerOperateClick::Unlocked() const {
  return progression::UnlockCheck::ModelUnlock(net::ModuleType::GameAttack);
}

// Checks all fingers, because one finger may be holding the whistle.
void PlayerOperateClick::UpdateOperate() {
  for (const Touch& touch : Input::GetTouches()) {
    // Returns after the first tap, so two fingers lifted in one frame cause one attack.
    if (touch.phase == TouchPhase::Ended && IsTapped(touch.position)) return OnClick();
  }
}

// Returns false if another part of the interface covers the race at this point.
bool PlayerOperateClick::IsTapped(Vector2 screenPoint) const {
  for (const SceneObject* touched : FindTouched(screenPoint)) {
    if (touched == &GetObject()) return true;
    // Other controls do not count as cover, so the search goes on beneath them.
    if (!touched->GetComponent<PlayerOperateBase>()) return false;
  }
  return false;
}

void PlayerOperateClick::OnClick() {
  const AthleteCoreData& athletes = GameCoreManager::Instance().AthleteData;
  const AthleteUnitFullData fullData = athletes.GetFullData(athletes.TrackedUnit);
  const double now = Time::SinceStart();
  // With a cooldown of 2, an attack at 10 blocks a tap at 11.5 but not one at 12.
  if (now - lastOperateTime < GetCoolDown(fullData)) return;
  // A refused attack does not start the cooldown.
  if (HandlerPlayerOperate(fullData)) lastOperateTime = now;
}

bool PlayerOperateClick::HandlerPlayerOperate(const AthleteUnitFullData& fullData) {
  if (!fullData.Data || !fullData.Data->ManualAttack) return false;
  // Without a model there is nothing to animate, but the carried units and the sent input do not
  // depend on it.
  if (fullData.Model) {
    AthleteRunner& athlete = *fullData.Model;
    athlete.OperateHandler->OperateToAttack();
    // Distinguishes the player's own attacks from rivals' attacks.
    GameEffectManager::Instance().ShowEffect("own_attack", {}, athlete.body.Get());
  }
  for (const auto& [id, carried] : fullData.Data->CarryUnitDict) {
    if (carried) carried->OperateToTrigger();
  }
  BattleEventsSender::InputOperate();
  return true;
}

}  // namespace racer::race
