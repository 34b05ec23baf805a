#pragma once

#include "net/push/routes.h"
#include "net/push/sent_requests.h"
#include "net/ws/ws_client.h"
#include "race/flow/game_pipeline.h"

namespace racer::modes {

// Base of the matchmaking requests of all modes. Reports which room was found, or that the server
// has refused the request.
class MatchReq : public race::IMatchReq {
 public:
  MatchReq(std::string_view event, std::string_view roomEvent) : event(event) {
    routes.On(roomEvent, engine::Bind<&MatchReq::MatchResult>(this));
  }
  void CancelMatch() override { Cancel({}); }
  void Dispose() override {
    routes.Clear();
    search.reset();  // later answers belong to the next request
  }

 protected:
  template <class... Request>
  void Ask(const Request&... request) {
    net::WsClient::Instance().SendEvent(event, request...);
    search = net::SentRequests::Instance().Follow(engine::Bind<&MatchReq::OnSent>(this));
  }
  static void Cancel(const std::string& matchToken);

 private:
  void MatchResult(const pb::MatchResultResp& message) {
    if (OnMatchSuccess && !message.roomid().empty())
      OnMatchSuccess(race::RoomDetailUtil::ToDetail(message));
  }
  void OnSent(const net::SentRequest& request) {
    if (request.state == net::SentRequest::Refused && OnMatchRefused) OnMatchRefused();
  }

  const std::string_view event;  // the event that requests matchmaking
  net::SentRequests::Ticket search;
  net::Routes routes;
};

}  // namespace racer::modes
