#pragma once

#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "net/ws/ws_client.h"

namespace racer::app {

// Counts dropped connections, and knows whether the game has received the missed state since.
struct Line : engine::Tracked {
  Line() {
    net::WsClient::Instance().EventNetworkError += engine::Bind<&Line::OnLost>(this);
    net::WsClient::Instance().EventReceiveBytesMsg += engine::Bind<&Line::Hear>(this);
  }
  void OnLost(const std::string&) {
    ++losses;
    isTold = false;
  }
  // Each start of the game has its own event bus.
  void Hear(const pb::GeneralMsgData&) {
    if (bus) return;
    bus = core::EventBusObj::Instance();
    core::Bus().Subscribe(engine::Bind<&Line::OnStateReceived>(this));
  }
  void OnStateReceived(const core::EventStateReceived&) { isTold = true; }

  engine::Ref<core::EventBusObj> bus;
  int losses = 0;
  bool isTold = false;
};

}  // namespace racer::app
