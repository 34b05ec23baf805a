/*
 * Gives the rows of the progress tables as plain structs, each followed by the Boost.Describe list
 * through which generic code reaches its fields. Some rows cover a range of a value and carry what
 * applies within it; others join a condition to the thing it unlocks. The structs check nothing
 * themselves. A new field has to be added both to the struct and to its list, or the JSON code
 * passes over it.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "net/config/race_records.h"

// Rows of the tables about the player's progress: stages, levels, unlocks, resources and clans. In
// all ranges, End is exclusive, and -1 means no limit.
namespace racer::net {

// A trophy stage, or an arena stage.
struct StageCfg {
  // With one row from 0 to 100 and the next from 100 to -1, the value 99 belongs to the first row,
  // and 100 and everything above it to the second. Code that searches the rows must test for -1
  // before it compares with End.
  std::int32_t Start = 0, End = 0, Stage = 0;
  std::string IconAsset, IconMarkTxt, IconMarkColor, NameAsset, DescAsset;
};
BOOST_DESCRIBE_STRUCT(StageCfg, (),
                      (Start, End, Stage, IconAsset, IconMarkTxt, IconMarkColor, NameAsset,
                       DescAsset))
using ArenaStageCfg = StageCfg;

struct RangeRewardCfg {
  // A row left at its defaults covers nothing, because no number is at least 0 and also below 0.
  std::int32_t Start = 0, End = 0;
  // A list, so one range can give several rewards, or none.
  std::vector<core::RewardData> BasicRwd;
};
BOOST_DESCRIBE_STRUCT(RangeRewardCfg, (), (Start, End, BasicRwd))

// The gift boxes at home.
struct OfflineResLvCfg {
  std::int32_t Start = 0, End = 0, Level = 0;
  std::int32_t BoxLimit = 0;
  std::int32_t PerBoxTime = 0;  // seconds
  std::vector<core::RewardData> IdleReward;
};
BOOST_DESCRIBE_STRUCT(OfflineResLvCfg, (), (Start, End, Level, BoxLimit, PerBoxTime, IdleReward))

struct PlayerLevelExp {
  // Level is stored with the range and need not equal the position of the row, so look rows up by
  // their range.
  std::int32_t Start = 0, End = 0, Level = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerLevelExp, (), (Start, End, Level))

enum class AvatarType { None = 0, Country = 1, Athlete = 2 };
BOOST_DESCRIBE_ENUM(AvatarType, None, Country, Athlete)

struct AvatarData {
  std::string Avatar;  // URL of the image
  // The field is named like its type, so both uses of the type are qualified. Without that, the
  // name would change its meaning inside the struct.
  net::AvatarType AvatarType = net::AvatarType::None;
};
BOOST_DESCRIBE_STRUCT(AvatarData, (), (Avatar, AvatarType))

struct OptionData {
  std::int32_t Option = 0;
  std::string OptionDesc;
};
BOOST_DESCRIBE_STRUCT(OptionData, (), (Option, OptionDesc))

struct ClanConfig {
  std::vector<core::RewardData> CreateClanSpend;
  std::int32_t ClanRoleLimit = 0, ClanMemberLimit = 0;
  std::vector<AvatarData> ClanAvatar;
  std::vector<OptionData> ClanVerifyOption;
};
BOOST_DESCRIBE_STRUCT(ClanConfig, (),
                      (CreateClanSpend, ClanRoleLimit, ClanMemberLimit, ClanAvatar,
                       ClanVerifyOption))

struct FriendConfig {
  std::int32_t FriendLimit = 0;
};
BOOST_DESCRIBE_STRUCT(FriendConfig, (), (FriendLimit))

// The value that a condition checks.
enum class ConditionType {
  None = 0,
  // The numbers are written out and start at 3 after None; 1 and 2 have no enumerator. Keep the
  // existing numbers when adding one, since a table may give a condition by its number.
  AccountLevel = 3,
  MaxTrophy = 4,
  GuideFinish = 5,
  ClawExp = 6,
  Novice = 7
};
BOOST_DESCRIBE_ENUM(ConditionType, None, AccountLevel, MaxTrophy, GuideFinish, ClawExp, Novice)

enum class CndOperatorType { None, GreaterEqual, Greater, Equal, LessEqual, Less, NoEqual };
// The numbers follow the order of declaration, from None as 0 and GreaterEqual as 1 to NoEqual as
// 6. A new operator goes at the end to leave them unchanged.
BOOST_DESCRIBE_ENUM(CndOperatorType, None, GreaterEqual, Greater, Equal, LessEqual, Less, NoEqual)

struct ConditionCfg {
  // The three fields together form one comparison: the key MaxTrophy, the value 500 and the
  // operator GreaterEqual read as "MaxTrophy >= 500". In a default condition, both key and
  // operator are None.
  ConditionType Key = ConditionType::None;
  std::int32_t Val = 0;
  CndOperatorType Expr = CndOperatorType::None;
};
BOOST_DESCRIBE_STRUCT(ConditionCfg, (), (Key, Val, Expr))

// A part of the game that is unlocked by playing. The ids of furniture are module types, too.
enum class ModuleType {
  // The numbers have gaps, such as 3, 4, 16 and 17. As ids of furniture share this type, a
  // variable may hold a number without an enumerator, which is valid for an enum class. A switch
  // therefore needs to handle other values, too.
  None = 0,
  Claw = 1,
  AthleteList = 2,
  BattlePass = 5,
  DailyTask = 6,
  SeasonTask = 7,
  HomeLevelRedPoint = 8,
  WholeSocial = 9,
  Shop = 10,
  PvpRank = 11,
  Pvp = 12,
  CareerRoad = 13,
  TaskEntry = 14,
  GameAttack = 15,
  PvpLeague = 18,
  InBattleItem = 19,
  OutBattleItem = 20,
  BattleFinishAd = 22,
  Boutique = 25,
  GachaTrait = 26,
  InBattlePowerLv = 27,
  Arena = 28,
  Activity = 29
};
// Ids of furniture are not in this list, so a lookup of the name by value finds nothing for them.
BOOST_DESCRIBE_ENUM(ModuleType, None, Claw, AthleteList, BattlePass, DailyTask, SeasonTask,
                    HomeLevelRedPoint, WholeSocial, Shop, PvpRank, Pvp, CareerRoad, TaskEntry,
                    GameAttack, PvpLeague, InBattleItem, OutBattleItem, BattleFinishAd, Boutique,
                    GachaTrait, InBattlePowerLv, Arena, Activity)

struct ModuleUnlockCfg {
  ModuleType Module = ModuleType::None;
  std::string DescKey;  // empty: unlocked without an announcement
  ConditionCfg UnlockCondition;
};
BOOST_DESCRIBE_STRUCT(ModuleUnlockCfg, (), (Module, DescKey, UnlockCondition))

// The guides through the game, numbered as on the server.
enum class GuidePipelineType {
  // The numbers come from the position alone, from None as 0 and PrivacyPolicy as 1 to
  // IntroductionArenaRace as 22. Moving or removing an entry would shift the later ones away from
  // the server's numbers.
  None,
  PrivacyPolicy,
  FirstTimeGaming,
  FirstTimeOperate,
  RateUs,
  PvpModeCow,
  PvpModeBomb,
  PvpModeIce,
  PvpMatch,
  TaskClaim,
  AthleteRec,
  AthleteSelect,
  FirstTimeAttackOperate,
  PveMatch,
  AthleteStar,
  AthleteStarUpgrade,
  ItemRocket,
  ItemGoldWhistle,
  IntroductionBp,
  IntroductionStarRace,
  IntroductionTimeRace,
  IntroductionRelayRace,
  IntroductionArenaRace
};
BOOST_DESCRIBE_ENUM(GuidePipelineType, None, PrivacyPolicy, FirstTimeGaming, FirstTimeOperate,
                    RateUs, PvpModeCow, PvpModeBomb, PvpModeIce, PvpMatch, TaskClaim, AthleteRec,
                    AthleteSelect, FirstTimeAttackOperate, PveMatch, AthleteStar,
                    AthleteStarUpgrade, ItemRocket, ItemGoldWhistle, IntroductionBp,
                    IntroductionStarRace, IntroductionTimeRace, IntroductionRelayRace,
                    IntroductionArenaRace)

struct GuideConfig {
  GuidePipelineType GuideType = GuidePipelineType::None;
  // Has the same form as the condition of ModuleUnlockCfg, so one evaluation can serve both.
  ConditionCfg UnlockCondition;
};
BOOST_DESCRIBE_STRUCT(GuideConfig, (), (GuideType, UnlockCondition))

// The advertisement that multiplies the reward of a race.
struct AdGameConfig {
  std::int32_t ViewId = 0, ItemMultiplier = 0;
  engine::OrderedMap<std::int32_t, std::int32_t> ItemMultiplierRwd;
};
BOOST_DESCRIBE_STRUCT(AdGameConfig, (), (ViewId, ItemMultiplier, ItemMultiplierRwd))

// The resource counters of a page.
struct ResUiItemCfg {
  std::string PageName;
  std::int32_t ShowAdd = 0;
  std::vector<core::ResType> ResourceTypes;
};
BOOST_DESCRIBE_STRUCT(ResUiItemCfg, (), (PageName, ShowAdd, ResourceTypes))

struct ItemConvertData {
  // Two pairs of an id and a count: ItemId with ItemCnt, and CostId with CostCnt.
  std::int32_t ItemId = 0, ItemCnt = 0, CostId = 0, CostCnt = 0;
};
BOOST_DESCRIBE_STRUCT(ItemConvertData, (), (ItemId, ItemCnt, CostId, CostCnt))

struct MilkConvertData {
  // Count applies to values from Start up to, but not including, End.
  std::int32_t Start = 0, End = 0, Count = 0;
};
BOOST_DESCRIBE_STRUCT(MilkConvertData, (), (Start, End, Count))

// The name and look of an item.
struct AssetsModel {
  std::int32_t Id = 0;
  std::string Name, Desc, Icon, ModelPrefab;
  std::int32_t Rarity = 0;

  // Derived from Id and not part of the described fields, so it is neither read from nor written
  // to JSON.
  std::int32_t Key() const { return Id; }
};
BOOST_DESCRIBE_STRUCT(AssetsModel, (), (Id, Name, Desc, Icon, ModelPrefab, Rarity))

struct BestScoreRule {
  // These names start in lower case, unlike those of most records here. The description takes over
  // the exact spelling, so renaming a field also changes the name that the JSON code sees.
  std::int32_t basicScore = 0, weightScore = 0;
};
BOOST_DESCRIBE_STRUCT(BestScoreRule, (), (basicScore, weightScore))

struct BestScoreLevelRuleItem {
  // A range like the others, despite the lower case: with start 10 and end 20, the level applies
  // from 10 to 19.
  std::int32_t start = 0, end = 0, level = 0;
};
BOOST_DESCRIBE_STRUCT(BestScoreLevelRuleItem, (), (start, end, level))

}  // namespace racer::net
