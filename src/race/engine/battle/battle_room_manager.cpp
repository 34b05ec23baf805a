// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/battle/battle_room_manager.h"

namespace racer::race {

// Accepts room setup, frames, field events and broadcasts without storing them or passing them on.
// The queries answer with default values: the stopwatch reads 0, and ResEnough and SelectedItem
// return false whatever the arguments, so a caller sees no resource as sufficient and no item as
// selected.
void BattleRoomManager::RoomSetup() {}
void BattleRoomManager::RoomInit(const response::InitRoomInfo& roomInfo,
                                 std::shared_ptr<const race::RoomRule> rule) {}
void BattleRoomManager::RoomDisconnect() {}
std::int64_t BattleRoomManager::GetStopwatch() { return {}; }
void BattleRoomManager::FrameStateOnAdd(FramePointer frameState) {}
void BattleRoomManager::GiveBack(FramePointer frameState) {}
void BattleRoomManager::FieldEventOnAdd(const response::FieldEvent& eventState) {}
void BattleRoomManager::BroadcastStateOnAdd(const response::BroadcastState& broadcastState) {}
void BattleRoomManager::ResourceChange(const response::InsideBuyChange& change) {}
bool BattleRoomManager::ResEnough(int resType, std::int64_t count) { return {}; }
bool BattleRoomManager::SelectedItem(const std::string& userId, core::ResType resType) {
  return {};
}

}  // namespace racer::race
