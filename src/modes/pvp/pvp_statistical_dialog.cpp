/*
 * Shows the player's rank, time, pace, track and weather after a race, and makes the athlete's
 * model react to the result. Show fills the views and starts the slide-in. The reaction starts
 * there too if the finish animation is already over, and otherwise when its end event arrives. The
 * player can continue only after the slide-in, and OnContinue then closes the dialog and runs the
 * callback from the context. The room and the tracked unit come from shared race managers, so they
 * must still describe this race while the dialog is open.
 */
#include "modes/pvp/pvp_statistical_dialog.h"

#include "core/events/event_bus.h"
#include "core/kits/game_utils.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/effects/particle_system.h"
#include "engine/render/texture.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "race/athlete/athlete_runner.h"
#include "race/athlete/high_five_anim.h"
#include "race/results/complete_medal.h"
#include "race/room/battle_room_manager.h"
#include "race/stage/game_env_mgr.h"
#include "race/stage/game_maps.h"
#include "race/units/game_core_manager.h"
#include "race/units/unit_utils.h"
#include "roster/model/anim_hero_anim.h"
#include "ui/bubbles/bubble_controller.h"

namespace racer::modes {

using engine::Ease;
using engine::Tween;
using race::BattleRoomManager;
using race::GameCoreManager;
using race::GameMapUtils;

namespace {

// The model can be missing, so callers test the result before they use it.
engine::Ref<race::AthleteRunner> FindPlayerModel() {
  const auto& units = GameCoreManager::Instance().AthleteData;
  const auto player = units.GetFullData(units.TrackedUnit);
  return player.Model;
}

}  // namespace

RACER_COMPONENT(PvpStatisticalPanel);
RACER_COMPONENT(PvpStatisticalDialog);

void PvpStatisticalPanel::Setup(const PvPFinishResult& result) {
  weatherIcon->SetIcon(race::GameEnvUtils::GetIcon(result.EnvInfo.weather()));
  tempText->SetText(fmt::format("{}°C", result.EnvInfo.temperature()));
  const auto* const athlete = engine::FindValue(BattleRoomManager::Room().Animals,
                                                GameCoreManager::Instance().GetTrackedUnit());
  // If the tracked unit is not in the room, the name text stays as it was.
  if (athlete) {
    nameText->SetText(race::UnitUtils::UnitAthleteName(*athlete));
  }
  SetTrack();
  SetPace(result.BattleStatistical);
}

void PvpStatisticalPanel::SetTrack() {
  auto* const maps = core::Context::FindService<race::GameMaps>();
  const race::MapData* map = maps ? maps->GetMapData(BattleRoomManager::Room().MapId) : nullptr;
  // Both the map service and the map itself can be missing. The track graphics then keep their
  // current look, and Setup goes on with the pace.
  if (!map) return;
  pathThemeBg->SetColor(GameMapUtils::GetThemeBgColor(map->ScenesType));
  pathSegmentBg->SetColor(GameMapUtils::GetSegmentBgColor(map->TrackType));
  pathSegmentIcon->SetSprite(GameMapUtils::GetPathSegmentIcon(map->TrackType));
  pathThemeIcon->SetSprite(GameMapUtils::GetPathThemeIcon(static_cast<int>(map->ScenesType)));
  pathThemeTypeText->SetText(GameMapUtils::GetPathThemeDesc(static_cast<int>(map->ScenesType)));
  pathSegmentTypeText->SetText(GameMapUtils::GetPathSegmentDesc(map->TrackType));
}

void PvpStatisticalPanel::SetPace(const pb::BattleStatistical& pace) {
  // The pace is sent in hundredths: 1234 becomes 12.34. Zero means there is no value and is shown
  // as "--".
  const auto format = [](std::int32_t value) {
    return value == 0 ? "--" : engine::Format("{0:#.##}", value * 0.01);
  };
  speed->SetText(format(pace.currentpace()));
  historySpeed->SetText(format(pace.bestpace()));
  const bool counts = pace.paceiseffect() == 1;
  // A record flag alone is not enough. If the pace does not count, the panel shows the earlier
  // record's mark, the gray color and the tip, even with isnewpacerecord set.
  const bool isRecord = counts && pace.isnewpacerecord();
  speedMark->SetActive(isRecord);
  historySpeedMark->SetActive(!isRecord);
  speedTip->SetActive(!counts);
  speed->SetColor(isRecord ? pinkColor : grayColor);
  // The symbol takes the color of the pace only if the pace counts; otherwise it keeps the color
  // it has.
  if (counts) speedSymbol->SetColor(speed->GetColor());
}

void PvpStatisticalPanel::ShowSpeedTip() {
  ui::BubbleController::Instance().ShowTextBubble(engine::Localise("ui_pace_not_counted"),
                                                  speedTip->GetTransform());
}

void PvpStatisticalDialog::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&PvpStatisticalDialog::OnUnitFinishAnimEnd>(this));
}

