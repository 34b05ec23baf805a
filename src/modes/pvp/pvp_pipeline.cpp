/*
 * Takes a trophy race from the match request to the result dialogs. PvpMatchReq builds its
 * messages from the ticket in PvpGameData. While the race runs, the pipeline listens on the event
 * bus: the finish of the tracked athlete switches the camera, and the arrival of the result opens
 * the statistics dialog, whose callback leads on to the result view. Both dialogs read the result
 * from the shared game data. PvpUnitFinishAnim changes the finish animation for the player's unit
 * and leaves the others to the default.
 */
#include "modes/pvp/pvp_pipeline.h"

#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "modes/pvp/pvp_complete_dialog.h"
#include "modes/pvp/pvp_statistical_dialog.h"
#include "net/copy/transfer.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "proto/match.pb.h"
#include "race/athlete/athlete_runner.h"
#include "race/flow/game_report.h"
#include "race/flow/race_results.h"
#include "race/results/running_camp_manager.h"
#include "race/stage/race_cameras.h"
#include "race/units/game_core_manager.h"
#include "roster/athletes/athlete.h"
#include "roster/model/anim_hero_anim.h"
#include "ui/items/reward_data_ext.h"

namespace racer::modes {

using engine::Bind;
using net::WsClient;
using net::WsClientEvents;
using race::GameCoreManager;

namespace {

// Runs during static initialisation. It ties the PvPFinish message to this pipeline and its data
// type; the mode is registered only if the first registration returns true.
[[maybe_unused]] const bool isKnown =
    net::Transfer::Register<PvPFinishResult>() &&
    race::RaceResults::RegisterMode<PvpPipeline, PvpGameData>(net::CompetitionType::SinglePvp,
                                                              WsClientEvents::PvPFinish);

// Start and cancel share these fields, so that both name the same offer.
pb::PvpSingleMatchReq MakeRequest(const GameTicket& ticket) {
  pb::PvpSingleMatchReq request;
  request.set_mapid(ticket.MapId);
  request.set_scenesid(ticket.ScenesId);
  request.set_matchtoken(ticket.MatchToken);
  return request;
}

// Gives null if there is no result yet or if it belongs to another mode. The game data itself must
// not be null.
std::shared_ptr<const PvPFinishResult> GetResult(const std::shared_ptr<race::GameData>& data) {
  return std::dynamic_pointer_cast<const PvPFinishResult>(data->FinishResult);
}

// A unit without data counts as not the player's and gets the default behaviour.
bool IsPlayer(const race::AthleteUnitFullData& unit) {
  return unit.Data && GameCoreManager::Instance().IsPlayerUnit(unit.Data->UnitId);
}

}  // namespace

PvpMatchReq::PvpMatchReq() : MatchReq(WsClientEvents::PvPMatch, WsClientEvents::PvPMatchResult) {}

void PvpMatchReq::StartMatch() {
  const auto data = race::GameDataUtil::ToData<PvpGameData>(GetGameData());
  // A resumed race has no ticket, so nothing is requested for it.
  if (!data || !data->Ticket) return;
  pb::PvpSingleMatchReq request = MakeRequest(*data->Ticket);
  ui::RewardDataExt::ToReward(data->SelectItems, *request.mutable_selectitems());
  // The athletes are read from the current selection at the time of the request, while the items
  // were fixed in the game data when the game was started.
  const auto& athletes = roster::AthleteSelected::MainSelectAthletes;
  request.mutable_athleteids()->Add(athletes.begin(), athletes.end());
  race::GameReport::BattleReport(race::GameReportEvents::MatchStart,
                                 net::CompetitionType::SinglePvp);
  Ask(request);
}

void PvpMatchReq::CancelMatch() {
  const auto data = race::GameDataUtil::ToData<PvpGameData>(GetGameData());
  if (!data || !data->Ticket) return;
  // Sent directly and not through Ask. It uses the ticket that the game data holds now, which
  // PvPManager may have replaced while matchmaking was interrupted.
  WsClient::Instance().SendEvent(WsClientEvents::PvPMatchCancel, MakeRequest(*data->Ticket));
}

std::shared_ptr<race::FinishResult> PvpPipeline::ReadResult(const pb::PvpFinishResp& message) {
  auto result = std::make_shared<PvPFinishResult>();
  // Parse fills the part that the base result type has; the statistics are added for this mode.
  // GetResult later casts back to the full type.
  race::FinishResultUtil::Parse(*result, message.pvpfinish());
  result->BattleStatistical = message.battlestatistical();
  return result;
}

void PvpPipeline::Init(std::shared_ptr<race::GameData> gameData) {
  GamePipeline::Init(std::move(gameData));
  // Both subscriptions have their counterpart in Dispose. A new one needs the same, or this
  // pipeline would still react to events after its race.
  core::Bus().Subscribe(Bind<&PvpPipeline::OnAthleteReachFinish>(this));
  core::Bus().Subscribe(Bind<&PvpPipeline::OnReceiveFinishResult>(this));
}

void PvpPipeline::Dispose() {
  GamePipeline::Dispose();
  core::Bus().Unsubscribe(Bind<&PvpPipeline::OnAthleteReachFinish>(this));
  core::Bus().Unsubscribe(Bind<&PvpPipeline::OnReceiveFinishResult>(this));
}

std::unique_ptr<race::IMatchReq> PvpPipeline::CreateMatchReq() {
  return std::make_unique<PvpMatchReq>();
}

void PvpPipeline::OnAthleteReachFinish(const core::EventAthleteReachFinish& event) {
  const bool isOwn =
      event.FinishState.entitynumber() == GameCoreManager::Instance().GetTrackedUnit();
  const auto cameras = race::GameCameraManager::Instance();
  // The finish of other athletes changes nothing. Without cameras the arch is left standing too.
  if (!isOwn || !cameras) return;
  // Cuts to the front view, because the camera would fly through the athlete if it moved there.
  cameras->ChangeCamera(race::GameCameraType::PlayerFollowLockAngle);
  // Must follow ChangeCamera, so that the cut goes to the newly chosen camera.
  cameras->Cut();
  const auto& map = GameCoreManager::Instance().MapLoader.GetMapEntity();
  if (map && map->ModelEntity) map->ModelEntity->HideFinishArch();
}

void PvpPipeline::LoadGameBehavior() {
  // Replaces the finish animation for the units of this race.
  GameCoreManager::Instance().CustomBehavior.FinishAnim = std::make_shared<PvpUnitFinishAnim>();
}

void PvpPipeline::ShowFinishView() {
  // The dialog may outlive the pipeline, so the callback tests its Ref before going on to the
  // result view.
  core::OpenOnce<PvpStatisticalDialog>(
      PvpStatisticalCtx{{}, GetResult(GameData), [self = engine::Ref(this)] {
                          if (self) self->ShowResultView();
                        }});
}

void PvpPipeline::HideFinishView() { core::Close<PvpStatisticalDialog>(); }

void PvpPipeline::DoResultViewShow() {
  core::OpenOnce<PvpCompleteDialog>(PvpCompleteCtx{{}, GameData->RoomDetail, GetResult(GameData)});
  // The podium is optional: with no running camp there is just the dialog.
  if (auto* podium = race::RunningCampManager::InsRunning()) podium->ShowTopThreeAndOtherAnimal();
}

void PvpUnitFinishAnim::UnitFinishAnim(const race::AthleteUnitFullData& data,
                                       engine::Vector3 endDirection) {
  // The tag goes before the default animation starts, which the player's unit runs through as
  // well.
  if (IsPlayer(data) && data.Mono) data.Mono->HidePlayerTag();
  DefaultUnitFinishAnim::UnitFinishAnim(data, endDirection);
}

float PvpUnitFinishAnim::RunDistance(const race::AthleteUnitFullData& data) {
  // Replaces the default distance for the player's unit alone.
  return IsPlayer(data) ? 10 : DefaultUnitFinishAnim::RunDistance(data);
}

void PvpUnitFinishAnim::RunCompleteAnim(const race::AthleteUnitFullData& data) {
  if (!IsPlayer(data)) return DefaultUnitFinishAnim::RunCompleteAnim(data);
  // Hides the tag here as well, so that this step does not rely on UnitFinishAnim. Mono and Model
  // are tested apart, as either may be missing.
  if (data.Mono) data.Mono->HidePlayerTag();
  if (data.Model) data.Model->anim->IdleA();
}

}  // namespace racer::modes
