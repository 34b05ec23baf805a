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
// proto/main_events.inc names such an event as an ORDER. Where the screen itself waits for the
// outcome, it has an AwaitedAnswer of its own.
class Orders {
 public:
  // SendAgain is for what no state tells of and the server may hear twice.
  enum class WhenLost { LookForIt, SendAgain };

  template <class Request, class Push, class Sent>
  void Give(const OrderEvent<Request, Push>& event, const Sent& request,
            std::function<bool()> isDone, std::function<void(bool isDone)> onEnd = {},
            WhenLost whenLost = WhenLost::LookForIt) {
    const auto send = [plain = SocketEvent<Request, Push>(event), request] {
      return WsClient::Instance().SendEvent(plain, request);
    };
    AwaitedAnswer* const order =
        Begin(event.name, Describe(request), std::move(isDone), std::move(onEnd), send);
    if (order && whenLost == WhenLost::SendAgain) order->SendAgainWhenLost(send);
  }
  template <class Request, class Push>
  void Give(const OrderEvent<Request, Push>& event, std::function<bool()> isDone) {
    Begin(event.name, "", std::move(isDone), {},
          [&] { return WsClient::Instance().SendEvent(event.name); });
  }

 private:
  // Requests of the chat service bear a number of their own.
  template <class Sent>
  static std::string Describe(Sent request) {
    if constexpr (requires { request.clear_operationid(); }) request.clear_operationid();
    return request.SerializeAsString();
  }
  // Null when it is under way already, or could not be sent.
  AwaitedAnswer* Begin(std::string_view event, const std::string& content,
                       std::function<bool()> isDone, std::function<void(bool isDone)> onEnd,
                       const std::function<bool()>& send) {
    std::erase_if(underWay, [](const auto& order) { return !order.second.IsUnderWay(); });
    AwaitedAnswer& order = underWay[std::string(event) + content];
    return order.Order(event, send, std::move(isDone), std::move(onEnd)) ? &order : nullptr;
  }

  std::map<std::string, AwaitedAnswer> underWay;  // by all that is sent
};

}  // namespace racer::net
