#include "modes/shared/match_req.h"

#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "proto/match.pb.h"

namespace racer::modes {

void MatchReq::CancelMatch() {
  net::WsClient::Instance().SendEvent(net::WsClientEvents::PvPMatchCancel, pb::PvpSingleMatchReq());
}

}  // namespace racer::modes
