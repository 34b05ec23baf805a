/*
 * Fills and updates parts of the race HUD. The quit button and the rank subscribe to their sources
 * in InitView and unsubscribe in DisposeView, so the two calls must stay paired. The rank is
 * pushed by the race's frame listener, while the clock polls the race in OnLateUpdate; both
 * remember the number on screen and rewrite the text only when it changes. The star list is built
 * once, from the room's rules and, in time trials, from the claimed medals.
 */
#include "race/hud/run_ui_views.h"

#include "core/events/event_bus.h"
#include "core/kits/game_utils.h"
#include "core/services/context.h"
#include "engine/data/assets.h"
#include "engine/data/format.h"
#include "engine/text/text.h"
#include "progression/unlock/main_game.h"
#include "race/flow/game_flow_manager.h"
#include "race/flow/settlement_cnd_view.h"
#include "race/room/battle_room_manager.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"
#include "race/units/game_core_setting.h"

namespace racer::race {

using core::EventForceDisableQuit;
using engine::Bind;

RACER_COMPONENT(RunUIAnalyzer);
RACER_COMPONENT(RunUIQuit);
RACER_COMPONENT(RunUIRankTopRight);
RACER_COMPONENT(RunUIRunningTime);
RACER_COMPONENT(RunUISettlementStar);

void RunUIQuit::InitView() {
  core::Bus().Subscribe<EventForceDisableQuit>(Bind<&RunUIQuit::DisableQuit>(this));
}

void RunUIQuit::DisposeView() {
  core::Bus().Unsubscribe<EventForceDisableQuit>(Bind<&RunUIQuit::DisableQuit>(this));
}

// The flag outlasts this call: ShowView reads it, so showing the HUD again later does not bring
// the button back.
void RunUIQuit::DisableQuit(const EventForceDisableQuit&) {
  ForceDisable = true;
  GetObject().SetActive(false);
}

void RunUIQuit::QuitClick() {
  if (const auto race = AnimalsRunManager::Instance()) race->QuitClick();
}

void RunUIRankTopRight::InitView() {
  // Read once, so the units must be known before InitView runs. Eight units give "/8".
  const std::size_t field = GameCoreManager::Instance().AthleteData.CompetitionUnits.size();
  totalRankText->SetText(engine::Format("/{0}", field));
  playerRankText->SetText("0");
  // Matches the "0" just written, so the first rank other than 0 replaces it.
  shownRank = 0;
  if (const auto race = AnimalsRunManager::Instance()) {
    race->Listener.OnDesiredFrameUpdate += Bind<&RunUIRankTopRight::UpdateRank>(this);
  }
}

void RunUIRankTopRight::DisposeView() {
  if (const auto race = AnimalsRunManager::Instance()) {
    race->Listener.OnDesiredFrameUpdate -= Bind<&RunUIRankTopRight::UpdateRank>(this);
  }
}

void RunUIRankTopRight::UpdateRank(const UnitStateMap& unitStateMap) {
  const response::UnitState* state =
      FindUnitState(unitStateMap, GameCoreManager::Instance().GetTrackedUnit());
  // If the tracked unit is not in this frame, the last rank stays on screen.
  if (!state || state->rank() == shownRank) return;
  shownRank = state->rank();
  playerRankText->SetText(std::to_string(shownRank));
}

void RunUIRunningTime::ShowView() {
  RunUIView::ShowView();
  runningTimeText->SetText("00'00''00");
  // Forgets the last drawn frame, so the next update replaces the zero text even if the race has
  // not advanced since.
  shownFrame = 0;
}

void RunUIRunningTime::OnLateUpdate() {
  const auto race = AnimalsRunManager::Instance();
  if (!EnableRecordTime || !race || !race->IsRunning()) return;
  const int frame = race->GetFrameId() - GameCoreSetting::RunStartFrame();
  // Up to the start frame the difference is not positive and the clock stays at zero. Several
  // screen updates can fall within one race frame, and the second test skips the repeats.
  if (frame <= 0 || frame == shownFrame) return;
  shownFrame = frame;
  runningTimeText->SetText(
      core::GameUtils::TimeFormatToSeconds(std::int64_t{frame} * GameCoreSetting::FrameTimeMs()));
}

namespace {

// In time trials the stars are medals, which count as earned once the player has claimed them.
void ShowClaimedStars(std::vector<CompleteStarVm>& stars) {
  auto* const mainGame = core::Context::FindService<progression::MainGame>();
  if (!mainGame || mainGame->CompetitionType != CompetitionType::TimingRace) return;
  const auto race = GameFlowManager::Instance().GamePipeline;
  const auto claimed = race ? race->GetClaimedMedals() : std::nullopt;
  // With no pipeline or no medal count the list is emptied, so no star appears as earned.
  if (!claimed) return stars.clear();
  for (int number = 1; number <= std::ssize(stars); ++number) {
    CompleteStarVm& star = stars[number - 1];
    // With two medals claimed, stars 1 and 2 are enabled and star 3 is not.
    star.StarEnable = *claimed >= number;
    star.StarSprite = engine::FindAsset<engine::Sprite>("medal/" + std::to_string(number));
    if (!star.StarSprite) star.StarSprite = engine::FindAsset<engine::Sprite>("medal/1");
  }
}

}  // namespace

// Outside time trials each condition's star stays enabled. Without a room rule the list is empty,
// but the view is still set up, and it stays hidden until ShowView.
void RunUISettlementStar::InitView() {
  std::vector<CompleteStarVm> stars;
  if (const auto rule = BattleRoomManager::Room().RoomRule) {
    for (const SettlementCnd& condition : rule->SettlementCond) {
      stars.push_back({.StarEnable = true, .DescTxt = SettlementCndUtil::GetDesc(condition)});
    }
  }
  ShowClaimedStars(stars);
  settlementCndView->Setup(stars);
  SetShown(false);
}

void RunUISettlementStar::SetShown(bool value) { settlementCndView->GetObject().SetActive(value); }

}  // namespace racer::race
