#pragma once

#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "net/ws/ws_client.h"

namespace racer::app {

// Counts dropped connections, and knows whether the game has received the missed state since.
struct ConnectionWatcher : engine::Tracked {
  ConnectionWatcher() {
    net::WsClient::Instance().EventNetworkError += engine::Bind<&ConnectionWatcher::OnLost>(this);
    net::WsClient::Instance().EventReceiveBytesMsg +=
        engine::Bind<&ConnectionWatcher::OnPush>(this);
  }
  void OnLost(const std::string&) {
    ++losses;
    isStateReceived = false;
  }
  // Each start of the game has its own event bus.
  void OnPush(const pb::GeneralMsgData&) {
    if (bus) return;
    bus = core::EventBusObj::Instance();
    core::Bus().Subscribe(engine::Bind<&ConnectionWatcher::OnStateReceived>(this));
  }
  void OnStateReceived(const core::EventStateReceived&) { isStateReceived = true; }

  engine::Ref<core::EventBusObj> bus;
  int losses = 0;
  bool isStateReceived = false;
};

}  // namespace racer::app
