#pragma once

#include <string_view>
#include <type_traits>

namespace racer {

struct No {};     // not sent in this direction
struct Empty {};  // sent without a message, or with one that is ignored

// An event of a socket, with its types of messages. Any other message does not compile.
template <class Request, class Push>
struct SocketEvent {
  std::string_view name;

  constexpr operator std::string_view() const { return name; }
  friend constexpr bool operator==(std::string_view a, const SocketEvent& b) { return a == b.name; }
};

// A request whose result is always pushed, so that the player can be told if it fails. Only
// net::Orders can send it.
template <class Request, class Push>
struct OrderEvent : SocketEvent<Request, Push> {};

template <class Carried, class Message>
constexpr bool Carries = std::is_same_v<Carried, Message> || std::is_same_v<Carried, Empty>;

}  // namespace racer
