#include "server/battle/outcome.h"

#include <boost/json.hpp>
#include <cmath>

#include "server/items.h"
#include "server/player_data.h"

namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

Outcome::Outcome(const BattleRoom& room) : room(room) {
  for (const auto& finish : room.GetRace().GetFinishes()) {
    const bool isOwn =
        room.GetRace().FindRunner(finish.entitynumber())->entrant.userId == room.plan.userId;
    (isOwn ? ownPoints : otherPoints) += finish.relayscore();
    if (isOwn && !own) own = &finish;
  }
  milliseconds = static_cast<std::int32_t>(std::lround(own->allspeedtime() * 1000));
}

const Entrant& Outcome::GetEntrant() const {
  return room.GetRace().FindRunner(own->entitynumber())->entrant;
}

bool KeepRecord(Player& player, const Outcome& outcome, BestRecord& record) {
  const net::MapData& map = *RaceTables::Get().FindMap(outcome.room.plan.mapId);
  const std::string scene = std::to_string(map.ScenesId);
  const json::value records = ReadPush(player, "game.best.record.sync");
  const json::value* old = records.at("bestRecordMap").as_object().if_contains(scene);
  const int before = old ? old->at("minTime").to_number<int>() : 0;
  const bool isNew = before == 0 || outcome.milliseconds < before;
  record.set_id(map.ScenesId);
  record.set_modelid(isNew ? outcome.GetEntrant().athlete.athletebasicinfo().modelid()
                           : old->at("modelId").to_number<int>());
  record.set_mintime(isNew ? outcome.milliseconds : before);
  if (isNew) {
    ChangePush(player, "game.best.record.sync", [&](json::value& data) {
      data.at("bestRecordMap").as_object()[scene] = {
          {"id", record.id()}, {"modelId", record.modelid()}, {"minTime", record.mintime()}};
    });
  }
  return isNew;
}

void AddSource(CommonFinishResp& finish, const char* name, ItemId item, std::int64_t count) {
  if (count == 0) return;
  FinishRwdSource& source = *finish.add_finishrwdsource();
  source.set_namekey(name);
  source.set_desckey(std::string(name) + "_desc");
  source.mutable_rwdinfo()->set_itemid(item);
  source.mutable_rwdinfo()->set_itemcnt(count);
  AddReward(*finish.mutable_changes(), item, count);
}

const net::StageCfg& FindStage(std::int64_t trophies) {
  const auto& stages = RaceTables::Get().pvp.StageCfg;
  std::size_t stage = 0;
  while (stage + 1 < stages.size() && trophies >= stages[stage].End) ++stage;
  return stages[stage];
}

}  // namespace racer::server
