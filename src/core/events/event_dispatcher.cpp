/*
 * Keeps one sorted list of listeners per event type and calls them in turn. Adding and removing
 * replace the list instead of editing it, while the Listener objects are shared between the old
 * and new lists. That is how a removal reaches a dispatch that is already running.
 */
#include "core/events/event_dispatcher.h"

#include <algorithm>

#include "engine/base/find_value.h"

namespace racer::core {

void EventDispatcher::AddEventListener(AppEventType type, EventListener listener, int priority) {
  if (!listener) return;
  // May create a null entry, but it is always filled below: an empty list has no duplicate to
  // return for.
  std::shared_ptr<const Listeners>& present = eventMap[type];
  Listeners listeners = present ? *present : Listeners();
  const auto isSame = [&](const auto& other) { return other->callback == listener; };
  if (std::ranges::any_of(listeners, isSame)) return;
  // Inserts before the first lower priority. With 5, 0, 0 present, a 3 goes second and another 0
  // goes last.
  const auto place = std::ranges::find_if(
      listeners, [&](const auto& other) { return other->priority < priority; });
  listeners.insert(place, std::make_shared<Listener>(Listener{std::move(listener), priority}));
  present = std::make_shared<const Listeners>(std::move(listeners));
}

void EventDispatcher::RemoveEventListener(AppEventType type, const EventListener& listener) {
  const auto found = eventMap.find(type);
  if (found == eventMap.end()) return;
  const bool isAll = listener == EventListener();
  Listeners left = *found->second;
  std::erase_if(left, [&](const std::shared_ptr<Listener>& other) {
    // The assignment is intended: it marks the shared Listener for running dispatches and also
    // selects it for erasure.
    return other->isRemoved = isAll || other->callback == listener;
  });
  // HasListener only looks for the key, so an empty list must not stay in the map.
  if (left.empty()) {
    eventMap.erase(found);
  } else {
    found->second = std::make_shared<const Listeners>(std::move(left));
  }
}

void EventDispatcher::DispatchEvent(AppEvent& event) {
  const auto* const found = engine::FindValue(eventMap, event.Type);
  if (!found) return;
  // Keeps the current list, so that listeners added during the dispatch are called only from the
  // next event on.
  const std::shared_ptr<const Listeners> running = *found;
  for (const auto& listener : *running) {
    if (listener->isRemoved) continue;
    listener->callback(event);
    if (event.IsCancelNow) return;
  }
}

void EventDispatcher::DispatchEvent(AppEventType type) {
  AppEvent event(type);
  DispatchEvent(event);
}

}  // namespace racer::core
