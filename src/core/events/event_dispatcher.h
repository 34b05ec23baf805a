#pragma once

#include <map>
#include <memory>
#include <vector>

#include "core/events/app_event.h"

namespace racer::core {

// Calls the listeners of an event type by priority, higher ones first and equal ones in the order
// in which they registered, until one stops the event. A failing listener ends the dispatch and its
// exception reaches the caller.
class EventDispatcher {
 public:
  // Ignored when the listener is missing or already registered for the type.
  void AddEventListener(AppEventType type, EventListener listener, int priority = 0);
  // An empty listener removes all of the type.
  void RemoveEventListener(AppEventType type, const EventListener& listener);
  void RemoveAllEventListeners() { eventMap.clear(); }
  bool HasListener(AppEventType type) const { return eventMap.contains(type); }

  void DispatchEvent(AppEvent& event);
  void DispatchEvent(AppEventType type);
  template <class... T>
  requires(sizeof...(T) > 0) void DispatchEvent(AppEventType type, T... values) {
    if constexpr (sizeof...(T) == 1) {
      AppEvent event = AppEvent::Create(type, values...);
      DispatchEvent(event);
    } else {
      AppEvent event = AppEvent::Create(type, MultiValue<T...>(values...));
      DispatchEvent(event);
    }
  }

 private:
  struct Listener {
    EventListener callback;
    int priority;
    // A running dispatch skips a listener that was removed before its turn.
    bool isRemoved = false;
  };
  using Listeners = std::vector<std::shared_ptr<Listener>>;

  // Changes go to a new list: a dispatch walks the one that was there, without a copy.
  std::map<AppEventType, std::shared_ptr<const Listeners>> eventMap;
};

}  // namespace racer::core
