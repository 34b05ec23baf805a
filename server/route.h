#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "server/player.h"

namespace racer::server {

// Handles a request on the server. Define it in a .cpp of the feature:
//   const Route buy(Events::ShopBuy, +[](Player& player, const ShopBuyReq& request) { … });
class Route {
 public:
  template <class Request, class Push, class Read>
  Route(const SocketEvent<Request, Push>& event, void (*handler)(Player&, const Read&)) {
    static_assert(Carries<Request, Read>, "the event is sent with another message");
    Add(event, [handler](Player& player, std::string_view data) {
      Read request;
      if (!request.ParseFromArray(data.data(), static_cast<int>(data.size()))) return false;
      request.DiscardUnknownFields();  // so that they are never stored or shown to others
      handler(player, request);
      return true;
    });
  }
  // For requests without a message, or whose message is not needed.
  Route(EventName event, void (*handler)(Player&)) {
    Add(event, [handler](Player& player, std::string_view) {
      handler(player);
      return true;
    });
  }

  using Action = std::function<bool(Player&, std::string_view data)>;
  static const Action* Find(const std::string& event);

 private:
  static void Add(EventName event, Action action);
};

// Runs for each player who connects, after the clock was sent and before the tables are announced.
// Features push their state here.
class LoginStep {
 public:
  LoginStep(int order, void (*action)(Player&));
  static void RunAll(Player& player);
};

}  // namespace racer::server
