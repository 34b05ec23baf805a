#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "proto/battle_response.pb.h"
#include "race/flow/race_data.h"

namespace racer::race {

// All that the battle server has told about the one room that the player is in. Filled while the
// socket delivers; readable after the race, until the next one connects.
class BattleRoomManager {
 public:
  using FramePointer = std::unique_ptr<response::FrameState>;

  static inline engine::OrderedMap<int, response::AthleteInfo> Animals;      // by entity number
  static inline engine::OrderedMap<int, response::SpecialObject> Interacts;  // by object id
  static inline engine::OrderedMap<std::string, response::UserInfo> UserInfoMap;
  static inline std::deque<FramePointer> FrameStateData;  // taken by the frame engine
  static inline std::vector<response::CountDown> CountDownStateData;
  static inline engine::OrderedMap<int, response::SingleFinishState> SingleFinishData;  // by rank
  static inline std::vector<response::FieldEvent> FieldEventStateDataList;  // for the timeline
  static inline std::vector<response::FieldEvent> FieldEventCache;  // came before the race scene
  static inline std::deque<response::BroadcastState> BroadcastStateDataList;
  static inline int MapId = 0;
  static inline std::shared_ptr<const race::RoomRule> RoomRule;

  static void RoomSetup();
  static void RoomInit(const response::InitRoomInfo& roomInfo,
                       std::shared_ptr<const race::RoomRule> rule);
  static void RoomDisconnect();
  // Milliseconds; runs from RoomSetup to RoomDisconnect.
  static std::int64_t GetStopwatch();

  static void FrameStateOnAdd(FramePointer frameState);
  // A frame that is no longer needed: its memory serves a coming one.
  static void GiveBack(FramePointer frameState);
  static FramePointer TakeEmptyFrame();
  static void FieldEventOnAdd(const response::FieldEvent& eventState);
  static void BroadcastStateOnAdd(const response::BroadcastState& broadcastState);
  static void ResourceChange(const response::InsideBuyChange& change);

  // Whether the player can pay it inside the race.
  static bool ResEnough(int resType, std::int64_t count);
  // Whether the user took the item into the race.
  static bool SelectedItem(const std::string& userId, core::ResType resType);

 private:
  static void ResetRoomData();
  static void ResetBattleData();
  static void OnFinish(const response::SingleFinishState& finish);
};

}  // namespace racer::race
