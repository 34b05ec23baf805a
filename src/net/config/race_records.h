#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "net/config/effect_records.h"

// Rows of the tables about races: rules, cameras, items and maps.
namespace racer::net {

// The kinds of races, numbered as in the tables and on the servers.
enum class CompetitionType {
  None = 0,
  GoldRush = 5,
  SinglePvp = 6,
  MainLevel = 7,
  Novice = 8,
  TimingRace = 9,
  RelayRace = 10,
  Arena = 11
};
BOOST_DESCRIBE_ENUM(CompetitionType, None, GoldRush, SinglePvp, MainLevel, Novice, TimingRace,
                    RelayRace, Arena)

struct Vector3Data {
  float X = 0, Y = 0, Z = 0;
};
BOOST_DESCRIBE_STRUCT(Vector3Data, (), (X, Y, Z))

// Settings of all races. Percentages are whole numbers, times are in milliseconds.
struct GameCoreConfig {
  std::int32_t FrameTime = 0;               // length of a server frame
  std::int32_t MaxFrameInterpolation = 15;  // the most frames that are extrapolated in a row
  std::int32_t StartRunFrame = 0;           // frame after which the athletes start running
  std::int32_t AnimSpeedRatio = 0;
  std::int32_t TowardsMax = 0;
  std::int32_t FovMaxScale = 0;
  std::int32_t OperateArea = 0;
  std::int32_t CameraLockTargetPanMax = 0, CameraLockTargetPanLerp = 0;
  std::int32_t CameraTrackOffsetRange = 0;
  std::int32_t ShockTime = 0;
  std::int32_t EmoProbability = 0;
  std::int32_t RTTCheckInterval = 500, RTTWaringThreshold = 500, RTTWaringSampleSize = 4;
};
BOOST_DESCRIBE_STRUCT(GameCoreConfig, (),
                      (FrameTime, MaxFrameInterpolation, StartRunFrame, AnimSpeedRatio, TowardsMax,
                       FovMaxScale, OperateArea, CameraLockTargetPanMax, CameraLockTargetPanLerp,
                       CameraTrackOffsetRange, ShockTime, EmoProbability, RTTCheckInterval,
                       RTTWaringThreshold, RTTWaringSampleSize))

struct FrameRange {
  std::int32_t Start = 0, End = 0;  // both inclusive
};
BOOST_DESCRIBE_STRUCT(FrameRange, (), (Start, End))

enum class GameCameraType {
  None = 0,
  PreMatchPresentAll = 1,
  PreMatchPresentAllSecond = 2,
  PlayerFollowLockFacing = 3,
  FinishMatchCamera = 4,
  PlayerFollowLockAngle = 5
};
BOOST_DESCRIBE_ENUM(GameCameraType, None, PreMatchPresentAll, PreMatchPresentAllSecond,
                    PlayerFollowLockFacing, FinishMatchCamera, PlayerFollowLockAngle)

struct GameCameraData {
  GameCameraType CameraType = GameCameraType::None;
  Vector3Data InitialPos;  // relative to the followed point
  std::optional<Vector3Data> PosDamping, AngleDamping;
  float InitialFov = 0;
};
BOOST_DESCRIBE_STRUCT(GameCameraData, (),
                      (CameraType, InitialPos, PosDamping, AngleDamping, InitialFov))

struct GameCameraConfig {
  FrameRange PresentFrame;
  engine::OrderedMap<GameCameraType, GameCameraData> CameraDataDict;
};
BOOST_DESCRIBE_STRUCT(GameCameraConfig, (), (PresentFrame, CameraDataDict))

enum class GameItemType { None = 0, InBattle = 1, OutBattle = 2 };
BOOST_DESCRIBE_ENUM(GameItemType, None, InBattle, OutBattle)

struct GameItemCfg {
  std::int32_t Id = 0;
  GameItemType ItemType = GameItemType::None;
  bool AllowBuy = false;  // whether it can be bought during the race
  std::vector<core::RewardData> Costs;
  std::vector<EffectData> Effects;
};
BOOST_DESCRIBE_STRUCT(GameItemCfg, (), (Id, ItemType, AllowBuy, Costs, Effects))

struct BattleModeCfg {
  std::int32_t AthleteRecommond = 0;  // 1: the selection recommends athletes
  std::int32_t ShowPlayerName = 0;    // 1: athletes show their player's name
};
BOOST_DESCRIBE_STRUCT(BattleModeCfg, (), (AthleteRecommond, ShowPlayerName))

enum class MapThemeType { None = 0, Farm = 1, Wild = 2, Ice = 3, City = 4, Sweet = 5, Arena = 10 };
BOOST_DESCRIBE_ENUM(MapThemeType, None, Farm, Wild, Ice, City, Sweet, Arena)

struct MapData {
  std::string MapId;
  MapThemeType ScenesType = MapThemeType::None;
  std::int32_t ScenesId = 0;
  std::string ModelResId, PathResId;
  Vector3Data PathPreviewRotation;
  std::int32_t MapLength = 0;
  std::vector<std::int32_t> RecommendAnimals;
  std::int32_t TrackType = 0;
  std::int32_t EndOfPath = 2;  // 0 loops, 1 turns back, 2 stops
};
BOOST_DESCRIBE_STRUCT(MapData, (),
                      (MapId, ScenesType, ScenesId, ModelResId, PathResId, PathPreviewRotation,
                       MapLength, RecommendAnimals, TrackType, EndOfPath))

struct RecommendAnimalCfg {
  std::int32_t Start = 0, End = 0, RecommendCnt = 0;
};
BOOST_DESCRIBE_STRUCT(RecommendAnimalCfg, (), (Start, End, RecommendCnt))

}  // namespace racer::net
