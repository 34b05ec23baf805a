#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "engine/base/ordered_map.h"
#include "engine/base/singleton.h"
#include "proto/battle_response.pb.h"
#include "race/flow/race_data.h"

namespace racer::race {

// A frame and its parts lie in a piece of memory of their own, which later frames use again.
class FrameMemory {
 public:
  void operator()(response::FrameState*) const {}  // it ends with its memory

  // Ends the frame that was there.
  response::FrameState* MakeFrame();

 private:
  void TakeMemory();

  std::unique_ptr<char[]> block;
  std::unique_ptr<google::protobuf::Arena> arena;
};

// All that the battle server has told about one room.
struct BattleRoom {
  using FramePointer = std::unique_ptr<response::FrameState, FrameMemory>;

  int MapId = 0;
  std::shared_ptr<const race::RoomRule> RoomRule;
  engine::OrderedMap<int, response::AthleteInfo> Animals;      // by entity number
  engine::OrderedMap<int, response::SpecialObject> Interacts;  // by object id
  engine::OrderedMap<std::string, response::UserInfo> UserInfoMap;
  engine::OrderedMap<int, response::SingleFinishState> SingleFinishData;  // by rank

  // What has not been played yet.
  std::deque<FramePointer> FrameStateData;
  std::vector<response::FieldEvent> FieldEventStateDataList;  // for the timeline
  std::vector<response::FieldEvent> FieldEventCache;          // came before the race scene
  std::deque<response::BroadcastState> BroadcastStateDataList;

  // Whether the player can pay it inside the race.
  bool ResEnough(int resType, std::int64_t count) const;
  // Whether the user took the item into the race.
  bool SelectedItem(const std::string& userId, core::ResType resType) const;
};

// Keeps the one room that the player is in. Filled while the socket delivers; readable after the
// race, until the next one connects.
class BattleRoomManager : public engine::Singleton<BattleRoomManager> {
 public:
  using FramePointer = BattleRoom::FramePointer;

  static const BattleRoom& Room() { return Instance().room; }

  void RoomSetup();
  void RoomInit(const response::InitRoomInfo& roomInfo, std::shared_ptr<const race::RoomRule> rule);
  void RoomDisconnect();
  // Milliseconds; runs from RoomSetup to RoomDisconnect.
  std::int64_t GetStopwatch() const;

  void FrameStateOnAdd(FramePointer frameState);
  void FieldEventOnAdd(const response::FieldEvent& eventState);
  void BroadcastStateOnAdd(const response::BroadcastState& broadcastState);
  void ResourceChange(const response::InsideBuyChange& change);

  // For those who play the race. Null when no frame waits.
  FramePointer TakeFrame();
  // Handles what came before the race scene was there.
  void ProcessCacheEvent();
  // What has begun by that frame.
  std::vector<response::FieldEvent> TakeFieldEvents(int frameIndex);
  std::optional<response::BroadcastState> TakeBroadcast(int frameIndex);

  // A frame that is no longer needed: its memory serves a coming one.
  void GiveBack(FramePointer frameState);
  FramePointer TakeEmptyFrame();

 private:
  friend Singleton;
  BattleRoomManager() = default;

  void OnFinish(const response::SingleFinishState& finish);
  double GetSeconds() const;

  BattleRoom room;
  std::vector<FramePointer> sparedFrames;  // parsing into them again allocates nothing
  // The stopwatch runs on from room to room; only differences of it are used.
  double runBefore = 0;  // seconds
  std::optional<double> start;
};

}  // namespace racer::race