void PvpStatisticalDialog::OnDestroyed() {
  // The callbacks of uiAnim use this dialog, and continueAnim loops without end, so both must stop
  // before the dialog is gone.
  uiAnim.Kill();
  continueAnim.Kill();
}

void PvpStatisticalDialog::Show() {
  Dialog::Show();
  SetRank();
  statistical->Setup(*dialogContext.FinishResult);
  ShowAnim();
  auto& units = GameCoreManager::Instance().AthleteData;
  const auto player = units.GetFullData(units.TrackedUnit);
  // The finish animation may have ended before this dialog opened. Its end event will not come
  // again in that case, so the reaction starts here.
  if (player.Data && player.Data->FinishAnimEnd) ShowAnimalAnim();
}

void PvpStatisticalDialog::SetRank() {
  const PvPFinishResult& result = *dialogContext.FinishResult;
  nowTime->SetText(core::GameUtils::TimeFormatToSeconds(result.BattleTime));
  const auto* const own =
      engine::FindValue(result.AllRankResult, GameCoreManager::Instance().GetTrackedUnit());
  // Rank 0 stands for a player without an entry in the results.
  medal->SetRank(own ? own->rank() : 0);
}

void PvpStatisticalDialog::ShowAnim() {
  // Moves a half away from its place and returns the tween that brings it back. The resting
  // position must be read before the move: with a rest of 0 and a distance of 300, the half starts
  // at 300 and ends at 0.
  const auto slideFrom = [](engine::RectTransform& half, float distance) {
    const float rest = half.GetAnchoredPosition().y;
    half.SetAnchoredY(rest + distance);
    return Tween::AnchoredMoveY(half, rest, 0.6f).SetEase(Ease::OutBack);
  };
  continueCanvas->SetAlpha(0);
  // Also blocks the back event, since HandleBackEvent checks this flag. ContinueAnim sets it
  // again.
  continueCanvas->isInteractable = false;
  continueTextRect->SetLocalScale(0);
  // Both halves slide in together for 0.6 seconds, then the particles start, then the continue
  // prompt fades and grows for 0.5 seconds. ContinueAnim therefore runs after about 1.1 seconds.
  uiAnim = engine::Sequence(*this)
               .Append(slideFrom(*topContent, topContent->GetHeight()))
               .Join(slideFrom(*statisticalContent, -statisticalContent->GetHeight()))
               .AppendCallback([this] { speedParticle->Play(); })
               .Append(Tween::Fade(*continueCanvas, 1, 0.5f))
               .Join(Tween::Scale(*continueTextRect, 1, 0.5f))
               .OnComplete([this] { ContinueAnim(); });
}

void PvpStatisticalDialog::ContinueAnim() {
  continueCanvas->isInteractable = true;
  continueAnim = Tween::Scale(*continueTextRect, 1.1f, 0.6f)
                     .SetLoops(engine::Endless, engine::LoopType::BackAndForth);
}

void PvpStatisticalDialog::OnUnitFinishAnimEnd(const race::EventUnitFinishAnimEnd& event) {
  const auto& unit = event.Data.Data;
  // The event is sent for other athletes too, and only the player's own may start the reaction.
  if (unit && unit->UnitId == GameCoreManager::Instance().GetTrackedUnit()) ShowAnimalAnim();
}

void PvpStatisticalDialog::ShowAnimalAnim() {
  const engine::Ref<race::AthleteRunner> athlete = FindPlayerModel();
  if (!athlete) return;
  if (!IsWin()) return athlete->anim->Lose();
  // The component marks a winning reaction that has already started. Both Show and the end event
  // can lead here, and without this check it could be added twice.
  if (athlete->GetComponent<race::HighFiveAnim>()) return;
  // The model is tested again inside the callback, in case it is gone by the time the animation
  // has played.
  athlete->GetObject().AddComponent<race::HighFiveAnim>().PlayHighFiveEnter([athlete] {
    if (athlete) athlete->anim->FinishMatch();
  });
}

bool PvpStatisticalDialog::IsWin() const {
  const auto& ranks = dialogContext.FinishResult->AllRankResult;
  const auto* const own = engine::FindValue(ranks, GameCoreManager::Instance().GetTrackedUnit());
  // Ranks 1 to 3 count as a win. Rank 4 does not, and neither does a missing entry.
  return own && own->rank() < 4;
}

// Reports the event as handled even while the prompt is inactive, so going back cannot skip the
// slide-in.
bool PvpStatisticalDialog::HandleBackEvent() {
  if (continueCanvas->isInteractable) OnContinue();
  return true;
}

void PvpStatisticalDialog::OnContinue() {
  const auto next = std::move(dialogContext.OnContinue);
  Close();
  if (next) next();
}

void PvpStatisticalDialog::OnClosed() {
  if (const auto athlete = FindPlayerModel()) {
    // The component sits on the athlete's model and not on this dialog, so it would outlive the
    // dialog if it were not removed here.
    engine::Destroy(athlete->GetComponent<race::HighFiveAnim>());
  }
}

}  // namespace racer::modes
