#pragma once

#include <functional>
#include <map>
#include <string>

#include "net/push/awaited_answer.h"
#include "net/ws/ws_client.h"

namespace racer::net {

// What a manager orders for whichever screen asks: each thing once at a time, and the player hears
// when it fails. It is done when the state says so:
//
//   orders.Give(WsClientEvents::TaskClaim, request, [=] { return !CanClaim(task); });
//
// Where the screen itself waits for the outcome, it has an AwaitedAnswer of its own.
class Orders {
 public:
  template <class Event, class Request>
  void Give(const Event& event, const Request& request, std::function<bool()> isDone) {
    Begin(event, request.SerializeAsString(), std::move(isDone),
          [&] { return WsClient::Instance().SendEvent(event, request); });
  }
  template <class Event>
  void Give(const Event& event, std::function<bool()> isDone) {
    Begin(event, "", std::move(isDone), [&] { return WsClient::Instance().SendEvent(event); });
  }

 private:
  void Begin(std::string_view event, const std::string& content, std::function<bool()> isDone,
             const std::function<bool()>& send) {
    std::erase_if(underWay, [](const auto& order) { return !order.second.IsUnderWay(); });
    underWay[std::string(event) + content].Order(event, send, std::move(isDone));
  }

  std::map<std::string, AwaitedAnswer> underWay;  // by all that is sent
};

}  // namespace racer::net
