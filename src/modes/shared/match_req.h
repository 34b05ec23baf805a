#pragma once

#include "core/events/event_bus.h"
#include "net/push/push_msg_controller.h"
#include "net/push/routes.h"
#include "race/flow/game_pipeline.h"

namespace racer::modes {

// What the match requests of all modes have in common: they hear which room was found, or that the
// server refuses, and take a search back by the token that was sent with it.
class MatchReq : public race::IMatchReq {
 public:
  MatchReq(std::string_view event, std::string_view roomEvent) : event(event) {
    routes.On(roomEvent, engine::Bind<&MatchReq::MatchResult>(this));
    core::Bus().Subscribe(engine::Bind<&MatchReq::OnRefused>(this));
  }
  void CancelMatch() override { Cancel({}); }
  void Dispose() override { routes.Clear(); }

 protected:
  static void Cancel(const std::string& matchToken);

  const std::string_view event;  // that asks for the race

 private:
  void MatchResult(const pb::MatchResultResp& message) {
    if (OnMatchSuccess && !message.roomid().empty())
      OnMatchSuccess(race::RoomDetailUtil::ToDetail(message));
  }
  void OnRefused(const net::EventPushRefused& refusal) {
    if (refusal.EventName == event && OnMatchRefused) OnMatchRefused();
  }

  net::Routes routes;
};

}  // namespace racer::modes
