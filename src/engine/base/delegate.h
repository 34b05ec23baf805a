#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/base/failure.h"
#include "engine/base/object.h"

namespace racer::engine {

template <class Signature>
class Delegate;

// A callback, created by Bind. Two delegates are equal if they call the same method of the same
// receiver, so Unsubscribe accepts a newly created delegate. Does nothing once its receiver is
// destroyed.
template <class R, class... Args>
class Delegate<R(Args...)> {
 public:
  using Call = R (*)(void*, Args...);

  Delegate() = default;
  Delegate(Call call, void* receiver, ControlBlock* life)
      : call(call), receiver(receiver), life(life) {
    if (life) ++life->references;
  }
  Delegate(const Delegate& other) : Delegate(other.call, other.receiver, other.life) {}
  Delegate(Delegate&& other) noexcept
      : call(std::exchange(other.call, nullptr)),
        receiver(std::exchange(other.receiver, nullptr)),
        life(std::exchange(other.life, nullptr)) {}
  Delegate& operator=(const Delegate& other) { return *this = Delegate(other); }
  Delegate& operator=(Delegate&& other) noexcept {
    Delegate taken(std::move(other));
    std::swap(call, taken.call);
    std::swap(receiver, taken.receiver);
    std::swap(life, taken.life);
    return *this;
  }
  ~Delegate() {
    if (life && --life->references == 0) delete life;
  }

  // False if it is empty or the receiver is destroyed.
  explicit operator bool() const { return call && (!life || life->target); }
  // Does nothing and returns a default value if it is empty or the receiver is destroyed.
  R operator()(Args... args) const {
    if (!*this) {
      if constexpr (std::is_void_v<R>) {
        return;
      } else {
        return R();
      }
    }
    return call(receiver, std::forward<Args>(args)...);
  }
  friend bool operator==(const Delegate& a, const Delegate& b) {
    return a.call == b.call && a.receiver == b.receiver && a.life == b.life;
  }

 private:
  Call call = nullptr;
  void* receiver = nullptr;
  ControlBlock* life = nullptr;
};

namespace detail {

template <auto Method, class T, class C, class R, class... Args>
Delegate<R(Args...)> BindMethod(T* receiver, R (C::*)(Args...)) {
  ControlBlock* life = nullptr;
  if constexpr (std::is_base_of_v<Tracked, T>) life = receiver->GetControlBlock();
  return {[](void* self, Args... args) -> R {
            return (static_cast<T*>(self)->*Method)(std::forward<Args>(args)...);
          },
          receiver, life};
}

template <auto Method, class T, class C, class R, class... Args>
Delegate<R(Args...)> BindMethod(T* receiver, R (C::*)(Args...) const) {
  return BindMethod<Method>(receiver, static_cast<R (C::*)(Args...)>(nullptr));
}

template <auto Function, class R, class... Args>
Delegate<R(Args...)> BindFunction(R (*)(Args...)) {
  return {[](void*, Args... args) -> R { return Function(std::forward<Args>(args)...); }, nullptr,
          nullptr};
}

}  // namespace detail

// Bind<&Shop::OnBought>(this). A receiver that is not Tracked must unsubscribe before it is
// destroyed.
template <auto Method, class T>
auto Bind(T* receiver) {
  return detail::BindMethod<Method>(receiver, Method);
}
template <auto Function>
auto Bind() {
  return detail::BindFunction<Function>(Function);
}

// Handlers in the order in which they were added. Visit walks a snapshot, so visitors may add and
// remove handlers.
template <class... Args>
class HandlerList {
 public:
  using Handler = Delegate<void(Args...)>;

  HandlerList() = default;
  HandlerList(const HandlerList&) = delete;
  HandlerList& operator=(const HandlerList&) = delete;
  ~HandlerList() { Release(list); }

  bool IsEmpty() const { return !list || list->handlers.empty(); }
  // Appends the handler, and removes handlers whose receiver is destroyed.
  void Add(Handler handler) {
    std::vector<Handler>& handlers = Writable();
    std::erase_if(handlers, [](const Handler& one) { return !one; });
    handlers.push_back(std::move(handler));
  }
  // Returns false if there is no equal handler.
  bool RemoveFirst(const Handler& handler) {
    if (!list) return false;
    const auto& all = list->handlers;
    return RemoveAt(std::ranges::find(all, handler) - all.begin());
  }
  bool RemoveLast(const Handler& handler) {
    if (!list) return false;
    const auto& all = list->handlers;
    const auto found = std::find(all.rbegin(), all.rend(), handler);
    return found != all.rend() && RemoveAt(all.rend() - found - 1);
  }
  void Clear() { Release(std::exchange(list, nullptr)); }

  template <class Visitor>
  void Visit(Visitor&& visitor) const {
    if (!list) return;
    const Hold hold(list);
    for (const Handler& handler : hold.list->handlers) visitor(handler);
  }

 private:
  struct List {
    int users = 1;
    std::vector<Handler> handlers;
  };
  struct Hold {
    explicit Hold(List* list) : list(list) { ++list->users; }
    ~Hold() { Release(list); }
    List* list;
  };
  static void Release(List* list) {
    if (list && --list->users == 0) delete list;
  }
  bool RemoveAt(std::ptrdiff_t index) {
    if (index == std::ssize(list->handlers)) return false;
    auto& handlers = Writable();
    handlers.erase(handlers.begin() + index);
    return true;
  }
  // Copies the list if it is being visited, because visitors need their snapshot.
  std::vector<Handler>& Writable() {
    if (!list) {
      list = new List;
    } else if (list->users > 1) {
      List* copy = new List{1, list->handlers};
      --list->users;
      list = copy;
    }
    return list->handlers;
  }

  List* list = nullptr;
};

// The engine's only multicast callback. Raise calls the subscribers in the order in which they
// subscribed. Subscribers may subscribe and unsubscribe during the call. If a subscriber throws,
// the others are still called.
template <class... Args>
class Event {
 public:
  using Handler = Delegate<void(Args...)>;

  Event() = default;
  // A copy starts without subscribers, because they belong to the original.
  Event(const Event&) {}
  Event& operator=(const Event&) { return *this; }

  void Subscribe(Handler handler) { handlers.Add(std::move(handler)); }
  // Removes the first equal subscriber. Returns false if there is none.
  bool Unsubscribe(const Handler& handler) { return handlers.RemoveFirst(handler); }
  void operator+=(Handler handler) { Subscribe(std::move(handler)); }
  void operator-=(const Handler& handler) { Unsubscribe(handler); }
  void Clear() { handlers.Clear(); }
  bool IsEmpty() const { return handlers.IsEmpty(); }

  void Raise(Args... args) const {
    handlers.Visit([&](const Handler& handler) {
      try {
        handler(args...);
      } catch (...) {
        ReportFailure("event handler");
      }
    });
  }
  void operator()(Args... args) const { Raise(args...); }

 private:
  HandlerList<Args...> handlers;
};

}  // namespace racer::engine
