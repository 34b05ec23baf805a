#include "race/room/battle_room_manager.h"

#include "core/events/event_bus.h"
#include "engine/loop/time.h"
#include "net/account/login_helper.h"
#include "race/flow/game_report.h"
#include "race/flow/race_events.h"
#include "race/flow/racing_event_manager.h"
#include "race/units/animals_run_manager.h"
#include "race/units/game_core_manager.h"

namespace racer::race {
namespace {

// Runs on from room to room; only differences of it are used.
struct {
  double runBefore = 0;  // seconds
  std::optional<double> start;

  double GetSeconds() const {
    return runBefore + (start ? engine::Time::SinceStart() - *start : 0);
  }
} Stopwatch;

// Frames that have been played: parsing into them again allocates nothing.
std::vector<BattleRoomManager::FramePointer> sparedFrames;

}  // namespace

void BattleRoomManager::ResetRoomData() {
  MapId = 0;
  RoomRule.reset();
  Animals = {};
  Interacts = {};
  UserInfoMap = {};
}

void BattleRoomManager::ResetBattleData() {
  while (!FrameStateData.empty()) {
    GiveBack(std::move(FrameStateData.front()));
    FrameStateData.pop_front();
  }
  SingleFinishData = {};
  FieldEventStateDataList.clear();
  BroadcastStateDataList.clear();
  CountDownStateData.clear();
  FieldEventCache.clear();
}

void BattleRoomManager::RoomSetup() {
  ResetRoomData();
  ResetBattleData();
  if (!Stopwatch.start) Stopwatch.start = engine::Time::SinceStart();
  RacingEventManager::Instance().Initialized();
}

void BattleRoomManager::RoomInit(const response::InitRoomInfo& roomInfo,
                                 std::shared_ptr<const race::RoomRule> rule) {
  // What is already there is of another room.
  if (RoomRule) ResetBattleData();
  ResetRoomData();
  MapId = roomInfo.mapid();
  RoomRule = std::move(rule);
  for (const response::AthleteInfo& athlete : roomInfo.athleteinfo()) {
    Animals[athlete.entitynumber()] = athlete;
  }
  for (const response::SpecialObject& object : roomInfo.specialobjectlist()) {
    Interacts[object.id()] = object;
  }
  for (const response::UserInfoEntry& user : roomInfo.userinfomap()) {
    UserInfoMap[user.key()] = user.value();
  }
}

void BattleRoomManager::RoomDisconnect() {
  Stopwatch.runBefore = Stopwatch.GetSeconds();
  Stopwatch.start.reset();
}

std::int64_t BattleRoomManager::GetStopwatch() {
  return static_cast<std::int64_t>(Stopwatch.GetSeconds() * 1000);
}

BattleRoomManager::FramePointer BattleRoomManager::TakeEmptyFrame() {
  if (sparedFrames.empty()) return std::make_unique<response::FrameState>();
  FramePointer frame = std::move(sparedFrames.back());
  sparedFrames.pop_back();
  return frame;
}

void BattleRoomManager::GiveBack(FramePointer frameState) {
  constexpr std::size_t MostSpared = 32;
  if (frameState && sparedFrames.size() < MostSpared) sparedFrames.push_back(std::move(frameState));
}

void BattleRoomManager::FrameStateOnAdd(FramePointer frameState) {
  FrameStateData.push_back(std::move(frameState));
}

void BattleRoomManager::FieldEventOnAdd(const response::FieldEvent& eventState) {
  if (!AnimalsRunManager::Instance()) {
    FieldEventCache.push_back(eventState);
  } else if (eventState.eventtype() == static_cast<int>(BattleEventType::RankResultEvent)) {
    for (const response::SingleFinishState& finish : eventState.finishlist()) OnFinish(finish);
  } else {
    FieldEventStateDataList.push_back(eventState);
  }
}

void BattleRoomManager::OnFinish(const response::SingleFinishState& finish) {
  // The server repeats its list; each rank is taken once.
  if (SingleFinishData.contains(finish.rank())) return;
  const GameCoreManager& core = GameCoreManager::Instance();
  if (finish.entitynumber() == core.GetTrackedUnit()) {
    race::GameReport::BattleReport("report.battle.finish", CompetitionType::None);
  }
  SingleFinishData[finish.rank()] = finish;
  core::Bus().Publish(EventAthleteReachFinish{finish});
  if (SingleFinishData.size() == core.AthleteData.CompetitionUnits.size()) {
    core::Bus().Publish(EventAthleteAllReachFinish{});
  }
}

void BattleRoomManager::BroadcastStateOnAdd(const response::BroadcastState& broadcastState) {
  BroadcastStateDataList.push_back(broadcastState);
}

namespace {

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
  const auto user = UserInfoMap.find(change.buyuserid());
  if (user == UserInfoMap.end()) return;
  for (const response::Int64Entry& balance : change.basicbalance()) {
    FindBalance(user->second, balance.key()).set_value(balance.value());
  }
  core::Bus().Publish(EventBasicResChange{change.buyuserid()});
}

bool BattleRoomManager::ResEnough(int resType, std::int64_t count) {
  const auto user = UserInfoMap.find(net::LoginHelper::GetUserId());
  if (user == UserInfoMap.end()) return false;
  std::int64_t balance = 0;
  for (const response::Int64Entry& entry : user->second.basicresourcemap()) {
    if (entry.key() == resType) balance = entry.value();
  }
  return balance >= count;
}

bool BattleRoomManager::SelectedItem(const std::string& userId, core::ResType resType) {
  const auto user = UserInfoMap.find(userId);
  if (user == UserInfoMap.end()) return false;
  const auto& items = user->second.selectitems();
  return std::any_of(items.begin(), items.end(), [&](const response::Reward& item) {
    return item.itemid() == static_cast<int>(resType);
  });
}

}  // namespace racer::race
