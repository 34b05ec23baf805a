#pragma once

#include <functional>
#include <map>
#include <string>

#include "net/push/awaited_answer.h"
#include "net/ws/ws_client.h"

namespace racer::net {

// Sends orders for a manager, whichever screen they come from. While an order is under way, the
// same order is not sent again. The player is told if it fails. An order is done when the player's
// state shows its result:
//
//   orders.Give(WsClientEvents::TaskClaim, request, [=] { return !CanClaim(task); });
//
// proto/main_events.inc declares such an event as an ORDER. A screen that waits for the outcome
// itself uses an AwaitedAnswer instead.
class Orders {
 public:
  using Price = AwaitedAnswer::Price;

  explicit Orders(Price price = Price::Free) : price(price) {}

  template <class Request, class Push, class Sent>
  void Give(const OrderEvent<Request, Push>& event, const Sent& request,
            std::function<bool()> isDone) {
    Begin(event.name, Describe(request), std::move(isDone), [&] {
      return WsClient::Instance().SendEvent(SocketEvent<Request, Push>(event), request);
    });
  }
  template <class Request, class Push>
  void Give(const OrderEvent<Request, Push>& event, std::function<bool()> isDone) {
    Begin(event.name, "", std::move(isDone),
          [&] { return WsClient::Instance().SendEvent(event.name); });
  }

 private:
  // Returns a text that is the same for equal requests. Leaves out the operation id, which differs
  // in each request to the chat service.
  template <class Sent>
  static std::string Describe(Sent request) {
    if constexpr (requires { request.clear_operationid(); }) request.clear_operationid();
    return request.SerializeAsString();
  }
  void Begin(std::string_view event, const std::string& content, std::function<bool()> isDone,
             const std::function<bool()>& send) {
    std::erase_if(underWay, [](const auto& order) { return !order.second.IsUnderWay(); });
    AwaitedAnswer& order = underWay.try_emplace(std::string(event) + content, price).first->second;
    order.Order(event, send, std::move(isDone));
  }

  const Price price;
  std::map<std::string, AwaitedAnswer> underWay;  // by event name and request content
};

}  // namespace racer::net
