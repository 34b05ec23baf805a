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

// Rankings come page by page to the views that are open.
struct PvPListener {
  engine::Event<> DataUpdate, Ticket;
  engine::Event<const pb::PvpRankResp&> PvpRank, PvpStageRank;
  engine::Event<const pb::GroupRankResp&> GroupRank;
};

// The trophy race, which the race button at home leads to: what the server offers, and what the
// last race has brought. Reached with Context::Services<PvPManager>().
class PvPManager : public core::ManagerOf<PvPManager, PvPMsgHandler> {
 public:
  PvPListener Listener;
  PvpLeague League;
  std::int32_t MaxTrophy = 0;                                      // of the season
  engine::OrderedMap<std::int32_t, pb::BestRecord> PvpBestRecord;  // by map scene

  // The race that can be run now; null before the server has offered one.
  const GameTicket* GetTicket() const { return ticketList.empty() ? nullptr : &ticketList[0]; }
  // Lets the player choose who runs it. Without one he is told to come back.
  void UseTicket();
  // The athletes are those of AthleteSelected.
  void StartGameReq(const GameTicket& ticket, std::vector<core::RewardData> selectItems);
  // Shows what the last race has changed, once. The lobby calls it when it begins.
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
