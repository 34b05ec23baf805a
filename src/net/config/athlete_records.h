#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "net/config/effect_records.h"

// Rows of the tables about athletes: their abilities, costs and looks.
namespace racer::net {

enum class RarityType { None = 0, Common = 1, Rare = 2, Epic = 3, Legendary = 4 };
BOOST_DESCRIBE_ENUM(RarityType, None, Common, Rare, Epic, Legendary)

// Kinds of track segments. Each species is faster on some of them.
enum class PathSegmentType { None = 0, Straight = 1, Curve = 2, Uphill = 3, Downhill = 4 };
BOOST_DESCRIBE_ENUM(PathSegmentType, None, Straight, Curve, Uphill, Downhill)

// Times, ratios and speeds are stored in hundredths. The Conv methods return the real values.
struct AnimalBasicInfoCfg {
  std::int32_t ModelId = 0;
  std::int32_t NaturalSkill = 0;         // a key of SkillViewCfg
  std::vector<std::int32_t> PrefTracks;  // the last digit of each is a PathSegmentType
  std::int32_t AtkTime = 0, AtkRangeRatio = 0, HorizSpeed = 0, TurnSpeed = 0;
  std::int32_t InitStar = 0;
  std::int32_t UnlockHistoryTrophy = 0;

  float AtkTimeConv() const { return 0.01f * static_cast<float>(AtkTime); }
  float AtkRangeRatioConv() const { return 0.01f * static_cast<float>(AtkRangeRatio); }
  float HorizSpeedConv() const { return 0.01f * static_cast<float>(HorizSpeed); }
  float TurnSpeedConv() const { return 0.01f * static_cast<float>(TurnSpeed); }
};
BOOST_DESCRIBE_STRUCT(AnimalBasicInfoCfg, (),
                      (ModelId, NaturalSkill, PrefTracks, AtkTime, AtkRangeRatio, HorizSpeed,
                       TurnSpeed, InitStar, UnlockHistoryTrophy))

// In all ranges, End is exclusive, and -1 means no limit.
struct StatsRangeCfg {
  std::int32_t Start = 0, End = 0;
  std::string Icon;
};
BOOST_DESCRIBE_STRUCT(StatsRangeCfg, (), (Start, End, Icon))

// The index of a row is the power level.
struct PowerLvRangeCfg {
  std::int32_t Start = 0, End = 0;
  std::string Icon, AvgIcon, AvgBanner;
};
BOOST_DESCRIBE_STRUCT(PowerLvRangeCfg, (), (Start, End, Icon, AvgIcon, AvgBanner))

struct AthleteLvCfg {
  std::int32_t Lv = 0;
  std::vector<core::RewardData> Cost;  // the price of reaching this level
  // The refund if an athlete of this level is used up to raise another athlete's star.
  std::vector<core::RewardData> Compensation;
};
BOOST_DESCRIBE_STRUCT(AthleteLvCfg, (), (Lv, Cost, Compensation))

struct AthleteStarCfg {
  std::int32_t Star = 0;
  // The points that an athlete with this star adds when it is used up to raise another athlete's
  // star. PointsAvailable counts if both have the same model, otherwise StarDiffModelPoints.
  std::int32_t PointsAvailable = 0, StarDiffModelPoints = 0;
  std::int32_t ConsumeCoefficient = 0;  // percent; multiplies the cost of levels
  std::int32_t NatureSkillLv = 0;
  std::int32_t StatsGainValue = 0;
  engine::OrderedMap<std::int32_t, std::int32_t> UpStarChangeStats;
  std::int32_t BadgeUnlockCnt = 0;
};
BOOST_DESCRIBE_STRUCT(AthleteStarCfg, (),
                      (Star, PointsAvailable, StarDiffModelPoints, ConsumeCoefficient,
                       NatureSkillLv, StatsGainValue, UpStarChangeStats, BadgeUnlockCnt))

struct AthleteStarCostCfg {
  std::int32_t Star = 0;
  std::int32_t CostPoints = 0;  // points needed to rise from this star to the next
};
BOOST_DESCRIBE_STRUCT(AthleteStarCostCfg, (), (Star, CostPoints))

struct SkillEffect {
  net::EffectType EffectType = net::EffectType::None;
  std::int32_t EffectValue = 0;
};
BOOST_DESCRIBE_STRUCT(SkillEffect, (), (EffectType, EffectValue))

struct SkillLvInfo {
  std::int32_t SkillLv = 0;
  float EffectTime = 0;
  std::int32_t EffectCnt = 0;  // uses per race
  std::vector<SkillEffect> EffectList;
};
BOOST_DESCRIBE_STRUCT(SkillLvInfo, (), (SkillLv, EffectTime, EffectCnt, EffectList))

struct SkillInfoCfg {
  std::int32_t SkillId = 0;
  std::int32_t Icon = 0;
  std::string NameTerm, DescTerm;
  std::vector<SkillLvInfo> SkillLvList;
};
BOOST_DESCRIBE_STRUCT(SkillInfoCfg, (), (SkillId, Icon, NameTerm, DescTerm, SkillLvList))

// Only the traits that the code refers to; the tables have many more.
enum class TraitType {
  None = 0,
  Exhibitionist = 126,
  KeepALowProfile = 226,
  SarcasticDisposition = 1526,
  RockSinger = 1626,
  GoldenWarrior = 2726,
  StressReaction = 21526
};
BOOST_DESCRIBE_ENUM(TraitType, None, Exhibitionist, KeepALowProfile, SarcasticDisposition,
                    RockSinger, GoldenWarrior, StressReaction)

struct TraitLvCfg {
  std::int32_t Lv = 0;
  std::vector<EffectData> EffectList;
};
BOOST_DESCRIBE_STRUCT(TraitLvCfg, (), (Lv, EffectList))

struct TraitCfg {
  std::int32_t Id = 0;
  RarityType Rarity = RarityType::None;
  std::vector<TraitLvCfg> EffectLvList;
};
BOOST_DESCRIBE_STRUCT(TraitCfg, (), (Id, Rarity, EffectLvList))

enum class SkinLabelType { None = 0, Default = 1, Golden = 2 };
BOOST_DESCRIBE_ENUM(SkinLabelType, None, Default, Golden)

struct SkinCfg {
  std::int32_t ItemId = 0;
  std::int32_t BelongModelId = 0;
  SkinLabelType LabelType = SkinLabelType::None;
};
BOOST_DESCRIBE_STRUCT(SkinCfg, (), (ItemId, BelongModelId, LabelType))

struct FashionCfg {
  std::int32_t ItemId = 0;
  std::int32_t PartId = 0;  // the part of the body that wears it
};
BOOST_DESCRIBE_STRUCT(FashionCfg, (), (ItemId, PartId))

// A button of a capsule machine.
struct CaptureCostCfg {
  std::int32_t ClawType = 0;  // the server's id of this button
  std::int32_t ClawCnt = 0;   // draws at once
  std::int32_t ShowRedDot = 0;
  std::vector<core::RewardData> ClawCosts;
};
BOOST_DESCRIBE_STRUCT(CaptureCostCfg, (), (ClawType, ClawCnt, ShowRedDot, ClawCosts))

struct RewardRatio {
  std::int32_t Id = 0, Count = 0;
  std::int32_t Rate = 0;  // thousandths of a percent
};
BOOST_DESCRIBE_STRUCT(RewardRatio, (), (Id, Count, Rate))

struct CaptureRandomCfg {
  std::vector<CaptureCostCfg> ClawCostCfg;
  std::vector<std::int32_t> AnimalList;
  std::vector<RewardRatio> AnimalTraitRate;
  engine::OrderedMap<std::int32_t, std::int32_t> AnimalRarityWeightCfg;
};
BOOST_DESCRIBE_STRUCT(CaptureRandomCfg, (),
                      (ClawCostCfg, AnimalList, AnimalTraitRate, AnimalRarityWeightCfg))

struct CaptureSkinCfg {
  std::vector<CaptureCostCfg> ClawSkinCostCfg;
  std::vector<RewardRatio> ClawSkinRatioCfg;
};
BOOST_DESCRIBE_STRUCT(CaptureSkinCfg, (), (ClawSkinCostCfg, ClawSkinRatioCfg))

}  // namespace racer::net
