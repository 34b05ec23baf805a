/*
 * Gives each of the player's athletes a portrait button and keeps its rank up to date until the
 * finish. InitView must run first, because it fills itemDict, through which UpdateView, OnClick
 * and DisposeView find the items by unit. ShowView subscribes to the two events that fade the view
 * out, and DisposeView ends those subscriptions. A click goes from the item through the callback
 * in its context to the view, which moves the selection and tells GameCoreManager which unit to
 * track.
 */
#include "race/hud/ath_tracked_view.h"

#include "core/events/event_bus.h"
#include "core/kits/collection_kit.h"
#include "core/kits/text_kit.h"
#include "engine/base/find_value.h"
#include "engine/text/text.h"
#include "engine/ui/canvas.h"
#include "race/hud/hud_tools.h"
#include "race/room/battle_room_manager.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"
#include "ui/widgets/canvas_group_fade.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(AthTrackedItem);
RACER_COMPONENT(AthTrackedView);

void AthTrackedItem::Setup(AthTrackedCtx ctx) {
  ViewModule = std::move(ctx);
  ShowAthleteHead(*HeadImage, ViewModule.ModelId, ViewModule.SkinId, ViewModule.UnitId);
  SetSelect(ViewModule.IsSelect);
  Complete->SetActive(false);
  place->SetActive(true);
  SetRankNum(ViewModule.Rank);
}

void AthTrackedItem::SetRankNum(int rank) {
  // Called for each applied frame, so unchanged texts are not set again. A new item has shownRank
  // 0, which lets its first rank of 1 through.
  if (rank == shownRank) return;
  shownRank = rank;
  const core::TextKit::Rank text = core::TextKit::GetRank(rank);
  rankNum->SetText(text.beginning + text.number);
  rankEx->SetText(text.ending);
}

void AthTrackedItem::SetFinalRank(int rank) {
  Complete->SetActive(true);
  place->SetActive(false);
  // Ranks count from 1 and the list from 0, so rank 3 takes element 2. A rank of 0 or less is
  // treated as rank 1.
  rankIcon->SetIcon(core::CollectionKit::GetElementSafe(rankIcons, std::max(rank, 1) - 1));
}

void AthTrackedView::InitView() {
  canvasGroup->SetAlpha(0);
  canvas->SetSortingLayer("UI");
  viewId = GameCoreManager::Instance().GetTrackedUnit();
  if (!itemPool) itemPool.emplace(itemPre);
  std::vector<AthTrackedCtx> contexts = MakeContexts();
  const auto items = itemPool->InstantiateAll(static_cast<int>(contexts.size()), *itemParent);
  for (std::size_t i = 0; i < items.size(); ++i) {
    // Must come before Setup, which receives the context by move.
    itemDict[contexts[i].UnitId] = items[i];
    items[i]->Setup(std::move(contexts[i]));
  }
}

// Describes the buttons of the player's athletes, sorted by entity number.
std::vector<AthTrackedCtx> AthTrackedView::MakeContexts() {
  std::vector<AthTrackedCtx> contexts;
  for (const int unitId : GameCoreManager::Instance().AthleteData.PlayerUnits) {
    const auto* const athlete = engine::FindValue(BattleRoomManager::Room().Animals, unitId);
    // A unit that the room does not list gets no button, and so no entry in itemDict.
    if (!athlete) continue;
    contexts.push_back({.ModelId = athlete->athletemodelid(),
                        .SkinId = athlete->skinid(),
                        .UnitId = unitId,
                        .IsSelect = unitId == viewId,
                        .OnClick = [this](int clicked) { OnClick(clicked); }});
  }
  std::ranges::sort(contexts, [](const auto& a, const auto& b) { return a.UnitId < b.UnitId; });
  return contexts;
}

void AthTrackedView::DisposeView() {
  core::Bus().Unsubscribe<core::EventReceiveFinishResult>(
      Bind<&AthTrackedView::ReceiveFinishResult>(this));
  core::Bus().Unsubscribe<core::EventStopGame>(Bind<&AthTrackedView::StopGame>(this));
  for (const auto& [unitId, item] : itemDict) {
    if (item) Destroy(&item->GetObject());
  }
  itemDict.clear();
}

void AthTrackedView::ShowView() {
  GetObject().SetActive(true);
  Fade(true);
  core::Bus().Subscribe<core::EventReceiveFinishResult>(
      Bind<&AthTrackedView::ReceiveFinishResult>(this));
  core::Bus().Subscribe<core::EventStopGame>(Bind<&AthTrackedView::StopGame>(this));
}

void AthTrackedView::Fade(bool isShown) {
  // Stops the former fade first, so that fading in and out never work on the same group at once.
  fade.Kill();
  fade = ui::SetCanvasGroupActiveAnim(*canvasGroup, isShown, ShowDuration, Ease::Linear);
}

void AthTrackedView::UpdateView(const UnitStateMap& unitStateMap) {
  if (!Active) return;
  for (const auto& [unitId, item] : itemDict) {
    const response::UnitState* state = FindUnitState(unitStateMap, unitId);
    // After the finish, later frames no longer change the item, so the medal keeps its rank.
    if (!state || HadComplete.contains(unitId)) continue;
    item->SetRankNum(state->rank());
    // In an extrapolated frame the finish is only predicted. The medal waits for a frame from the
    // server, and until then the rank number keeps following the state.
    if (!state->isfinish() || AnimalsRunManager::Instance()->IsExtrapolated()) continue;
    HadComplete.insert(unitId);
    item->SetFinalRank(state->rank());
  }
}

void AthTrackedView::OnClick(int unitId) {
  const auto select = [this](int id, bool isSelect) {
    const auto item = itemDict.find(id);
    if (item != itemDict.end()) item->second->SetSelect(isSelect);
  };
  // Stores the new unit and deselects the old one. This has to happen before the new one is
  // selected: if the player clicks the selected button again, both ids are equal, and the reverse
  // order would leave it deselected.
  select(std::exchange(viewId, unitId), false);
  select(unitId, true);
  GameCoreManager::Instance().SetTrackedUnit(unitId);
}

}  // namespace racer::race
