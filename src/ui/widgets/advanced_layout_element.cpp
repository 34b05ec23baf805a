/*
 * Caps the preferred size of a layout element on each axis whose limit is switched on, and leaves
 * the other sizes as the base class gives them.
 */
#include "ui/widgets/advanced_layout_element.h"

#include "engine/data/templates.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(AdvancedLayoutElement);

WantedSize AdvancedLayoutElement::GetWantedSize(Axis axis) const {
  WantedSize size = LayoutElement::GetWantedSize(axis);
  const bool isAcross = axis == Axis::Horizontal;
  if (!(isAcross ? useMaxWidth : useMaxHeight)) return size;
  // While the flag is set, GetLayoutPriority answers -1 instead of the usual priority. With a
  // limit of 300, a wanted 420 becomes 300 and a wanted 180 stays 180.
  ignoreOnGettingPreferredSize = true;
  const float wanted = GetLayoutSize(GetRect(), axis).preferred;
  ignoreOnGettingPreferredSize = false;
  size.preferred = std::min(wanted, isAcross ? maxWidth : maxHeight);
  return size;
}

int AdvancedLayoutElement::GetLayoutPriority() const {
  return ignoreOnGettingPreferredSize ? -1 : LayoutElement::GetLayoutPriority();
}

}  // namespace racer::ui
