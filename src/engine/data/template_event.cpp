/*
 * Performs a call that a template binds to an event. Invoke finds the described method by name,
 * collects one untyped pointer per parameter and hands them to the method's call function. The
 * pointers lead either to constants made from the template or to the event's own values, not to a
 * mix. Mistakes are thrown as invalid_argument.
 */
#include "engine/data/template_event.h"

#include <fmt/core.h>

#include "engine/scene/component_type.h"

namespace racer::engine {
namespace {

// A value that exists only during the call.
using Temporary = std::unique_ptr<void, void (*)(void*)>;

Temporary MakeArgument(const TypeDescription& type, const TemplateCall::Argument& argument) {
  if (!type.create) throw std::invalid_argument(fmt::format("{} cannot be created", type.name));
  Temporary value(type.create(), type.destroy);
  const bool isGood = type.refer   ? type.refer(value.get(), argument.object.Get())
                      : type.parse ? type.parse(value.get(), argument.text)
                                   : false;
  if (!isGood)
    throw std::invalid_argument(fmt::format("\"{}\" is not a valid {}", argument.text, type.name));
  return value;
}

}  // namespace

void TemplateCall::Invoke(std::span<const EventArgument> eventArguments) const {
  if (!target) return;
  const MethodDescription* described = target->GetType().description->FindMethod(method);
  if (!described) throw std::invalid_argument(fmt::format("there is no method \"{}\"", method));
  const std::size_t given = arguments.empty() ? eventArguments.size() : arguments.size();
  // Surplus arguments are ignored: a method without parameters can handle an event that passes two
  // values.
  if (described->parameters.size() > given) {
    throw std::invalid_argument(fmt::format("\"{}\" needs more arguments", method));
  }
  // Owns the constants until the call returns. `values` points at the constants themselves, so it
  // stays valid when this vector grows.
  std::vector<Temporary> made;
  std::vector<void*> values;
  for (std::size_t i = 0; i < described->parameters.size(); ++i) {
    if (arguments.empty()) {
      if (eventArguments[i].type != described->parameters[i]) {
        throw std::invalid_argument(fmt::format("\"{}\" needs other arguments", method));
      }
      values.push_back(eventArguments[i].value);
    } else {
      values.push_back(
          made.emplace_back(MakeArgument(described->parameters[i](), arguments[i])).get());
    }
  }
  // The cast yields the address of the whole object, which can differ from that of its Component
  // base.
  described->call(dynamic_cast<void*>(target.Get()), values.data());
}

}  // namespace racer::engine
