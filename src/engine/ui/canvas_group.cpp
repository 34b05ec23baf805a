/*
 * Makes canvases collect their content anew when a group is switched on or off, and tells whether
 * groups let an object take input.
 */
#include "engine/ui/canvas_group.h"

#include "engine/ui/canvas_content.h"

namespace racer::engine {

RACER_COMPONENT(CanvasGroup);

void CanvasGroup::OnEnabled() { CanvasContent::MarkStructureChanged(); }
void CanvasGroup::OnDisabled() { CanvasContent::MarkStructureChanged(); }

bool CanvasGroup::IsInteractable(const SceneObject& object) {
  for (const SceneObject* at = &object; at; at = at->GetParent()) {
    const CanvasGroup* group = at->GetComponent<CanvasGroup>();
    // A disabled group does not count.
    if (group && group->IsEnabled() && !group->isInteractable) return false;
  }
  return true;
}

}  // namespace racer::engine
