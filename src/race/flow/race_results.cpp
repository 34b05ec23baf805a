#include "race/flow/race_results.h"

#include <fmt/core.h>

#include <algorithm>

#include "core/analytics/firebase_analytics_util.h"
#include "core/events/advertise_show_next.h"
#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "core/settings/player_prefs.h"
#include "engine/data/encoding.h"
#include "engine/data/json.h"
#include "engine/loop/time.h"
#include "engine/task/waits.h"
#include "net/account/login_helper.h"
#include "race/flow/game_report.h"
#include "race/units/game_core_manager.h"

namespace racer::race {

namespace {

constexpr core::PlayerKey UnseenResults{"race_unseen_results"}, ReceivedPushes{"race_told_results"};
constexpr std::size_t MaxKept = 20;  // the most entries that are stored under each key above

// What the game knows about a room. This decides what happens to a result that names the room.
enum class RoomState {
  Unknown,  // matchmaking has not reported it; it may be another id of the current room
  Found,    // matchmaking has reported the room; its result is shown
  Over,     // the player has left this race or joined another; its result is ignored
  Reusable  // over, but the server may use the room again; the lobby then shows its result
};
BOOST_DESCRIBE_ENUM(RoomState, Unknown, Found, Over, Reusable)

// One of the player's last races.
struct PlayedRace {
  std::string Room;
  std::string Push;  // the result in Base64, until the player has seen it
  int Unit = 0;      // the player's athlete
  RoomState State = RoomState::Unknown;
};
BOOST_DESCRIBE_STRUCT(PlayedRace, (), (Room, Push, Unit, State))

// Returns the stored entries, the oldest first.
template <class Entry>
std::vector<Entry> Load(core::PlayerKey key) {
  std::vector<Entry> entries;
  const std::string stored = core::CPlayerPrefs::GetString(key);
  if (!stored.empty()) engine::ReadJsonOrLog(stored, entries, "races");
  return entries;
}

template <class Entry>
void Store(core::PlayerKey key, const std::vector<Entry>& entries) {
  core::CPlayerPrefs::SetString(key, engine::WriteJson(entries));
}

template <class Entry>
void Add(core::PlayerKey key, std::vector<Entry> entries, Entry last) {
  if (entries.size() >= MaxKept) entries.erase(entries.begin());
  entries.push_back(std::move(last));
  Store(key, entries);
}

PlayedRace FindRace(const std::string& room) {
  const auto races = Load<PlayedRace>(UnseenResults);
  const auto race = std::ranges::find(races, room, &PlayedRace::Room);
  return race == races.end() ? PlayedRace{room} : *race;
}

void ChangeState(RoomState from, RoomState to) {
  auto races = Load<PlayedRace>(UnseenResults);
  for (PlayedRace& race : races) {
    if (race.State == from) race.State = to;
  }
  Store(UnseenResults, races);
}

void StoreRace(PlayedRace race) {
  auto races = Load<PlayedRace>(UnseenResults);
  std::erase_if(races, [&](const PlayedRace& one) { return one.Room == race.Room; });
  Add(UnseenResults, std::move(races), std::move(race));
}

// A hash of the sorted bytes, because a resent protobuf map may have another order.
std::string HashPush(const pb::GeneralMsgData& push) {
  std::string bytes = push.data();
  std::ranges::sort(bytes);
  return engine::GetMd5(push.event() + bytes);
}

// Returns false if the push was received before.
bool RecordPush(const pb::GeneralMsgData& push) {
  auto received = Load<std::string>(ReceivedPushes);
  std::string mark = HashPush(push);
  if (std::ranges::count(received, mark) > 0) return false;
  Add(ReceivedPushes, std::move(received), std::move(mark));
  return true;
}

void KeepResult(const std::string& room, const pb::GeneralMsgData& push) {
  PlayedRace race = FindRace(room);
  race.Push = engine::EncodeBase64(push.SerializeAsString());
  StoreRace(std::move(race));
  core::Bus().Publish(core::AdvertiseShowNext{});
}

// Returns the id of the current race's room. Returns an empty text if there is no race, or if
// matchmaking has not found a room yet.
std::string GetRunningRoom() {
  const auto race = GameFlowManager::Instance().GetGameData();
  return race && race->RoomDetail ? race->RoomDetail->RoomId : std::string();
}

// Whether a result from a reusable room belongs to the earlier race there. It does if it has no
// time, because only athletes of players who have left do not finish. During matchmaking, it also
// does if no race can have run unnoticed, or if the race lasted longer than the matchmaking.
bool IsOfEarlierRace(const FinishResult& result) {
  if (FindRace(result.RoomSeat).State != RoomState::Reusable) return false;
  if (result.BattleTime <= 0) return true;
  const auto race = GameFlowManager::Instance().GamePipeline;
  return race && !race->Matchmaking.MayHaveMissedRace(result.BattleTime);
}

void EndRunningRace(const pb::GeneralMsgData& push, std::shared_ptr<FinishResult> result) {
  const std::string room = GetRunningRoom(), seat = result->RoomSeat;
  if (!FindRace(seat).Push.empty()) RaceResults::OnResultSeen(seat);  // drop the stored copy
  // Stores the result for the lobby, in case the player leaves before seeing it.
  result->RoomSeat = !room.empty() ? room : !seat.empty() ? seat : HashPush(push);
  KeepResult(result->RoomSeat, push);
  GameFlowManager::Instance().ReceiveFinishResult(std::move(result));
}

// Ends the current race with `result` if the race is over within five seconds. If the result is a
// repeated one, the room must have closed, and no other result may follow for five more seconds.
engine::Task<> AwaitEnd(engine::Ref<GamePipeline> race, pb::GeneralMsgData push,
                        std::shared_ptr<FinishResult> result, bool isNew) {
  constexpr double LongestSeconds = 5;
  const double latest = engine::Time::Now() + LongestSeconds;
  const auto isAwaited = [&] { return race && race->GameData && !race->GameData->FinishResult; };
  const auto isDue = [&] { return isNew ? race->MayBeOver() : !race->InProgress(); };
  co_await engine::Until([&] { return !isAwaited() || isDue() || engine::Time::Now() > latest; });
  if (!isAwaited() || !isDue()) co_return;
  if (!isNew) co_await engine::Seconds(LongestSeconds);
  if (isAwaited()) EndRunningRace(push, std::move(result));
}

}  // namespace

RACER_PLAYER_SERVICE(RaceResults);

std::vector<RaceResults::Mode>& RaceResults::GetModes() {
  static std::vector<Mode> modes;
  return modes;
}

void RaceResultsMsgHandler::AddListener() {
  for (const RaceResults::Mode& mode : RaceResults::GetModes())
    routes.On(mode.event, engine::Bind<&RaceResults::OnResultPush>(&Mgr));
}

// A result belongs to the current race if it names the race's room or no room. If it names an
// unknown room, it may belong to the race, unless this is a trophy race that has a room. A repeated
// result may belong to an earlier race.
RaceResults::Fit RaceResults::Compare(const Mode& mode, const FinishResult& result, bool isNew) {
  const std::string& seat = result.RoomSeat;
  const auto race = GameFlowManager::Instance().GamePipeline;
  if (!mode.isOf(race.get()) || !race->GameData) return Fit::No;
  const std::string room = GetRunningRoom();
  if (room.empty() && !race->Matchmaking.IsInterrupted()) return Fit::No;
  if (race->GameData->FinishResult && (!isNew || seat != room)) return Fit::No;
  if (room.empty() && (!isNew || IsOfEarlierRace(result))) return Fit::No;
  if (seat.empty() || seat == room) return isNew ? Fit::Yes : Fit::Maybe;
  const bool isStrict = mode.type == CompetitionType::SinglePvp && !room.empty();
  const RoomState state = FindRace(seat).State;
  const bool isElsewhere = state == RoomState::Found || state == RoomState::Over;
  return isNew && !isStrict && !isElsewhere ? Fit::Maybe : Fit::No;
}

void RaceResults::OnResultPush(const pb::GeneralMsgData& push) {
  const auto mode = std::ranges::find(GetModes(), push.event(), &Mode::event);
  const auto result = mode->read(push.data());
  const std::string seat = result->RoomSeat;
  const bool isNew = RecordPush(push);
  if (isNew) core::Bus().Publish(EventRaceResult{result});
  const auto race = GameFlowManager::Instance().GamePipeline;
  const Fit fit = Compare(*mode, *result, isNew);
  const bool isDue = fit == Fit::Maybe && isNew && race->MayBeOver();
  if (fit == Fit::Yes || isDue) return EndRunningRace(push, result);
  if (fit == Fit::Maybe) {
    engine::StartTask(AwaitEnd(race.get(), push, result, isNew));
  } else {
    core::FirebaseAnalyticsUtil::SendEvent(core::FireBaseEventName::BattleFinishError,
                                           fmt::format("RoomId:{} != {}", GetRunningRoom(), seat));
  }
  const bool isOfLeftRace = FindRace(seat).State == RoomState::Over || IsOfEarlierRace(*result);
  if (isNew && !seat.empty() && !isOfLeftRace) KeepResult(seat, push);
}

void RaceResults::ShowUnseen() {
  const auto races = Load<PlayedRace>(UnseenResults);
  const auto unseen =
      std::ranges::find_if(races, [](const PlayedRace& race) { return !race.Push.empty(); });
  if (unseen == races.end()) return;
  OnResultSeen(unseen->Room);
  const auto kept = engine::DecodeBase64(unseen->Push);
  pb::GeneralMsgData push;
  if (!kept || !ParseMessage(*kept, push)) return;
  const auto mode = std::ranges::find(GetModes(), push.event(), &Mode::event);
  if (mode == GetModes().end()) return;
  GameReport::BattleReport(GameReportEvents::BattleReceiveResult, mode->type);
  const auto race = mode->make();
  GameData& data = *race->GameData;
  data.FinishResult = mode->read(push.data());
  data.RoomDetail = std::make_shared<RoomDetail>(
      RoomDetail{static_cast<std::int32_t>(mode->type), {}, unseen->Room});
  const int unit = data.FinishResult->GetUnitOf(net::LoginHelper::GetUserId());
  GameCoreManager::Instance().AthleteData.TrackedUnit = unit != 0 ? unit : unseen->Unit;
  race->DoResultViewShow();
}

void RaceResults::OnMatchStarted() { ChangeState(RoomState::Over, RoomState::Reusable); }

void RaceResults::OnRoomFound(const std::string& room) {
  ChangeState(RoomState::Reusable, RoomState::Over);
  PlayedRace race = FindRace(room);
  race.State = RoomState::Found;
  StoreRace(std::move(race));
}

void RaceResults::OnRoomJoined(const std::string& room, int unit) {
  PlayedRace race = FindRace(room);
  race.Unit = unit;
  StoreRace(std::move(race));
}

void RaceResults::OnResultSeen(const std::string& room) {
  const RoomState state = FindRace(room).State;
  StoreRace({.Room = room, .State = state == RoomState::Unknown ? state : RoomState::Reusable});
}

void RaceResults::OnRaceLeft(const std::string& room) {
  StoreRace({.Room = room, .State = RoomState::Over});
}

}  // namespace racer::race
