#pragma once

#include <functional>
#include <map>
#include <string>

#include "net/push/awaited_answer.h"
#include "net/ws/ws_client.h"

namespace racer::net {

// Sends the orders of a manager, whichever screen they come from. An order is a request that is
// done when the player's state shows its result. While an order is under way, it is not sent again.
// If it fails, the player is told.
//
//   orders.Give(WsClientEvents::TaskClaim, request, [=] { return !CanClaim(task); });
//
// proto/main_events.inc declares the event of such a request as an ORDER. If a screen waits for the
// outcome, use an AwaitedAnswer instead.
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
  // Returns equal texts for equal requests. Ignores the operation id, which the chat requests
  // contain and which is always different.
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
