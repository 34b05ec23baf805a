#pragma once

#include <string>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/data/type_description.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {

// A call that a template binds to an event: a described method of a component, with constant
// arguments.
struct AuthoredCall {
  Ref<Component> target;
  std::string method;
  std::vector<std::string> arguments;
  BOOST_DESCRIBE_CLASS(AuthoredCall, (), (target, method, arguments), (), ())

  // Event arguments fill the method's parameters when the template gives none and the types agree.
  void Invoke(const std::vector<std::pair<TypeGetter, void*>>& eventArguments) const;
};

// An event of a component that templates and code both listen to. The template's calls come first.
// Copies of the component keep the template's calls, led to the copy, and lose the code's
// subscribers.
template <class... Args>
class AuthoredEvent : public Event<Args...> {
 public:
  void Raise(Args... args) const {
    for (const AuthoredCall& call : std::vector<AuthoredCall>(calls)) {
      Guard("authored call", [&] {
        call.Invoke({{&TypeOf<std::remove_cvref_t<Args>>,
                      const_cast<void*>(static_cast<const void*>(&args))}...});
      });
    }
    Event<Args...>::Raise(args...);
  }
  void operator()(Args... args) const { Raise(args...); }

  std::vector<AuthoredCall> calls;
  BOOST_DESCRIBE_CLASS(AuthoredEvent, (), (calls), (), ())
};

}  // namespace racer::engine
