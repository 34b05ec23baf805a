/*
 * Tests two ways of delivering events: a bus that picks subscribers by the C++ type of the event,
 * and a dispatcher that picks them by an enum value and a priority. Listeners write to one shared
 * vector, so the tests compare the exact order of calls across listeners. Their optional action
 * changes subscriptions, publishes again or throws in the middle of a delivery, which is where the
 * two differ: the bus works on a snapshot, the dispatcher respects removals at once.
 */
#include "core/events/event_bus.h"
#include "core/events/event_dispatcher.h"
#include "support/engine_test.h"

namespace racer::core {
namespace {

struct EventBase {
  int value = 0;
};
// Adds nothing, but is a type of its own, which is what the bus goes by.
struct EventDerived : EventBase {};

// Records the events that it receives. `action` runs inside each call.
struct Listener : engine::Tracked {
  explicit Listener(std::string name, std::vector<std::string>& received)
      : name(std::move(name)), received(received) {}
  // Records the name with the value, such as "a1", before the action runs, so the entry stays even
  // if the action throws.
  void OnEvent(const EventBase& event) {
    received.push_back(fmt::format("{}{}", name, event.value));
    if (action) action();
  }
  void OnAppEvent(AppEvent& event) {
    received.push_back(name);
    if (stops) event.StopPropagation();
    if (action) action();
  }
  // Bindings of the same method and object compare equal, so a fresh one can be passed to
  // unsubscribe.
  auto OnBus() { return engine::Bind<&Listener::OnEvent>(this); }
  auto OnApp() { return engine::Bind<&Listener::OnAppEvent>(this); }

  std::string name;
  std::vector<std::string>& received;
  std::function<void()> action;
  bool stops = false;
};

class EventsTest : public test::EngineTest {
 protected:
  using Events = std::vector<std::string>;
  // Returns the entries and empties the vector, so each check sees only what came after the last.
  Events Take() { return std::exchange(received, {}); }

