/*
 * Reads a finished race from the player's side and prepares what the results of all modes share.
 * The constructor of Outcome goes through the finishes once, and KeepRecord then compares its time
 * with the stored best. AddSource sends each amount through GetEarned, so the reason that the
 * player reads and the change of the balance show the same number. An Outcome refers to the room
 * and points into its finishes, so the room must outlive it.
 */
#include "server/battle/outcome.h"

#include <cmath>

#include "server/entries.h"
#include "server/items.h"
#include "server/player_data.h"

namespace racer::server {

using namespace server_api_params;

Outcome::Outcome(const BattleRoom& room) : room(room) {
  for (const auto& finish : room.GetRace().GetFinishes()) {
    const bool isOwn =
        room.GetRace().FindRunner(finish.entitynumber())->entrant.userId == room.plan.userId;
    (isOwn ? ownPoints : otherPoints) += finish.relayscore();
    if (isOwn && !own) own = &finish;
  }
  // At least one of the player's athletes must have finished, because `own` is dereferenced here.
  // Rounding keeps 83.46 s at 83460 ms even if the product comes out slightly lower.
  milliseconds = static_cast<std::int32_t>(std::lround(own->allspeedtime() * 1000));
}

const Entrant& Outcome::GetEntrant() const {
  return room.GetRace().FindRunner(own->entitynumber())->entrant;
}

bool KeepRecord(Player& player, const Outcome& outcome, BestRecord& record) {
  const int scene = RaceTables::Get().GetMap(outcome.room.plan.mapId).ScenesId;
  BestRecordSync& records = GetPush(player, Events::BestRecordSync);
  BestRecord& best = *GetEntry(*records.mutable_bestrecordmap(), scene).mutable_value();
  // A stored time of 0 means that there is no record yet. An equal time is not a new record.
  const bool isNew = best.mintime() == 0 || outcome.milliseconds < best.mintime();
  if (isNew) {
    best.set_id(scene);
    best.set_modelid(outcome.GetEntrant().athlete.athletebasicinfo().modelid());
    best.set_mintime(outcome.milliseconds);
    player.Push(Events::BestRecordSync, records);
  }
  // Without an improvement, this is the older and better time, not the time of this race.
  record = best;
  return isNew;
}

// Only coins get a bonus. If several of the player's athletes have one, the highest counts, not
// the sum: 100 coins with bonuses of 0.1 and 0.25 become 125.
std::int64_t GetEarned(const BattleRoom& room, ItemId item, std::int64_t count) {
  if (item != ItemId(ResType::Coin)) return count;
  float bonus = 0;
  for (const auto& runner : room.GetRace().GetRunners()) {
    if (runner->entrant.userId == room.plan.userId) bonus = std::max(bonus, runner->GetCoinBonus());
  }
  return count + std::llround(static_cast<float>(count) * bonus);
}

void AddSource(CommonFinishResp& finish, const BattleRoom& room, const char* name, ItemId item,
               std::int64_t count) {
  if (count == 0) return;
  count = GetEarned(room, item, count);
  FinishRwdSource& source = *finish.add_finishrwdsource();
  source.set_namekey(name);
  source.set_desckey(std::string(name) + "_desc");
  source.mutable_rwdinfo()->set_itemid(item);
  source.mutable_rwdinfo()->set_itemcnt(count);
  AddReward(*finish.mutable_changes(), item, count);
}

const net::StageCfg& FindStage(std::int64_t trophies) {
  const auto& stages = RaceTables::Get().pvp.StageCfg;
  // `End` is exclusive: with ends of 100 and 300, 99 trophies give the first stage and 100 the
  // second. The last stage has no upper limit, because the loop stops before it reads that stage's
  // end.
  std::size_t stage = 0;
  while (stage + 1 < stages.size() && trophies >= stages[stage].End) ++stage;
  return stages[stage];
}

}  // namespace racer::server
