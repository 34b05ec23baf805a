// All events of the sockets, with their names and their messages in both directions.
#pragma once

#include <optional>
#include <span>
#include <string_view>

namespace racer {

// The client sends requests, and the server sends pushes. If one is absent, the event is not sent
// in that direction. If it is empty, the event has no message, or one that is ignored.
struct EventInfo {
  std::string_view name;
  std::optional<std::string_view> request, push;
  std::string_view answers = {};  // the request's name, if it is another event
};

// The main socket's events. Their messages belong to the package server_api_params.
std::span<const EventInfo> MainEvents();
const EventInfo* FindMainEvent(std::string_view name);  // null if there is none

// The events of a race room's battle socket. The names of their messages include the package.
std::span<const EventInfo> BattleEvents();

}  // namespace racer
