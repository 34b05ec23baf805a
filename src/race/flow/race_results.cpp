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
#include "net/account/login_helper.h"
#include "race/flow/game_report.h"
#include "race/units/game_core_manager.h"

namespace racer::race {

namespace {

constexpr core::PlayerKey Races{"race_unseen_results"};

// One of the player's last races.
struct PlayedRace {
  std::string Room;
  std::string Push;      // its result, in Base64, until he has seen it
  bool IsFound = false;  // the server has told him the room; else only a result has named it
  bool IsKnown = false;
};
BOOST_DESCRIBE_STRUCT(PlayedRace, (), (Room, Push, IsFound, IsKnown))

// The oldest first.
std::vector<PlayedRace> LoadRaces() {
  std::vector<PlayedRace> races;
  const std::string stored = core::CPlayerPrefs::GetString(Races);
  if (!stored.empty()) engine::ReadJsonOrKeep(stored, races, "races");
  return races;
}

PlayedRace FindRace(const std::string& room) {
  const std::vector<PlayedRace> races = LoadRaces();
  const auto race = std::ranges::find(races, room, &PlayedRace::Room);
  return race == races.end() ? PlayedRace{room} : *race;
}

void StoreRace(PlayedRace race) {
  constexpr std::size_t MostKept = 20;
  std::vector<PlayedRace> races = LoadRaces();
  std::erase_if(races, [&](const PlayedRace& one) { return one.Room == race.Room; });
  if (races.size() >= MostKept) races.erase(races.begin());
  races.push_back(std::move(race));
  core::CPlayerPrefs::SetString(Races, engine::WriteJson(races));
}

// Empty while a race is looked for, too.
std::string GetRunningRoom() {
  const auto race = GameFlowManager::Instance().GetGameData();
  return race && race->RoomDetail ? race->RoomDetail->RoomId : std::string();
}

}  // namespace

RACER_PLAYER_SERVICE(RaceResults);

std::vector<RaceResults::Mode>& RaceResults::GetModes() {
  static std::vector<Mode> modes;
  return modes;
}

void RaceResultsMsgHandler::AddListener() {
  for (const RaceResults::Mode& mode : RaceResults::GetModes())
    routes.On(mode.event, engine::Bind<&RaceResults::Hear>(&Mgr));
}

// When it is of its mode and names none of the player's other races. What it names need not be the
// room that was told: only trophy races are strict there.
bool RaceResults::IsOfRunningRace(const Mode& mode, const std::string& seat) {
  if (!mode.isOf(GameFlowManager::Instance().GamePipeline.get())) return false;
  const std::string room = GetRunningRoom();
  if (seat.empty() || seat == room) return true;
  const bool isStrict = mode.type == CompetitionType::SinglePvp && !room.empty();
  return !isStrict && !FindRace(seat).IsFound;
}

void RaceResults::Hear(const pb::GeneralMsgData& push) {
  const auto mode = std::ranges::find(GetModes(), push.event(), &Mode::event);
  const auto result = mode->read(push.data());
  core::Bus().Publish(EventRaceResult{result});
  const std::string running = GetRunningRoom();
  const bool isOfRunning = IsOfRunningRace(*mode, result->RoomSeat);
  if (isOfRunning && !running.empty()) result->RoomSeat = running;
  if (!result->RoomSeat.empty()) {
    PlayedRace race = FindRace(result->RoomSeat);
    if (race.IsKnown) return;
    race.Push = engine::EncodeBase64(push.SerializeAsString());
    StoreRace(std::move(race));
    core::Bus().Publish(core::AdvertiseShowNext{});
  }
  if (isOfRunning) return GameFlowManager::Instance().ReceiveFinishResult(result);
  core::FirebaseAnalyticsUtil::SendEvent(core::FireBaseEventName::BattleFinishError,
                                         fmt::format("RoomId:{} != {}", running, result->RoomSeat));
}

void RaceResults::ShowUnseen() {
  const std::vector<PlayedRace> races = LoadRaces();
  const auto unseen =
      std::ranges::find_if(races, [](const PlayedRace& race) { return !race.Push.empty(); });
  if (unseen == races.end()) return;
  OnKnown(unseen->Room);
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
  GameCoreManager::Instance().AthleteData.TrackedUnit =
      data.FinishResult->GetUnitOf(net::LoginHelper::GetUserId());
  race->DoResultViewShow();
}

void RaceResults::OnFound(const std::string& room) {
  StoreRace({room, FindRace(room).Push, true, false});
}

void RaceResults::OnKnown(const std::string& room) {
  StoreRace({room, {}, FindRace(room).IsFound, true});
}

}  // namespace racer::race
