#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/data/type_description.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {

struct EventArgument {
  TypeGetter type;
  void* value;
};

// A call that a template binds to an event: a method that the component's BOOST_DESCRIBE_CLASS
// lists, with constant arguments.
struct TemplateCall {
  // The text form of a value, or the object or component for a Ref parameter.
  struct Argument {
    std::string text;
    Ref<Object> object;
  };

  Ref<Component> target;
  std::string method;
  std::vector<Argument> arguments;

  // Passes the event's own arguments if the template gives none.
  void Invoke(std::span<const EventArgument> eventArguments) const;
};

// An event that both templates and code can subscribe to: click="Close" in the template, click +=
// Bind<…>(this) in code. The template's calls run first. A copy of the component keeps them,
// redirected to itself, but not the subscribers from code.
template <class... Args>
class TemplateEvent : public Event<Args...> {
 public:
  void Raise(Args... args) const {
    if (!calls.empty()) InvokeCalls(args...);
    Event<Args...>::Raise(args...);
  }
  void operator()(Args... args) const { Raise(args...); }

  static std::vector<TypeGetter> GetArguments() { return {&TypeOf<std::remove_cvref_t<Args>>...}; }
  std::vector<TemplateCall> calls;

 private:
  void InvokeCalls(const std::remove_cvref_t<Args>&... args) const {
    const std::vector<EventArgument> arguments{
        {&TypeOf<std::remove_cvref_t<Args>>,
         const_cast<void*>(static_cast<const void*>(&args))}...};
    for (const TemplateCall& call : std::vector<TemplateCall>(calls)) {
      Guard("authored call", [&] { call.Invoke(arguments); });
    }
  }
};

}  // namespace racer::engine
