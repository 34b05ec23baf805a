/*
 * Keeps what the server has sent about the current room and hands it to the race when it is due.
 * Frames, field events and broadcast lines wait in queues until a Take method removes them, while
 * finishes and balances are applied on arrival and announced on the event bus. Frame messages
 * circulate through TakeEmptyFrame, FrameStateOnAdd, TakeFrame and RecycleFrame, which reuses
 * their memory. RoomSetup runs the stopwatch and RoomDisconnect pauses it.
 */
#include "race/room/battle_room_manager.h"

#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "engine/base/find_value.h"
#include "engine/loop/time.h"
#include "net/account/login_helper.h"
#include "race/flow/game_report.h"
#include "race/flow/racing_event_manager.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::race {

response::FrameState* FrameMemory::MakeFrame() {
  if (!arena) TakeMemory();
  // Discards the message made here before, so nothing may still refer to it. The first block stays
  // with the arena and serves the next frame without a new allocation.
  arena->Reset();
  return google::protobuf::Arena::CreateMessage<response::FrameState>(arena.get());
}

void FrameMemory::TakeMemory() {
  constexpr std::size_t Size = 64 * 1024;  // enough for eight athletes and forty objects
  // The arena uses this block without owning it, so the block must live as long as the arena. A
  // frame that outgrows it makes the arena allocate more.
  block = std::make_unique_for_overwrite<char[]>(Size);
  google::protobuf::ArenaOptions options;
  options.initial_block = block.get();
  options.initial_block_size = Size;
  arena = std::make_unique<google::protobuf::Arena>(options);
}

void BattleRoomManager::RoomSetup() {
  room = {};
  // A stopwatch that is already running goes on, so a repeated call clears the room but not the
  // time.
  if (!start) start = engine::Time::SinceStart();
  RacingEventManager::Instance().Initialized();
}

// A rule that is already set shows that the room was described before. On the first description
// nothing is cleared, so data that arrived since RoomSetup is kept.
void BattleRoomManager::RoomInit(const response::InitRoomInfo& roomInfo,
                                 std::shared_ptr<const race::RoomRule> rule) {
  // Clears the data of the previous room.
  if (room.RoomRule) {
    room = {};
    RacingEventManager::Instance().Initialized();
  }
  room.MapId = roomInfo.mapid();
  room.RoomRule = std::move(rule);
  for (const response::AthleteInfo& athlete : roomInfo.athleteinfo()) {
    room.Animals[athlete.entitynumber()] = athlete;
  }
  for (const response::SpecialObject& object : roomInfo.specialobjectlist()) {
    room.Interacts[object.id()] = object;
  }
  for (const response::UserInfoEntry& user : roomInfo.userinfomap()) {
    room.UserInfoMap[user.key()] = user.value();
  }
}

void BattleRoomManager::RoomDisconnect() {
  // Must come before the reset, which ends the running part. After 40 seconds of play this stores
  // 40, and 5 seconds after the next RoomSetup the stopwatch shows 45, without the time in
  // between.
  elapsedBefore = GetSeconds();
  start.reset();
}

double BattleRoomManager::GetSeconds() const {
  return elapsedBefore + (start ? engine::Time::SinceStart() - *start : 0);
}

std::int64_t BattleRoomManager::GetStopwatch() const {
  return static_cast<std::int64_t>(GetSeconds() * 1000);
}

BattleRoomManager::FramePointer BattleRoomManager::TakeEmptyFrame() {
  if (freeFrames.empty()) freeFrames.emplace_back();
  FramePointer frame = std::move(freeFrames.back());
  freeFrames.pop_back();
  // The deleter holds the frame's memory and moves along with the pointer, so a recycled frame
  // brings its arena back with it. A new entry has none yet and allocates it here.
  frame.reset(frame.get_deleter().MakeFrame());
  return frame;
}

void BattleRoomManager::RecycleFrame(FramePointer frameState) {
  constexpr std::size_t MaxFreeFrames = 32;
  // Beyond 32 spare frames, a returned one is destroyed along with its memory. Null is accepted
  // and ignored.
  if (frameState && freeFrames.size() < MaxFreeFrames) freeFrames.push_back(std::move(frameState));
}

BattleRoomManager::FramePointer BattleRoomManager::TakeFrame() {
  if (room.FrameStateData.empty()) return nullptr;
  FramePointer frame = std::move(room.FrameStateData.front());
  room.FrameStateData.pop_front();
  return frame;
}

void BattleRoomManager::ProcessCacheEvent() {
  // The cache is emptied before the loop, because FieldEventOnAdd may put an event back into it.
  for (const response::FieldEvent& event : std::exchange(room.FieldEventCache, {})) {
    FieldEventOnAdd(event);
  }
}

