#pragma once

#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "net/ws/ws_client.h"

namespace racer::app {

// Counts dropped connections. `isStateReceived` is true if the game has received the server's state
// since the last drop.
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
  // Subscribes again after each start of the game, because each start creates a new event bus.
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
