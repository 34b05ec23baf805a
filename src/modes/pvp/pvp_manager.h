#pragma once

#include <memory>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/base/ordered_map.h"
#include "modes/pvp/pvp_league.h"
#include "modes/shared/game_ticket.h"
#include "net/push/routes.h"

namespace racer::race {
struct EventRaceResult;
}
namespace racer::modes {

class PvPManager;

class PvPMsgHandler : public net::ManagerMsgHandler<PvPManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;
};

// Events for the open views. Rankings arrive page by page.
struct PvPListener {
  engine::Event<> DataUpdate, Ticket;
  engine::Event<const pb::PvpRankResp&> PvpRank, PvpStageRank;
  engine::Event<const pb::GroupRankResp&> GroupRank;
};

// Trophy races, which the lobby's race button starts: the race on offer, and what the last race has
// changed. Available as Context::Services<PvPManager>().
class PvPManager : public core::ManagerOf<PvPManager, PvPMsgHandler> {
 public:
  PvPListener Listener;
  PvpLeague League;
  std::int32_t MaxTrophy = 0;  // the most trophies that the player had this season
  engine::OrderedMap<std::int32_t, pb::BestRecord> PvpBestRecord;  // by map scene

  // The race on offer; null before the server has sent one.
  const GameTicket* GetTicket() const { return ticketList.empty() ? nullptr : &ticketList[0]; }
  // Opens the athlete selection, or shows that no race is on offer yet.
  void UseTicket();
  // Starts matchmaking with the athletes in AthleteSelected.
  void StartGameReq(const GameTicket& ticket, std::vector<core::RewardData> selectItems);
  // Shows once what the last race has changed. Called by the lobby when it opens.
  void ShowChange();

 private:
  friend PvPMsgHandler;

  void SyncPvpData(const pb::SyncPvpResp& message);
  void SyncTicket(const pb::PvpMapScenesResp& message);
  void GameRestore(const pb::MatchResultResp& message);
  void OnRaceResult(const race::EventRaceResult& event);
  void BestRecordSync(const pb::BestRecordSync& message);
  void BestRecordChange(const pb::BestRecord& message);

  std::vector<GameTicket> ticketList;
  std::vector<core::RewardData> lastChanges;
};

}  // namespace racer::modes
