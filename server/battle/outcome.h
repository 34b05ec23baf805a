#pragma once

#include "server/battle/battle_room.h"
#include "server/items.h"
#include "server/player.h"

// What the results of all modes have in common.
namespace racer::server {

// A finished race from its player's point of view.
struct Outcome {
  explicit Outcome(const BattleRoom& room);

  const BattleRoom& room;
  const response::SingleFinishState* own = nullptr;  // the player's first athlete to finish
  // The points of the player's side and of the other side; 0 in races without points.
  int ownPoints = 0, otherPoints = 0;
  std::int32_t milliseconds = 0;

  int GetRank() const { return own->rank(); }
  const Entrant& GetEntrant() const;
  // Fills in places and time, which all modes have in their results.
  template <class Message>
  void Fill(Message& message) const;
};

// Updates the player's best time on this scene and copies it to `record`. Returns whether this race
// has improved it.
bool KeepRecord(Player& player, const Outcome& outcome, server_api_params::BestRecord& record);
// Pushes the result. It arrives even if the player connects later.
template <class Request, class Result>
void PushResult(Player& player, const SocketEvent<Request, Result>& event, const Result& result) {
  player.PushNumbered(server_api_params::Topic_Gameplay, event, result);
}
// Returns how much the player earns instead of `count`, because traits can earn more coins.
std::int64_t GetEarned(const BattleRoom& room, ItemId item, std::int64_t count);
// Adds a reward, as GetEarned returns it, with its reason. `name` is the key of the reason's text.
void AddSource(server_api_params::CommonFinishResp& finish, const BattleRoom& room,
               const char* name, ItemId item, std::int64_t count);
// Returns the stage for this number of trophies.
const net::StageCfg& FindStage(std::int64_t trophies);

template <class Message>
void Outcome::Fill(Message& message) const {
  message.set_roomseat(room.plan.roomId);
  message.set_athleteid(GetEntrant().athlete.id());
  message.set_battletime(milliseconds);
  for (const auto& finish : room.GetRace().GetFinishes()) {
    const Entrant& entrant = room.GetRace().FindRunner(finish.entitynumber())->entrant;
    server_api_params::RankResultEntry& entry = *message.add_allrankresult();
    entry.set_key(finish.entitynumber());
    server_api_params::RankResult& result = *entry.mutable_value();
    result.set_athletenumber(finish.entitynumber());
    result.set_userid(entrant.userId);
    result.set_name(entrant.userName);
    result.set_athletename(entrant.athlete.name());
    result.set_athleteid(entrant.athlete.id());
    result.set_modelid(entrant.athlete.athletebasicinfo().modelid());
    result.set_power(entrant.GetPower());
    result.set_rank(finish.rank());
    result.mutable_selectitems()->Assign(entrant.selectItems.begin(), entrant.selectItems.end());
  }
}

}  // namespace racer::server
