/*
 * Small helpers for visibility, transparency, transforms and labels. Those that take a Ref accept
 * an empty one and do nothing, so callers needn't check optional views first.
 */
#include "core/kits/dizoz_ivi.h"

#include "engine/effects/sprite_renderer.h"
#include "engine/text/world_text.h"

namespace racer::core {

using engine::Ref;

// Returns true only if the state was changed, not if the object is active.
bool DizozIvi::SetActiveVirtual(const Ref<engine::SceneObject>& obj, bool isActive) {
  if (!obj || obj->IsActive() == isActive) return false;
  obj->SetActive(isActive);
  return true;
}

bool DizozIvi::SetActiveVirtual(const Ref<engine::Component>& component, bool isActive) {
  return component && SetActiveVirtual(&component->GetObject(), isActive);
}

// Hides the group by alpha alone and leaves its object active. A hidden group never blocks
// touches, whatever blocksRaycasts says.
void DizozIvi::SetCanvasGroupActive(engine::CanvasGroup& group, bool active, bool blocksRaycasts) {
  group.SetAlpha(active ? 1 : 0);
  group.blocksTouches = active && blocksRaycasts;
}

bool DizozIvi::IsCanvasGroupActive(const engine::CanvasGroup& group) {
  // Tolerates rounding: 0.995 counts as active, but 0.5 in the middle of a fade doesn't.
  return std::abs(group.GetAlpha() - 1) < 0.01f;
}

void DizozIvi::SetAlpha(const Ref<engine::Graphic>& target, float alpha) {
  if (target) target->SetAlpha(alpha);
}
void DizozIvi::SetAlpha(const Ref<engine::SpriteRenderer>& target, float alpha) {
  if (target) target->color.a = alpha;
}
void DizozIvi::SetAlpha(const Ref<engine::WorldText>& target, float alpha) {
  if (target) target->SetColor(target->GetColor().WithAlpha(alpha));
}

// Resets the values relative to the parent, so the world position still depends on where the
// parent is.
void DizozIvi::Normalize(engine::Transform& transform) {
  transform.SetLocalPosition(engine::Vector3(0));
  transform.SetLocalRotation({1, 0, 0, 0});
  transform.SetLocalScale(engine::Vector3(1));
}

// Returns whether there was a label to write to.
bool DizozIvi::SafeValue(const Ref<engine::StyledText>& label, std::string_view value) {
  if (!label) return false;
  label->SetText(value);
  return true;
}

}  // namespace racer::core
