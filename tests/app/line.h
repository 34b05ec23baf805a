#pragma once

#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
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
  // Each start of the game has a bus of its own.
  void Hear(const pb::GeneralMsgData&) {
    if (bus) return;
    bus = core::EventBusObj::Instance();
    core::Bus().Subscribe(engine::Bind<&Line::OnStateTold>(this));
  }
  void OnStateTold(const core::EventStateTold&) { isTold = true; }

  engine::Ref<core::EventBusObj> bus;
  int losses = 0;
  bool isTold = false;
};

}  // namespace racer::app
