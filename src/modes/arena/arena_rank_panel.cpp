/*
 * Loads the arena's two rankings in pages and passes each answer to both the list and the player's
 * own row. Opening a tab runs Init, which asks for a page if there is none. The request carries
 * the event name of the concrete panel, and the answer returns over the bus to that panel's OnPage
 * and on to HandleData. An arena update throws away pages and answer, so the next Init starts
 * afresh.
 */
#include "modes/arena/arena_rank_panel.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "economy/resources/reward_display_item.h"
#include "engine/text/text.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_stage_item.h"
#include "modes/arena/arena_util.h"
#include "modes/pvp/pvp_rank_panels.h"
#include "net/push/ws_client_events.h"
#include "progression/stages/stage_handler.h"

namespace racer::modes {

using engine::Bind;
using net::WsClientEvents;

RACER_COMPONENT(ArenaRankPlayerItem);
RACER_COMPONENT(SeasonRankBasicInfo);
RACER_COMPONENT(ArenaSeasonRankPanel);
RACER_COMPONENT(ArenaWorldRankPanel);

namespace {

const ArenaData& GetData() { return core::Context::Services<ArenaManager>().ArenaData; }

}  // namespace

void ArenaRankPlayerItem::Setup(const pb::RankUserInfo& data) {
  PlayerRankItem::Setup(data);
  arenaStage->GetObject().SetActive(isGlobalRank);
  if (isGlobalRank) arenaStage->Setup(data.score(), false);
}

void ArenaRankPanel::Init() {
  // Runs before the request, so the player's row shows this ranking's last answer at once instead
  // of waiting for the network.
  if (updateSelf) updateSelf(lastResp ? &*lastResp : nullptr);
  if (!HasAnyPage()) GetNextPage();
}

void ArenaRankPanel::RequestPage(std::int32_t page) {
  SendRankReq(GetReqEvent(), page, GetData().Id);
}

void ArenaRankPanel::HandleData(const pb::PvpRankResp& resp) {
  // Stored and reported even if the page is empty or not the expected one. Only the rows depend on
  // the page.
  lastResp = resp;
  if (updateSelf) updateSelf(&resp);
  if (!resp.list().empty() && IsExpected(resp.page())) {
    HandPage(resp.page(), resp.pagecount(), resp.list());
    ShowRows();
  }
  // An empty page after filled ones leaves the notice hidden; it needs an empty answer and no
  // pages at all.
  noMember->SetActive(resp.list().empty() && !HasAnyPage());
}

void ArenaRankPanel::OnEventArenaUpdate() {
  Clear();
  lastResp.reset();
}

void SeasonRankBasicInfo::Setup() {
  const std::int32_t score = GetData().Score;
  RefreshReward(ArenaUtil::GetSeasonReward(score));
  stageItem->Setup(score, true);
  const net::ArenaStageCfg* stage = ArenaUtil::GetStageByScore(score);
  // A score outside all stages gives a null stage and an empty name.
  stageName->SetText(stage ? progression::StageDisplayHandler::GetStageName(*stage) : "");
}

void SeasonRankBasicInfo::RefreshReward(const std::vector<core::RewardData>& list) {
  if (!rewards) rewards.emplace(rewardDisplayItem->GetComponent<economy::RewardDisplayItem>());
  const auto cells = rewards->InstantiateAll(static_cast<int>(list.size()), *rewardParent);
  // Indexes the list by cell, so the pool must not return more cells than there are rewards.
  for (std::size_t i = 0; i < cells.size(); ++i) cells[i]->Setup(list[i]);
}

void ArenaSeasonRankPanel::OnCreated() {
  core::Bus().Subscribe(Bind<&ArenaSeasonRankPanel::OnPage>(this));
}

std::string_view ArenaSeasonRankPanel::GetReqEvent() const {
  return WsClientEvents::ArenaStageRank;
}

void ArenaSeasonRankPanel::Init() {
  basicInfo->Setup();
  ArenaRankPanel::Init();
}

void ArenaSeasonRankPanel::OnEventArenaUpdate() {
  // The player's stage and rewards are refreshed right away, while the ranking waits for the next
  // Init.
  basicInfo->Setup();
  ArenaRankPanel::OnEventArenaUpdate();
}

void ArenaWorldRankPanel::OnCreated() {
  core::Bus().Subscribe(Bind<&ArenaWorldRankPanel::OnPage>(this));
}

std::string_view ArenaWorldRankPanel::GetReqEvent() const { return WsClientEvents::ArenaRank; }

}  // namespace racer::modes
