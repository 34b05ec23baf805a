/*
 * Turns server messages into race data, and settlement conditions into display text. Both Parse
 * overloads share ParseCommon, which fills the result through net::Transfer and then rebuilds its
 * changes and ranks entry by entry. They differ in where the resource distribution comes from.
 */
#include "race/engine/flow/race_data.h"

#include "engine/data/localisation.h"
#include "modes/shared/game_utils.h"
#include "net/copy/transfer.h"
#include "net/push/map_entries.h"

namespace racer::race {

namespace {

template <class Message>
void ParseCommon(FinishResult& result, const Message& message) {
  net::Transfer::Adapt(message, result);
  // Cleared after Adapt, so that the list holds just this message's rewards even if the result was
  // used before.
  result.Changes.clear();
  for (const pb::Reward& reward : message.changes()) {
    result.Changes.push_back({reward.itemid(), static_cast<std::int32_t>(reward.itemcnt())});
  }
  result.AllRankResult.clear();
  for (const auto& [number, entry] : net::UniqueEntries(message.allrankresult())) {
    result.AllRankResult[number] = entry->value();
  }
}

}  // namespace

std::shared_ptr<const RoomDetail> RoomDetailUtil::ToDetail(const pb::MatchResultResp& matchResult) {
  return std::make_shared<RoomDetail>(net::Transfer::Adapt<RoomDetail>(matchResult));
}

std::string SettlementCndUtil::GetDesc(const SettlementCnd& cnd) {
  switch (cnd.Key) {
    case SettlementCndType::SingleRank:
      // A value of 3 selects the text label_finish_3.
      return engine::Localise(fmt::format("label_finish_{}", cnd.Val));
    case SettlementCndType::SingleTime:
      return engine::Localise("label_finish_in", modes::GameUtils::TimeFormatToMin(cnd.Val));
    case SettlementCndType::SingleScore:
      return engine::Localise("label_event_relay_point", cnd.Val);
    default:
      return {};
  }
}

void FinishResultUtil::Parse(FinishResult& result, const pb::CommonFinishResp& message) {
  ParseCommon(result, message);
  result.AcqDistribution = economy::ResAcqDistributionUtil::ToDist(message.finishrwdsource());
}

void FinishResultUtil::Parse(FinishResult& result, const pb::CommonPveFinishResp& message) {
  ParseCommon(result, message);
  // Nothing is read for the distribution here, so entries of an earlier parse must not remain.
  result.AcqDistribution.clear();
}

std::string GetCompetitionName(CompetitionType type) {
  const char* name = boost::describe::enum_to_string(type, nullptr);
  // A value without an enumerator yields its number.
  return name ? name : std::to_string(static_cast<int>(type));
}

}  // namespace racer::race
