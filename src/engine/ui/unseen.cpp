#include "engine/data/templates.h"
#include "engine/data/type_description.h"
#include "engine/loop/engine.h"
#include "engine/ui/graphic.h"

namespace racer::engine {
namespace {

template <class T>
bool Is(std::string_view className) {
  return className == ClassName<T>();
}

Component* FindComponent(const SceneObject& unseen, std::string_view className) {
  for (Component* component : unseen.GetComponentsInChildren<Component>(true)) {
    if (detail::TypeName(typeid(*component)) == className) return component;
  }
  return nullptr;
}

// What a screen may do without. Whoever uses such a part unasked though his template lacks it goes
// on with one of these: a screen without a picture is better than none.
void* FindUnseen(std::string_view className) {
  // While they are made themselves there are none yet.
  static bool isMaking = false;
  if (!Engine::Exists() || isMaking) return nullptr;
  isMaking = true;
  auto* const unseen = const_cast<SceneObject*>(FindTemplate("app/unseen"));
  isMaking = false;
  if (!unseen) return nullptr;
  if (Is<SceneObject>(className)) return unseen;
  if (Is<Transform>(className)) return &unseen->GetTransform();
  if (Is<RectTransform>(className)) return unseen->GetRect();
  if (Is<Graphic>(className)) return unseen->GetComponentInChildren<Graphic>(true);
  Component* const component = FindComponent(*unseen, className);
  return component ? dynamic_cast<void*>(component) : nullptr;
}

[[maybe_unused]] const bool isKnown = (SetStandIns(&FindUnseen), true);

}  // namespace
}  // namespace racer::engine
