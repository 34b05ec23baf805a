#pragma once

#include <string_view>

#include "proto/event_catalogue.h"
#include "proto/socket_event.h"

namespace racer::server {

// An event for whoever does not care for its messages, as when a request is refused. There is none
// of a plain text, which could be misspelt.
class EventName {
 public:
  template <class Request, class Push>
  constexpr EventName(const SocketEvent<Request, Push>& event) : name(event.name) {}
  constexpr EventName(const EventInfo& event) : name(event.name) {}

  constexpr operator std::string_view() const { return name; }

 private:
  std::string_view name;
};

}  // namespace racer::server
