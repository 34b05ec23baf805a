/*
 * Resolves the marked object's button, preferring a parent over a child, then registers the object
 * as a target for guide steps.
 */
#include "progression/guide/guide_click.h"

#include "ui/widgets/animated_button.h"

namespace racer::progression {

RACER_COMPONENT(GuideClick);

void GuideClick::OnCreated() {
  clickButton = GetComponentInParent<ui::AnimatedButton>();
  if (!clickButton) clickButton = GetComponentInChildren<ui::AnimatedButton>();
  CommonGuideClick::Register(*this);
}

}  // namespace racer::progression
