// Every event that travels on the sockets: its name and the message that each direction carries.
#pragma once

#include <optional>
#include <span>
#include <string_view>

namespace racer {

// A request is sent by the client, a push by the server. An absent one does not travel that way; an
// empty one travels without a message, or with one that nobody reads.
struct EventInfo {
  std::string_view name;
  std::optional<std::string_view> request, push;
  std::string_view answers = {};  // the request, when that has another name
};

// The main socket's events. Their messages belong to the package server_api_params.
std::span<const EventInfo> MainEvents();
const EventInfo* FindMainEvent(std::string_view name);  // null when there is none

// The events of a race room's battle socket, with the packages of their messages.
std::span<const EventInfo> BattleEvents();

}  // namespace racer
