#pragma once

#include <memory>
#include <vector>

#include "core/events/service.h"
#include "engine/base/delegate.h"
#include "engine/base/singleton.h"

namespace racer::core {

// Publishes events to subscribers, by payload type. Managers use it to notify views and each other.
// Handlers run synchronously, in order of subscription. If a handler throws, the error is logged
// and the remaining handlers are skipped.
class EventBus {
 public:
  template <class T>
  using EventHandler = engine::Delegate<void(const T&)>;
  // The maximum depth of nested Publish calls. Deeper events are dropped.
  static constexpr int MaxCallDepth = 5;

  // The same handler may be subscribed twice and is then called twice.
  template <class T>
  void Subscribe(EventHandler<T> eventAction) {
    if (eventAction) ListOf<T>().Add(std::move(eventAction));
  }
  // Removes the handler's latest subscription. Frees the event's list of handlers if it is empty,
  // unless keepEvent is set.
  template <class T>
  void Unsubscribe(const EventHandler<T>& eventAction, bool keepEvent = false) {
    List<T>* list = Find<T>();
    if (!list) return;
    list->RemoveLast(eventAction);
    if (list->IsEmpty() && !keepEvent) _events[TypeIndex<T>()].reset();
  }
  template <class T>
  void UnsubscribeAll(bool keepEvent = false) {
    List<T>* list = Find<T>();
    if (!list) return;
    list->Clear();
    if (!keepEvent) _events[TypeIndex<T>()].reset();
  }
  void UnsubscribeAndClearAllEvents() { _events.clear(); }

  template <class T>
  void Publish(const T& eventMessage) {
    if (_eventsInCall >= MaxCallDepth) return;
    const List<T>* list = Find<T>();
    if (!list || list->IsEmpty()) return;
    ++_eventsInCall;
    engine::Guard("event bus", [&] {
      list->Visit([&](const EventHandler<T>& handler) { handler(eventMessage); });
    });
    --_eventsInCall;
  }

 private:
  struct AnyList {
    virtual ~AnyList() = default;
  };
  template <class T>
  struct List : AnyList, engine::HandlerList<const T&> {};

  static std::size_t NextTypeIndex() {
    static std::size_t count = 0;
    return count++;
  }
  template <class T>
  static std::size_t TypeIndex() {
    static const std::size_t index = NextTypeIndex();
    return index;
  }
  template <class T>
  List<T>* Find() const {
    const std::size_t index = TypeIndex<T>();
    return index < _events.size() ? static_cast<List<T>*>(_events[index].get()) : nullptr;
  }
  template <class T>
  List<T>& ListOf() {
    const std::size_t index = TypeIndex<T>();
    if (index >= _events.size()) _events.resize(index + 1);
    if (!_events[index]) _events[index] = std::make_unique<List<T>>();
    return static_cast<List<T>&>(*_events[index]);
  }

  std::vector<std::unique_ptr<AnyList>> _events;
  int _eventsInCall = 0;
};

// The scene service that owns the application's event bus. It is in the first scene and lives as
// long as the process.
class EngineEventBus : public MonoBehaviourService<EngineEventBus>, public EventBus {
 protected:
  void OnCreateService() override {}
  void OnDestroyService() override { UnsubscribeAndClearAllEvents(); }

 private:
  BOOST_DESCRIBE_CLASS(EngineEventBus, (Component), (), (), ())
};

// Gives access to the application's bus. The first scene links MyEventBus to its EngineEventBus.
class EventBusObj : public engine::MonoSingleton<EventBusObj> {
 public:
  engine::Ref<EngineEventBus> MyEventBus;

 private:
  BOOST_DESCRIBE_CLASS(EventBusObj, (Component), (MyEventBus), (), ())
};

// Returns the application's event bus. Throws MissingObject before the first scene exists.
inline EventBus& Bus() { return *EventBusObj::Instance()->MyEventBus; }

}  // namespace racer::core
