#include "engine/ui/pointer_events.h"

namespace racer::engine {
namespace {

bool isInputOn = true;
Ref<SceneObject> selected;

}  // namespace

bool IsInterfaceInputOn() { return isInputOn; }
void SetIsInterfaceInputOn(bool value) { isInputOn = value; }

std::vector<SceneObject*> FindTouched(Vector2) { return {}; }
SceneObject* FindUppermostTouched(Vector2) { return nullptr; }
bool IsTouchOverInterface() { return false; }

SceneObject* GetSelectedObject() { return selected.Get(); }
void SelectObject(SceneObject* object) { selected = object; }

}  // namespace racer::engine
