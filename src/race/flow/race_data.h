#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "economy/resources/res_acq_distribution.h"
#include "engine/base/log.h"
#include "net/config/player_records.h"
#include "net/ws/pb.h"

// What a race is made of between the race button and the result. Modes derive their own data and
// results.
namespace racer::race {

using net::CompetitionType;

// The view that the player sees while a race is looked for.
enum class MatchType {
  None = 0,  // a race that goes on after a restart
  StartNow = 1,
  WaitingMatch = 2,
  CloudMatch = 3,
  CloudMatchImmediately = 4
};

enum class SettlementCndType { None = 0, SingleRank = 1, SingleTime = 2, SingleScore = 3 };
BOOST_DESCRIBE_ENUM(SettlementCndType, None, SingleRank, SingleTime, SingleScore)

// What earns a star in this room.
struct SettlementCnd {
  SettlementCndType Key = SettlementCndType::None;
  net::CndOperatorType Expr = net::CndOperatorType::None;
  std::int32_t Val = 0;  // a rank, milliseconds or a score
};
BOOST_DESCRIBE_STRUCT(SettlementCnd, (), (Key, Expr, Val))

// Comes with the room as JSON text; ReadJson reads it.
struct RoomRule {
  engine::OrderedSet<std::string> RunViews;  // the parts of the HUD that this room shows
  std::vector<SettlementCnd> SettlementCond;
};
BOOST_DESCRIBE_STRUCT(RoomRule, (), (RunViews, SettlementCond))

// Where a battle room is found.
struct RoomDetail {
  std::int32_t BattleType = 0;  // a CompetitionType
  std::string BattleUrl, RoomId;

  CompetitionType GetCompetitionType() const { return static_cast<CompetitionType>(BattleType); }
  bool operator==(const RoomDetail&) const = default;
};
BOOST_DESCRIBE_STRUCT(RoomDetail, (), (BattleType, BattleUrl, RoomId))

// The result of one race, for the screens after it.
struct FinishResult {
  std::string RoomSeat;  // the room id
  std::int32_t BattleTime = 0;
  engine::OrderedMap<std::int32_t, pb::RankResult> AllRankResult;  // by entity number
  bool IsNewRecord = false;
  pb::BestRecord BestRecord;
  bool MultiplierState = false;  // an ad may multiply the rewards
  std::vector<core::RewardData> Changes;
  // Where each reward came from, by item id.
  engine::OrderedMap<std::int32_t, std::vector<economy::ResAcqDistribution>> AcqDistribution;
  pb::EnvironmentInfo EnvInfo;

  virtual ~FinishResult() = default;
  // The entity number of his athlete, or of one of them; 0 when none is told.
  int GetUnitOf(const std::string& userId) const;
  BOOST_DESCRIBE_CLASS(FinishResult, (),
                       (RoomSeat, BattleTime, AllRankResult, IsNewRecord, BestRecord,
                        MultiplierState, Changes, AcqDistribution, EnvInfo),
                       (), ())
};

// One race from the first tap to the way home.
struct GameData {
  race::MatchType MatchType = race::MatchType::None;
  std::vector<std::string> MatchTips;
  std::shared_ptr<const race::RoomRule> RoomRule;      // once the room is known
  std::shared_ptr<const race::RoomDetail> RoomDetail;  // once matched
  std::shared_ptr<race::FinishResult> FinishResult;    // once the race has ended
  std::vector<core::RewardData> SelectItems;

  virtual ~GameData() = default;
};

struct GameDataUtil {
  // Null, with a line in the log, when the race is of another mode.
  template <class T>
  static std::shared_ptr<T> ToData(const std::shared_ptr<GameData>& gameData) {
    auto data = std::dynamic_pointer_cast<T>(gameData);
    if (!data) engine::LogError("GameData Type Error");
    return data;
  }
};

struct RoomDetailUtil {
  static std::shared_ptr<const RoomDetail> ToDetail(const pb::MatchResultResp& matchResult);
};

struct SettlementCndUtil {
  static std::string GetDesc(const SettlementCnd& cnd);
};

// Fills the result of any mode: members of its own class take what the message has under their
// name, once the mode's .cpp has named the class with net::Transfer::Know.
struct FinishResultUtil {
  static void Parse(FinishResult& result, const pb::CommonFinishResp& message);
  static void Parse(FinishResult& result, const pb::CommonPveFinishResp& message);
};

// Of a mode, as reports name it: "SinglePvp", or the number of one without a name.
std::string GetCompetitionName(CompetitionType type);

}  // namespace racer::race
