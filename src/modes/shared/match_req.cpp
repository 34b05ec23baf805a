/*
 * Sends the cancel event for matchmaking with the given match token, which is empty when the call
 * comes from CancelMatch.
 */
#include "modes/shared/match_req.h"

#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "proto/match.pb.h"

namespace racer::modes {

void MatchReq::Cancel(const std::string& matchToken) {
  pb::PvpSingleMatchReq request;
  request.set_matchtoken(matchToken);
  net::WsClient::Instance().SendEvent(net::WsClientEvents::PvPMatchCancel, request);
}

}  // namespace racer::modes
