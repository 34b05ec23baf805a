#pragma once

#include <map>
#include <memory>
#include <vector>

#include "core/events/app_event.h"

namespace racer::core {

// Calls the listeners of an event type until one of them stops the event. The highest priority
// comes first, and equal priorities in order of registration. If a listener throws, the dispatch
// ends and the caller gets the exception.
class EventDispatcher {
 public:
  // Does nothing if the listener is empty or already registered for the type.
  void AddEventListener(AppEventType type, EventListener listener, int priority = 0);
  // An empty listener removes all listeners of the type.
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

  // The lists are copied on change, so that a running dispatch can iterate over the old list.
  std::map<AppEventType, std::shared_ptr<const Listeners>> eventMap;
};

}  // namespace racer::core
