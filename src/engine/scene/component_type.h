#pragma once

#include <cstdint>
#include <string_view>
#include <typeinfo>

#include "engine/data/type_description.h"

namespace racer::engine {

class Component;

// Describes a component class: how to create a component, and which frame hooks the class
// overrides. Other hooks are not called, so they cost no time.
struct ComponentType {
  enum Hook : std::uint8_t { FirstFrame = 1, Fixed = 2, Update = 4, Late = 8 };

  const std::type_info* type = nullptr;
  Component* (*make)() = nullptr;  // null for abstract classes
  std::uint8_t hooks = 0;
  int order = 0;
  // Set by RegisterComponent; templates and copies need it.
  const TypeDescription* description = nullptr;

  // Returns the ComponentType of class T.
  template <class T>
  static ComponentType& Of();
  // Finds a registered class by its name in templates, or returns null.
  static const ComponentType* Find(std::string_view name);
  static const std::vector<const ComponentType*>& All();
};

// Lets template files (XML) use a component class. Put it into the class's .cpp file:
//   RACER_COMPONENT(TipsDialog);
#define RACER_COMPONENT(Class)                                                               \
  [[maybe_unused]] static const bool registered##Class = ::racer::engine::RegisterComponent( \
      ::racer::engine::ComponentType::Of<Class>(), &::racer::engine::TypeOf<Class>)

bool RegisterComponent(ComponentType& type, TypeGetter description);

}  // namespace racer::engine
