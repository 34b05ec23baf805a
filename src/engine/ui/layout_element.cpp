/*
 * Reports the element's own sizes for the requested axis. Values that aren't set stay below 0.
 */
#include "engine/ui/layout_element.h"

namespace racer::engine {

RACER_COMPONENT(LayoutElement);

WantedSize LayoutElement::GetWantedSize(Axis axis) const {
  return axis == Axis::Horizontal ? WantedSize{minWidth, preferredWidth, flexibleWidth}
                                  : WantedSize{minHeight, preferredHeight, flexibleHeight};
}

}  // namespace racer::engine