  // Stands before the listeners because they hold a reference to it.
  Events received;
  Listener a{"a", received}, b{"b", received}, c{"c", received};
};

TEST_F(EventsTest, BusCallsInOrderAndUnsubscribesTheLatest) {
  EventBus bus;
  for (Listener* listener : {&a, &b, &a}) bus.Subscribe<EventBase>(listener->OnBus());
  bus.Publish(EventBase{1});
  EXPECT_EQ(Take(), (Events{"a1", "b1", "a1"}));
  // Removes the later of a's two subscriptions. Had the first gone, the next result would be b2,
  // a2. Removing c, which never subscribed, has no effect.
  bus.Unsubscribe<EventBase>(a.OnBus());
  bus.Unsubscribe<EventBase>(c.OnBus());
  bus.Publish(EventBase{2});
  EXPECT_EQ(Take(), (Events{"a2", "b2"}));
  // Subscribers to the base type do not receive derived events.
  bus.Publish(EventDerived{});
  EXPECT_EQ(Take(), Events{});
  bus.UnsubscribeAll<EventBase>(true);
  bus.Publish(EventBase{3});
  bus.Subscribe<EventBase>(b.OnBus());
  bus.Publish(EventBase{4});
  EXPECT_EQ(Take(), Events{"b4"});
}

TEST_F(EventsTest, BusPublishesToSnapshotAndStopsAtException) {
  EventBus bus;
  for (Listener* listener : {&a, &b}) bus.Subscribe<EventBase>(listener->OnBus());
  // Changes the subscriptions during delivery. The running event still goes to b and not yet to c.
  // The change shows from the next one on.
  a.action = [&] {
    bus.Unsubscribe<EventBase>(b.OnBus());
    bus.Subscribe<EventBase>(c.OnBus());
    a.action = nullptr;
  };
  bus.Publish(EventBase{1});
  EXPECT_EQ(Take(), (Events{"a1", "b1"}));
  a.action = [] { throw std::runtime_error("broken"); };
  bus.Publish(EventBase{2});
  // The exception ends this delivery, so c misses event 2, but it is recorded as a failure and
  // does not reach the publisher.
  EXPECT_EQ(Take(), Events{"a2"});
  EXPECT_EQ(TakeFailures().size(), 1u);
  a.action = nullptr;
  bus.Publish(EventBase{3});
  EXPECT_EQ(Take(), (Events{"a3", "c3"}));
}

TEST_F(EventsTest, BusDropsTheSixthNestedPublish) {
  EventBus bus;
  bus.Subscribe<EventBase>(a.OnBus());
  // The value is the number of entries so far: a0 makes 1, so a1 is published next, up to a4. The
  // sixth level is dropped, which ends the recursion.
  a.action = [&] { bus.Publish(EventBase{static_cast<int>(received.size())}); };
  // The second round shows that the depth is counted down again afterwards.
  for (int round = 0; round < 2; ++round) {
    bus.Publish(EventBase{0});
    EXPECT_EQ(Take(), (Events{"a0", "a1", "a2", "a3", "a4"}));
  }
}

TEST_F(EventsTest, SecondBusServiceIsDestroyed) {
  EngineEventBus& first = engine::SceneObject::Create("first").AddComponent<EngineEventBus>();
  engine::SceneObject& other = engine::SceneObject::Create("second");
  engine::Ref<EngineEventBus> second = &other.AddComponent<EngineEventBus>();
  // Only one bus may be registered. The second component destroys itself, and destroying its
  // object later must not unregister the first.
  EXPECT_FALSE(second);
  EXPECT_EQ(Service<EngineEventBus>::Get(), &first);
  engine::Destroy(&other);
  EXPECT_TRUE(Service<EngineEventBus>::IsRegistered());
  engine::Destroy(&first.GetObject());
  EXPECT_FALSE(Service<EngineEventBus>::IsRegistered());
}

TEST_F(EventsTest, DispatcherFollowsPriorityAndCanBeStopped) {
  EventDispatcher dispatcher;
  dispatcher.AddEventListener(AppEventType::Start_Run, a.OnApp(), 0);
  dispatcher.AddEventListener(AppEventType::Start_Run, b.OnApp(), 1);
  dispatcher.AddEventListener(AppEventType::Start_Run, c.OnApp(), 0);
  // Adding a again is ignored. With priority 9 it would otherwise come before b.
  dispatcher.AddEventListener(AppEventType::Start_Run, a.OnApp(), 9);
  dispatcher.DispatchEvent(AppEventType::Start_Run);
  // Higher priority goes first, and equal priorities keep the order in which they were added.
  EXPECT_EQ(Take(), (Events{"b", "a", "c"}));
  a.stops = true;
  dispatcher.DispatchEvent(AppEventType::Start_Run);
  EXPECT_EQ(Take(), (Events{"b", "a"}));
  a.stops = false;
  // Unlike on the bus, a removal during delivery counts at once: c is skipped in the same
  // dispatch.
  b.action = [&] { dispatcher.RemoveEventListener(AppEventType::Start_Run, c.OnApp()); };
  dispatcher.DispatchEvent(AppEventType::Start_Run);
  EXPECT_EQ(Take(), (Events{"b", "a"}));
  // An empty callback removes all listeners of the type, here a and b.
  dispatcher.RemoveEventListener(AppEventType::Start_Run, {});
  EXPECT_FALSE(dispatcher.HasListener(AppEventType::Start_Run));
}

TEST_F(EventsTest, EventsCarryTheirValues) {
  const AppEvent one = AppEvent::Create(AppEventType::Head_Click, 7);
  EXPECT_EQ(one.GetValue<int>(), 7);
  // The stored type must match exactly, so an int is not converted to float.
  EXPECT_THROW(one.GetValue<float>(), std::bad_any_cast);
  // A clone does not carry the value along.
  EXPECT_THROW(one.Clone().GetValue<int>(), std::bad_any_cast);
  const AppEvent two = AppEvent::Create(AppEventType::Head_Click, MultiValue(7, std::string("x")));
  const auto& values = two.GetValue<MultiValue<int, std::string>>();
  EXPECT_EQ(values.v<1>(), "x");
  EXPECT_EQ(std::any_cast<int>(values[0]), 7);
  for (const int place : {-1, 2}) EXPECT_THROW(values[place], std::out_of_range);
}

}  // namespace
}  // namespace racer::core