std::vector<response::FieldEvent> BattleRoomManager::TakeFieldEvents(int frameIndex) {
  std::vector<response::FieldEvent> begun;
  // Moves out the events that have begun and keeps their order. With start frames 10, 12 and 15,
  // frame 12 takes the first two and leaves the third.
  std::erase_if(room.FieldEventStateDataList, [&](const response::FieldEvent& event) {
    if (event.startframe() > frameIndex) return false;
    begun.push_back(event);
    return true;
  });
  return begun;
}

std::optional<response::BroadcastState> BattleRoomManager::TakeBroadcast(int frameIndex) {
  auto& lines = room.BroadcastStateDataList;
  // Looks at the front alone and gives at most one line for each call, so a line waits until those
  // before it are taken.
  if (lines.empty() || lines.front().startframe() > frameIndex) return std::nullopt;
  std::optional line = std::move(lines.front());
  lines.pop_front();
  return line;
}

void BattleRoomManager::FrameStateOnAdd(FramePointer frameState) {
  room.FrameStateData.push_back(std::move(frameState));
}

void BattleRoomManager::FieldEventOnAdd(const response::FieldEvent& eventState) {
  // Without an AnimalsRunManager the event is set aside until ProcessCacheEvent passes it through
  // here again. Rank results are then handled at once, while other events wait for their start
  // frame.
  if (!AnimalsRunManager::Instance()) {
    room.FieldEventCache.push_back(eventState);
  } else if (eventState.eventtype() == static_cast<int>(BattleEventType::RankResultEvent)) {
    for (const response::SingleFinishState& finish : eventState.finishlist()) OnFinish(finish);
  } else {
    room.FieldEventStateDataList.push_back(eventState);
  }
}

void BattleRoomManager::OnFinish(const response::SingleFinishState& finish) {
  // Handles each rank once, because the server resends its whole list.
  if (room.SingleFinishData.contains(finish.rank())) return;
  const GameCoreManager& core = GameCoreManager::Instance();
  if (finish.entitynumber() == core.GetTrackedUnit()) {
    GameReport::BattleReport(GameReportEvents::BattleFinish, CompetitionType::None);
  }
  // Stored before publishing, so that subscribers find it in the room and the count below includes
  // it.
  room.SingleFinishData[finish.rank()] = finish;
  core::Bus().Publish(core::EventAthleteReachFinish{finish});
  // Repeated ranks have returned above, so the count grows by one each time. With eight
  // competitors, the eighth new rank announces that all have finished.
  if (room.SingleFinishData.size() == core.AthleteData.CompetitionUnits.size()) {
    core::Bus().Publish(core::EventAthleteAllReachFinish{});
  }
}

void BattleRoomManager::BroadcastStateOnAdd(const response::BroadcastState& broadcastState) {
  room.BroadcastStateDataList.push_back(broadcastState);
}

namespace {

// The balances are a list and not a map, hence the search. A missing one is added and starts at 0.
response::Int64Entry& FindBalance(response::UserInfo& user, int resType) {
  for (response::Int64Entry& entry : *user.mutable_basicresourcemap()) {
    if (entry.key() == resType) return entry;
  }
  response::Int64Entry& added = *user.add_basicresourcemap();
  added.set_key(resType);
  return added;
}

}  // namespace

void BattleRoomManager::ResourceChange(const response::InsideBuyChange& change) {
  auto* const user = engine::FindValue(room.UserInfoMap, change.buyuserid());
  if (!user) return;
  for (const response::Int64Entry& balance : change.basicbalance()) {
    // The server sends the new balance, not the difference: 50 followed by a push of 30 leaves 30.
    FindBalance(*user, balance.key()).set_value(balance.value());
  }
  core::Bus().Publish(core::EventBasicResChange{change.buyuserid()});
}

bool BattleRoom::ResEnough(int resType, std::int64_t count) const {
  const auto* const user = engine::FindValue(UserInfoMap, net::LoginHelper::GetUserId());
  if (!user) return false;
  // A resource without an entry counts as 0, which is enough for a count of 0. An unknown user has
  // been refused above whatever the count.
  std::int64_t balance = 0;
  for (const response::Int64Entry& entry : user->basicresourcemap()) {
    if (entry.key() == resType) balance = entry.value();
  }
  return balance >= count;
}

bool BattleRoom::SelectedItem(const std::string& userId, core::ResType resType) const {
  const auto* const user = engine::FindValue(UserInfoMap, userId);
  if (!user) return false;
  const auto& items = user->selectitems();
  return std::ranges::any_of(items, [&](const response::Reward& item) {
    return item.itemid() == static_cast<int>(resType);
  });
}

}  // namespace racer::race
