#include "race/flow/race_results.h"

#include <algorithm>

#include "core/events/advertise_show_next.h"
#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "core/settings/player_prefs.h"
#include "engine/data/encoding.h"
#include "net/account/login_helper.h"
#include "race/flow/game_report.h"
#include "race/units/game_core_manager.h"

namespace racer::race {

namespace {

constexpr core::PlayerKey Unseen{"race_unseen_result"};  // its push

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
  if (!result->RoomSeat.empty()) {
    if (result->RoomSeat == knownRoom) return;
    unseenRoom = result->RoomSeat;
    core::CPlayerPrefs::SetString(Unseen, engine::EncodeBase64(push.SerializeAsString()));
    core::Bus().Publish(core::AdvertiseShowNext{});
  }
  GameFlowManager::Instance().ReceiveFinishResult(result);
}

void RaceResults::ShowUnseen() {
  const auto kept = engine::DecodeBase64(core::CPlayerPrefs::GetString(Unseen));
  pb::GeneralMsgData push;
  if (!kept || kept->empty() || !ParseMessage(*kept, push)) return;
  const auto mode = std::ranges::find(GetModes(), push.event(), &Mode::event);
  if (mode == GetModes().end()) return;
  core::CPlayerPrefs::DeleteKey(Unseen);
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
  knownRoom = room;
  if (room == unseenRoom) core::CPlayerPrefs::DeleteKey(Unseen);
}

}  // namespace racer::race
