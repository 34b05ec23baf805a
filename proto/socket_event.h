#pragma once

#include <string_view>
#include <type_traits>

namespace racer {

struct No {};     // it does not travel that way
struct Empty {};  // it travels without a message, or with one that nobody reads

// An event of a socket with the messages that it carries. A wrong one does not compile.
template <class Request, class Push>
struct SocketEvent {
  std::string_view name;

  constexpr operator std::string_view() const { return name; }
  friend constexpr bool operator==(std::string_view a, const SocketEvent& b) { return a == b.name; }
};

// With such a request the player orders something, and hears what becomes of it: only net::Orders
// sends it.
template <class Request, class Push>
struct OrderEvent : SocketEvent<Request, Push> {};

template <class Carried, class Message>
constexpr bool Carries = std::is_same_v<Carried, Message> || std::is_same_v<Carried, Empty>;

}  // namespace racer
