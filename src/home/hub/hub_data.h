#pragma once

#include <cstdint>
#include <memory>

#include "engine/base/ordered_map.h"
#include "engine/math/math.h"
#include "net/ws/pb.h"

namespace racer::roster {
struct AthleteInfo;
}  // namespace racer::roster
namespace racer::home {

// UserMode: the player is in their own home. GuestMode: in another player's home.
enum class HubModeType { None = 0, UserMode = 1, GuestMode = 2 };
BOOST_DESCRIBE_ENUM(HubModeType, None, UserMode, GuestMode)

// The furniture. A home has one piece of each type.
enum class HubElementType {
  None = 0,
  Barbell = 1,
  BasketBall = 2,
  Bench = 3,
  Fridge = 4,
  Gacha = 5,
  JumpRope = 6,
  ParlourLamp = 7,
  Locker = 8,
  OfflineReward = 9,
  PickBoard = 10,
  ParlourPlant = 11,
  Sandbag = 12,
  Sofa = 13,
  Stoves = 14,
  Trampoline = 15,
  Treadmill = 16,
  ParlourChairA = 17,
  ParlourChairB = 18,
  TrainingPlant = 19,
  WaterCooler = 20,
  ParlourTable = 21,
  Motorcycle = 22
};
BOOST_DESCRIBE_ENUM(HubElementType, None, Barbell, BasketBall, Bench, Fridge, Gacha, JumpRope,
                    ParlourLamp, Locker, OfflineReward, PickBoard, ParlourPlant, Sandbag, Sofa,
                    Stoves, Trampoline, Treadmill, ParlourChairA, ParlourChairB, TrainingPlant,
                    WaterCooler, ParlourTable, Motorcycle)

// The furniture that an athlete plays on.
struct HubAthletePlayState {
  std::int32_t AthleteId = 0;
  std::int32_t PlayIndex = 0;   // which place on the furniture
  std::int32_t InteractId = 0;  // the furniture's element ID; 0 if not playing

  HubElementType GetElementType() const;
};
BOOST_DESCRIBE_STRUCT(HubAthletePlayState, (), (AthleteId, PlayIndex, InteractId))

// The state of a home. Furniture is identified by its element ID, which is its item ID.
struct HubData {
  virtual ~HubData() = default;

  HubModeType ModeType = HubModeType::UserMode;
  engine::OrderedSet<std::int32_t> AthleteLayout;                         // athletes who live there
  engine::OrderedMap<std::int32_t, HubAthletePlayState> AthletePlayDict;  // by athlete ID
  engine::OrderedMap<std::int32_t, std::int32_t> InteractStateDict;       // 1 means on (lamp only)
  engine::OrderedMap<std::int32_t, engine::Vector3> InteractPosDict;      // of moved furniture
};
BOOST_DESCRIBE_STRUCT(HubData, (),
                      (AthleteLayout, AthletePlayDict, InteractStateDict, InteractPosDict))

// The home of another player.
struct HubDataGuest : HubData {
  pb::UserInfo UserInfo;
  bool PraiseState = false;  // whether the visitor likes the home
  engine::OrderedSet<std::int32_t> UnlockedInteract;
  engine::OrderedMap<std::int32_t, std::shared_ptr<roster::AthleteInfo>> AthleteInfoDict;
};

// Publish this to show a home in the room.
struct EventHubReload {
  std::shared_ptr<home::HubData> HubData;
};
struct EventHubLight {
  bool DarkMode = false;
};

// Converts between messages, item IDs and HubData.
struct HubDataUtil {
  static std::int32_t ToElementId(HubElementType type);
  static HubElementType ToElementType(std::int32_t itemId);  // returns None for other items

  // Positions in messages are in hundredths.
  static engine::Vector3 ToVector3(const pb::Pos& pos);
  static pb::Pos ToPos(engine::Vector3 position);

  static void ParseData(HubData& hubData, const pb::HomeSelfLayout& message);
  static std::shared_ptr<HubDataGuest> ToHubDataGuest(const pb::HomeOtherLayout& message);
  // Whether both describe the same home.
  static bool CompareData(const HubData& hubData, const pb::HomeSelfLayout& message);
  static void ClearData(HubData& hubData);
  static void ClearStateData(HubData& hubData);  // unlike ClearData, keeps AthleteLayout
};

}  // namespace racer::home
