/*
 * Sends the server one event about the current race, with its competition type, room id and the
 * player's trophy count as a JSON string inside a protobuf request.
 */
#include "race/flow/game_report.h"

#include <boost/json.hpp>

#include "economy/resources/currency_manager.h"
#include "net/ws/pb.h"
#include "net/ws/ws_client.h"
#include "race/flow/game_flow_manager.h"

namespace racer::race {

void GameReport::BattleReport(std::string_view eventName, net::CompetitionType type) {
  const auto gameData = GameFlowManager::Instance().GetGameData();
  // Without a race, or before a room is found, roomId goes out as JSON null.
  const bool hasRoom = gameData && gameData->RoomDetail;
  const boost::json::object info{
      {"battleType", race::GetCompetitionName(type)},
      {"roomId", hasRoom ? boost::json::value(gameData->RoomDetail->RoomId) : nullptr},
      {"trophy", std::to_string(economy::ResHandler::GetResCnt(core::ResType::Trophy))}};
  pb::ReportReq report;
  report.set_reportinfo(boost::json::serialize(info));
  net::WsClient::Instance().SendEvent(eventName, report);
}

}  // namespace racer::race
