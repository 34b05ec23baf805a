#pragma once

#include "net/ws/ws_client.h"

namespace racer::app {

// How often the connection was lost, and whether the game has heard since what it has missed.
struct Line : engine::Tracked {
  Line() {
    net::WsClient::Instance().EventNetworkError += engine::Bind<&Line::OnLost>(this);
    net::WsClient::Instance().EventReceiveBytesMsg += engine::Bind<&Line::Hear>(this);
  }
  void OnLost(const std::string&) {
    ++losses;
    isTold = false;
  }
  void Hear(const pb::GeneralMsgData& record) { isTold |= record.event() == "launch.done"; }

  int losses = 0;
  bool isTold = false;
};

}  // namespace racer::app
