/*
 * Groups the configuration rows into one struct for each table that is decoded as a unit. Rows
 * that are looked up by a key sit in a TableMap, and the others in a vector in table order. Each
 * struct is followed by its Boost.Describe list, through which generic code can find the fields by
 * name. A field and its entry in that list must therefore change together.
 */
#pragma once

#include "net/config/athlete_records.h"
#include "net/config/player_records.h"
#include "net/config/race_records.h"

// The tables that the game needs from the start, with a struct for each.
namespace racer::net {

// Short name for the ordered map, so that the container for keyed tables can be changed in one
// place.
template <class K, class V>
using TableMap = engine::OrderedMap<K, V>;

struct AnimalCfgBundle {
  std::int32_t MaxStar = 0, MaxLevel = 0;
  TableMap<std::int32_t, AnimalBasicInfoCfg> AnimalBasic;
  // The net:: prefix is needed wherever a field has the name of its own type. Without it, the
  // type's name would change its meaning inside the struct, which C++ does not allow.
  std::vector<net::StatsRangeCfg> StatsRangeCfg;
  std::vector<net::PowerLvRangeCfg> PowerLvRangeCfg;
  std::vector<net::AthleteLvCfg> AthleteLvCfg;
  // The row of a star is at index star - 1, so star 3 is at index 2. Check that the star is at
  // least 1 before subtracting.
  std::vector<net::AthleteStarCfg> AthleteStarCfg;  // the first row is star 1
  // Each model has its own list of costs, so the points for the same star can differ between
  // models.
  TableMap<std::int32_t, std::vector<net::AthleteStarCostCfg>> AthleteStarCostCfg;  // by model
  TableMap<std::int32_t, SkillInfoCfg> SkillViewCfg;
};
// The empty parentheses say that there are no base classes. A field missing from the list still
// compiles, but code that walks the description does not see it.
BOOST_DESCRIBE_STRUCT(AnimalCfgBundle, (),
                      (MaxStar, MaxLevel, AnimalBasic, StatsRangeCfg, PowerLvRangeCfg, AthleteLvCfg,
                       AthleteStarCfg, AthleteStarCostCfg, SkillViewCfg))

using AnimalTraits = TableMap<TraitType, TraitCfg>;

struct CosmeticsCfgBundle {
  TableMap<std::int32_t, net::SkinCfg> SkinCfg;
  TableMap<std::int32_t, net::FashionCfg> FashionCfg;
};
BOOST_DESCRIBE_STRUCT(CosmeticsCfgBundle, (), (SkinCfg, FashionCfg))

struct MapCfgBundle {
  std::vector<net::MapData> MapData;
  TableMap<MapThemeType, std::string> MapThemeColor;
  std::vector<RecommendAnimalCfg> RecommendAnimalCnt;
  std::int32_t TrackWidth = 0;
};
BOOST_DESCRIBE_STRUCT(MapCfgBundle, (), (MapData, MapThemeColor, RecommendAnimalCnt, TrackWidth))

struct BattleCfgBundle {
  GameCoreConfig BattleCfg;
  GameCameraConfig MapCameraCfg;
  std::vector<GameItemCfg> ItemSkillCfg;
  // Keyed by competition type, like BattleAdvertise in ResourceCfgBundle. Nothing here ties the
  // keys of the two maps together, so a type found in one may be absent from the other.
  TableMap<CompetitionType, net::BattleModeCfg> BattleModeCfg;
};
BOOST_DESCRIBE_STRUCT(BattleCfgBundle, (), (BattleCfg, MapCameraCfg, ItemSkillCfg, BattleModeCfg))

struct PvpCfgBundle {
  // Kept as a list in table order. BootConfigManager::StageCfg holds the same rows by stage
  // number, for lookups.
  std::vector<net::StageCfg> StageCfg;
  std::vector<RangeRewardCfg> PvpReward;
  std::vector<OfflineResLvCfg> IdleRewardCfg;
};
BOOST_DESCRIBE_STRUCT(PvpCfgBundle, (), (StageCfg, PvpReward, IdleRewardCfg))

using StageMap = TableMap<std::int32_t, StageCfg>;

struct ArenaCfgBundle {
  std::vector<ArenaStageCfg> Stage;
  std::vector<RangeRewardCfg> ArenaPeriodReward;
  std::int32_t MaxAnimals = 0;
  std::vector<core::RewardData> BattleCost;
};
BOOST_DESCRIBE_STRUCT(ArenaCfgBundle, (), (Stage, ArenaPeriodReward, MaxAnimals, BattleCost))

struct DrawCardCfgBundle {
  // Animals and skins each carry their own list of buttons and prices, so a change to one leaves
  // the other as it is.
  CaptureRandomCfg DrawAnimalCfg;
  CaptureSkinCfg DrawSkinCfg;
};
BOOST_DESCRIBE_STRUCT(DrawCardCfgBundle, (), (DrawAnimalCfg, DrawSkinCfg))

struct SocialCfgBundle {
  ClanConfig ClanCfg;
  FriendConfig FriendCfg;
};
BOOST_DESCRIBE_STRUCT(SocialCfgBundle, (), (ClanCfg, FriendCfg))

struct PlayerLevelCfgBundle {
  std::vector<PlayerLevelExp> PlayerLevel;
};
BOOST_DESCRIBE_STRUCT(PlayerLevelCfgBundle, (), (PlayerLevel))

struct ModuleCfgBundle {
  std::vector<net::ModuleUnlockCfg> ModuleUnlockCfg;
  TableMap<GuidePipelineType, GuideConfig> GuideCfg;
};
BOOST_DESCRIBE_STRUCT(ModuleCfgBundle, (), (ModuleUnlockCfg, GuideCfg))

struct ResourceCfgBundle {
  TableMap<CompetitionType, AdGameConfig> BattleAdvertise;
  TableMap<std::string, ResUiItemCfg> ResUiCfg;
  // A set, since being listed is all that counts.
  engine::OrderedSet<core::ResType> ResCollectAnimCfg;  // resources that fly to their counter
  TableMap<std::int32_t, std::vector<std::int32_t>> QuickPurchase;
  TableMap<std::int32_t, ItemConvertData> ItemConvert;
  std::vector<MilkConvertData> MilkConvert;
};
BOOST_DESCRIBE_STRUCT(ResourceCfgBundle, (),
                      (BattleAdvertise, ResUiCfg, ResCollectAnimCfg, QuickPurchase, ItemConvert,
                       MilkConvert))

struct BasicResourceCfgBundle {
  TableMap<std::int32_t, net::AssetsModel> AssetsModel;
};
BOOST_DESCRIBE_STRUCT(BasicResourceCfgBundle, (), (AssetsModel))

struct BeatRunCfgBundle {
  BestScoreRule bestScoreRule;
  std::vector<BestScoreLevelRuleItem> bestScoreLevelRule;

  // Returns an empty text for an unknown id.
  static std::string_view ReturnDifficultyFromId(std::int32_t id) {
    // The id is the index: 0 gives "EASY" and 2 gives "EXPERT", while -1 and 3 give the empty
    // text. The views point to string literals, so they stay valid after the return. A new name
    // also needs a higher limit in the check below.
    constexpr std::string_view names[] = {"EASY", "NORMAL", "EXPERT"};
    return id >= 0 && id < 3 ? names[id] : std::string_view();
  }
};
BOOST_DESCRIBE_STRUCT(BeatRunCfgBundle, (), (bestScoreRule, bestScoreLevelRule))

}  // namespace racer::net
