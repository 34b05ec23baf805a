#pragma once

#include <any>
#include <stdexcept>
#include <tuple>

#include "engine/base/delegate.h"

namespace racer::core {

// Signals within a race, sent through the EventDispatcher.
enum class AppEventType {
  Start_Run = 0,
  Start_Run_Count_Down = 1,  // int: the number that the countdown shows
  Head_Click = 2,            // int: the athlete's unit id
  Manual_Speed_Finish = 3
};

// Several values in one event: AppEvent::Create(type, MultiValue(a, b)). Read them with std::get,
// v<0>() or, for an index known only at run time, [0].
template <class... T>
struct MultiValue : std::tuple<T...> {
  using std::tuple<T...>::tuple;
  template <std::size_t I>
  const auto& v() const {
    return std::get<I>(*this);
  }
  // Throws std::out_of_range.
  std::any operator[](int place) const {
    std::any found;
    const auto take = [&](const auto&... values) {
      int at = 0;
      ((at++ == place ? void(found = values) : void()), ...);
    };
    std::apply(take, static_cast<const std::tuple<T...>&>(*this));
    if (!found.has_value()) throw std::out_of_range("index out of range");
    return found;
  }
};
template <class... T>
MultiValue(T...) -> MultiValue<T...>;

// An event on its way through the listeners. It has at most one value.
class AppEvent {
 public:
  explicit AppEvent(AppEventType type) : Type(type) {}
  template <class T>
  static AppEvent Create(AppEventType type, T value) {
    AppEvent event(type);
    event.value = std::move(value);
    return event;
  }

  // Throws std::bad_any_cast if the event has no value or a value of another type.
  template <class T>
  const T& GetValue() const {
    return std::any_cast<const T&>(value);
  }
  // Returns a new event of the same type, without the value.
  AppEvent Clone() const { return AppEvent(Type); }
  // Prevents the remaining listeners from being called.
  void StopPropagation() { IsCancelNow = true; }

  const AppEventType Type;
  bool IsCancelNow = false;

 private:
  std::any value;
};

using EventListener = engine::Delegate<void(AppEvent&)>;

}  // namespace racer::core
