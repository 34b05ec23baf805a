/*
 * Converts server messages into the data that a race works with, and describes settlement
 * conditions as localized text. Both kinds of finish message pass through one shared template,
 * which replaces the result's rewards and rankings. The common kind then also fills in where the
 * rewards came from.
 */
#include "race/flow/race_data.h"

#include "core/kits/game_utils.h"
#include "engine/data/localisation.h"
#include "net/copy/transfer.h"
#include "net/push/map_entries.h"
#include "ui/items/reward_data_ext.h"

namespace racer::race {

std::shared_ptr<const RoomDetail> RoomDetailUtil::ToDetail(const pb::MatchResultResp& matchResult) {
  return std::make_shared<RoomDetail>(net::Transfer::Adapt<RoomDetail>(matchResult));
}

int FinishResult::GetUnitOf(const std::string& userId) const {
  const auto own = std::ranges::find_if(
      AllRankResult, [&](const auto& entry) { return entry.second.userid() == userId; });
  // The first match wins if the user has several entries. 0 means not found, so callers must check
  // for it.
  return own == AllRankResult.end() ? 0 : own->first;
}

std::string SettlementCndUtil::GetDesc(const SettlementCnd& cnd) {
  switch (cnd.Key) {
    case SettlementCndType::SingleRank:
      // The rank is part of the key: rank 3 looks up label_finish_3.
      return engine::Localise("label_finish_" + std::to_string(cnd.Val));
    case SettlementCndType::SingleTime:
      return engine::Localise("label_finish_in", core::GameUtils::TimeFormatToMin(cnd.Val));
    case SettlementCndType::SingleScore:
      return engine::Localise("label_event_relay_point", cnd.Val);
    default:
      return {};
  }
}

namespace {

template <class Message>
void ParseCommon(FinishResult& result, const Message& message) {
  // Must come first, because the lines below have the last word on three of the members.
  net::Transfer::Adapt(message, result);
  result.Changes = ui::RewardDataExt::ToRewardData(message.changes());
  result.AcqDistribution = {};
  result.AllRankResult = {};
  for (const auto& [entityNumber, entry] : net::UniqueEntries(message.allrankresult())) {
    result.AllRankResult[entityNumber] = entry->value();
  }
}

}  // namespace

void FinishResultUtil::Parse(FinishResult& result, const pb::CommonFinishResp& message) {
  ParseCommon(result, message);
  // Must follow ParseCommon, which empties this map.
  result.AcqDistribution = economy::ResAcqDistributionUtil::ToDist(message.finishrwdsource());
}

void FinishResultUtil::Parse(FinishResult& result, const pb::CommonPveFinishResp& message) {
  ParseCommon(result, message);
}

std::string GetCompetitionName(CompetitionType type) {
  return engine::TypeOf<CompetitionType>().print(&type);
}

}  // namespace racer::race
