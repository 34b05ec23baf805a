#pragma once

#include <string_view>

#include "proto/event_catalogue.h"
#include "proto/socket_event.h"

namespace racer::server {

// The name of an event, for functions that do not use its messages, such as a refusal. It cannot be
// made from plain text, which could be misspelled.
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
