#include "race/flow/race_results.h"

#include <algorithm>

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

constexpr core::PlayerKey Unseen{"race_unseen_results"};

struct UnseenResult {
  std::string Room, Push;  // the latter in Base64
};
BOOST_DESCRIBE_STRUCT(UnseenResult, (), (Room, Push))

// The oldest first.
std::vector<UnseenResult> LoadUnseen() {
  std::vector<UnseenResult> results;
  const std::string stored = core::CPlayerPrefs::GetString(Unseen);
  if (!stored.empty()) engine::ReadJsonOrKeep(stored, results, "unseen results");
  return results;
}

void StoreUnseen(const std::vector<UnseenResult>& results) {
  if (results.empty()) return core::CPlayerPrefs::DeleteKey(Unseen);
  core::CPlayerPrefs::SetString(Unseen, engine::WriteJson(results));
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

void RaceResults::Hear(const pb::GeneralMsgData& push) {
  const auto mode = std::ranges::find(GetModes(), push.event(), &Mode::event);
  const auto result = mode->read(push.data());
  core::Bus().Publish(EventRaceResult{result});
  const std::string& room = result->RoomSeat;
  if (!room.empty()) {
    if (knownRooms.contains(room)) return;
    std::vector<UnseenResult> unseen = LoadUnseen();
    std::erase_if(unseen, [&](const UnseenResult& told) { return told.Room == room; });
    unseen.push_back({room, engine::EncodeBase64(push.SerializeAsString())});
    StoreUnseen(unseen);
    core::Bus().Publish(core::AdvertiseShowNext{});
  }
  GameFlowManager::Instance().ReceiveFinishResult(result);
}

void RaceResults::ShowUnseen() {
  const std::vector<UnseenResult> unseen = LoadUnseen();
  if (unseen.empty()) return;
  OnKnown(unseen.front().Room);
  const auto kept = engine::DecodeBase64(unseen.front().Push);
  pb::GeneralMsgData push;
  if (!kept || !ParseMessage(*kept, push)) return;
  const auto mode = std::ranges::find(GetModes(), push.event(), &Mode::event);
  if (mode == GetModes().end()) return;
  GameReport::BattleReport(GameReportEvents::BattleReceiveResult, mode->type);
  const auto race = mode->make();
  GameData& data = *race->GameData;
  data.FinishResult = mode->read(push.data());
  data.RoomDetail = std::make_shared<RoomDetail>(
      RoomDetail{static_cast<std::int32_t>(mode->type), {}, data.FinishResult->RoomSeat});
  GameCoreManager::Instance().AthleteData.TrackedUnit =
      data.FinishResult->GetUnitOf(net::LoginHelper::GetUserId());
  race->DoResultViewShow();
}

void RaceResults::OnKnown(const std::string& room) {
  knownRooms.insert(room);
  std::vector<UnseenResult> unseen = LoadUnseen();
  const auto isKnown = [&](const UnseenResult& told) { return told.Room == room; };
  if (std::erase_if(unseen, isKnown) > 0) StoreUnseen(unseen);
}

}  // namespace racer::race
