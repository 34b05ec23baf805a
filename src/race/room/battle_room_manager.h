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

// The memory of one frame and its parts, which is reused for later frames.
class FrameMemory {
 public:
  void operator()(response::FrameState*) const {}  // the arena owns the frame

  // Creates an empty frame. Destroys the previous frame, which used the same memory.
  response::FrameState* MakeFrame();

 private:
  void TakeMemory();

  std::unique_ptr<char[]> block;
  std::unique_ptr<google::protobuf::Arena> arena;
};

// Everything that the battle server has sent about one room.
struct BattleRoom {
  using FramePointer = std::unique_ptr<response::FrameState, FrameMemory>;

  int MapId = 0;
  std::shared_ptr<const race::RoomRule> RoomRule;
  engine::OrderedMap<int, response::AthleteInfo> Animals;      // by entity number
  engine::OrderedMap<int, response::SpecialObject> Interacts;  // by object id
  engine::OrderedMap<std::string, response::UserInfo> UserInfoMap;
  engine::OrderedMap<int, response::SingleFinishState> SingleFinishData;  // by rank

  // Frames not played yet.
  std::deque<FramePointer> FrameStateData;
  std::vector<response::FieldEvent> FieldEventStateDataList;  // waiting for their frame
  std::vector<response::FieldEvent> FieldEventCache;  // received before the race scene existed
  std::deque<response::BroadcastState> BroadcastStateDataList;

  // Whether the player has at least `count` of the resource during the race.
  bool ResEnough(int resType, std::int64_t count) const;
  // Whether the user brought the item into the race.
  bool SelectedItem(const std::string& userId, core::ResType resType) const;
};

// Holds the room that the player is in. Filled as messages arrive, and readable after the race
// until the next room is joined.
class BattleRoomManager : public engine::Singleton<BattleRoomManager> {
 public:
  using FramePointer = BattleRoom::FramePointer;

  static const BattleRoom& Room() { return Instance().room; }

  void RoomSetup();
  void RoomInit(const response::InitRoomInfo& roomInfo, std::shared_ptr<const race::RoomRule> rule);
  void RoomDisconnect();
  // Returns the time on the room's stopwatch in milliseconds. The stopwatch runs from RoomSetup to
  // RoomDisconnect.
  std::int64_t GetStopwatch() const;

  void FrameStateOnAdd(FramePointer frameState);
  void FieldEventOnAdd(const response::FieldEvent& eventState);
  void BroadcastStateOnAdd(const response::BroadcastState& broadcastState);
  void ResourceChange(const response::InsideBuyChange& change);

  // The next frame to play; null if there is none.
  FramePointer TakeFrame();
  // Handles the events that arrived before the race scene existed.
  void ProcessCacheEvent();
  // Removes and returns the events that have started by this frame.
  std::vector<response::FieldEvent> TakeFieldEvents(int frameIndex);
  std::optional<response::BroadcastState> TakeBroadcast(int frameIndex);

  // Recycles a frame that is no longer needed.
  void RecycleFrame(FramePointer frameState);
  FramePointer TakeEmptyFrame();

 private:
  friend Singleton;
  BattleRoomManager() = default;

  void OnFinish(const response::SingleFinishState& finish);
  double GetSeconds() const;

  BattleRoom room;
  std::vector<FramePointer> freeFrames;  // for reuse, which avoids allocations
  // The stopwatch is never reset, because callers only use the difference between two times.
  double elapsedBefore = 0;  // seconds
  std::optional<double> start;
};

}  // namespace racer::race
