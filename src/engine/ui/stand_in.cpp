/*
 * Registers a finder at program start that makes replacement parts on demand. It copies the object
 * in the template "app/unseen" that carries the wanted component, or creates a bare object if only
 * an object or its rectangle is wanted.
 */
#include "engine/data/templates.h"
#include "engine/data/type_description.h"
#include "engine/loop/engine.h"
#include "engine/scene/copy.h"
#include "engine/ui/graphic.h"

namespace racer::engine {
namespace {

template <class T>
bool Is(std::string_view className) {
  return className == ClassName<T>();
}

Component* FindComponent(const SceneObject& object, std::string_view className) {
  for (Component* component : object.GetComponentsInChildren<Component>(true)) {
    // Compares the exact class, so the name of a base class finds nothing.
    if (detail::TypeName(typeid(*component)) == className) return component;
  }
  return nullptr;
}

const SceneObject* FindSource(std::string_view className) {
  const SceneObject* const all = FindTemplate("app/unseen");
  // Graphic is a base class and would not be found by name, so a Shape takes its place.
  const Component* const part =
      all ? FindComponent(*all, Is<Graphic>(className) ? "Shape" : className) : nullptr;
  return part ? &part->GetObject() : nullptr;
}

// Returns a stand-in for a part that a screen uses although its template lacks it. The stand-in is
// already destroyed, so it accepts all calls, but they have no effect.
void* MakeStandIn(std::string_view className) {
  if (!Engine::Exists()) return nullptr;
  const bool isPlain = Is<SceneObject>(className) || Is<RectTransform>(className);
  const SceneObject* const source = isPlain ? nullptr : FindSource(className);
  if (!source && !isPlain) return nullptr;
  SceneObject& parent = SceneObject::CreateDormant("unseen", true);
  SceneObject& part =
      source ? InstantiateDormant(*source) : SceneObject::CreateDormant("unseen", true);
  part.SetParent(&parent, false);
  // The part goes with its parent but is still used below, so this relies on Destroy leaving its
  // memory in place.
  Destroy(&parent);
  if (Is<SceneObject>(className)) return &part;
  if (Is<RectTransform>(className)) return part.GetRect();
  if (Is<Graphic>(className)) return part.GetComponent<Graphic>();
  // The result loses its type, so each return must yield the address of the very class that was
  // asked for.
  return dynamic_cast<void*>(FindComponent(part, className));
}

[[maybe_unused]] const bool isKnown = (SetStandInFinder(&MakeStandIn), true);

}  // namespace
}  // namespace racer::engine
