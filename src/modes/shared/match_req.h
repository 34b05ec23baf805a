#pragma once

#include "net/push/routes.h"
#include "race/flow/game_pipeline.h"

namespace racer::modes {

// What the match requests of all modes have in common: they hear which room was found. Most modes
// cannot take the request back.
class MatchReq : public race::IMatchReq {
 public:
  explicit MatchReq(std::string_view roomEvent) {
    routes.On(roomEvent, engine::Bind<&MatchReq::MatchResult>(this));
  }
  void CancelMatch() override {}
  void Dispose() override { routes.Clear(); }

 private:
  void MatchResult(const pb::MatchResultResp& message) {
    if (OnMatchSuccess) OnMatchSuccess(race::RoomDetailUtil::ToDetail(message));
  }

  net::Routes routes;
};

}  // namespace racer::modes
