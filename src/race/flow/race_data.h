#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "economy/resources/res_acq_distribution.h"
#include "engine/base/log.h"
#include "net/config/player_records.h"
#include "net/ws/pb.h"

// The data of a race, from the race button to the result. Modes derive their own data and results.
namespace racer::race {

using net::CompetitionType;

// The view shown during matchmaking.
enum class MatchType {
  None = 0,  // no view, for example when a race is resumed
  StartNow = 1,
  WaitingMatch = 2,
  CloudMatch = 3,
  CloudMatchImmediately = 4
};

enum class SettlementCndType { None = 0, SingleRank = 1, SingleTime = 2, SingleScore = 3 };
BOOST_DESCRIBE_ENUM(SettlementCndType, None, SingleRank, SingleTime, SingleScore)

// A condition that earns the player a star in this race.
struct SettlementCnd {
  SettlementCndType Key = SettlementCndType::None;
  net::CndOperatorType Expr = net::CndOperatorType::None;
  std::int32_t Val = 0;  // depending on Key: a rank, milliseconds or a score
};
BOOST_DESCRIBE_STRUCT(SettlementCnd, (), (Key, Expr, Val))

// The rules of a room, which the server sends as JSON.
struct RoomRule {
  engine::OrderedSet<std::string> RunViews;  // the parts of the HUD that this room shows
  std::vector<SettlementCnd> SettlementCond;
};
BOOST_DESCRIBE_STRUCT(RoomRule, (), (RunViews, SettlementCond))

// Where to find a battle room.
struct RoomDetail {
  std::int32_t BattleType = 0;  // a CompetitionType
  std::string BattleUrl, RoomId;

  CompetitionType GetCompetitionType() const { return static_cast<CompetitionType>(BattleType); }
  bool operator==(const RoomDetail&) const = default;
};
BOOST_DESCRIBE_STRUCT(RoomDetail, (), (BattleType, BattleUrl, RoomId))

// The result of one race, which the screens after the race show.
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
  // Returns the entity number of one of the user's athletes, or 0 if the result contains none of
  // them.
  int GetUnitOf(const std::string& userId) const;
  BOOST_DESCRIBE_CLASS(FinishResult, (),
                       (RoomSeat, BattleTime, AllRankResult, IsNewRecord, BestRecord,
                        MultiplierState, Changes, AcqDistribution, EnvInfo),
                       (), ())
};

// The data of one race, from the race button to the return home.
struct GameData {
  race::MatchType MatchType = race::MatchType::None;
  std::vector<std::string> MatchTips;
  std::shared_ptr<const race::RoomRule> RoomRule;      // null until the player has joined the room
  std::shared_ptr<const race::RoomDetail> RoomDetail;  // null until matchmaking has found a room
  std::shared_ptr<race::FinishResult> FinishResult;    // null until the race has ended
  std::vector<core::RewardData> SelectItems;

  virtual ~GameData() = default;
};

struct GameDataUtil {
  // Returns null and logs an error if the race belongs to another mode.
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

// Fills a result from the server's message. Also fills the members that a mode's derived class
// adds, if the mode's .cpp has registered that class with net::Transfer::Register.
struct FinishResultUtil {
  static void Parse(FinishResult& result, const pb::CommonFinishResp& message);
  static void Parse(FinishResult& result, const pb::CommonPveFinishResp& message);
};

// The mode's name for reports, such as "SinglePvp", or its number if it has no name.
std::string GetCompetitionName(CompetitionType type);

}  // namespace racer::race
