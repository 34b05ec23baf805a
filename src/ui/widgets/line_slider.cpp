/*
 * Sets the bar to a value and spreads pooled lines evenly over its width.
 */
#include "ui/widgets/line_slider.h"

#include "engine/data/templates.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(LineItem);
RACER_COMPONENT(LineSlider);

void LineSlider::SetValue(int curValue, int max) {
  if (max < 1) return;
  slider->SetRange(0, static_cast<float>(max));
  slider->SetValue(static_cast<float>(curValue));
  if (!std::exchange(hasPool, true)) {
    linePool = InstantiatePool<LineItem>(linePrefab);
    // A prefab with a parent is part of the scene and would show as an extra line.
    if (linePrefab->GetObject().GetParent()) linePrefab->GetObject().SetActive(false);
  }
  const float step = lineParent->GetWidth() / static_cast<float>(max);
  float x = 0;
  // With max 4 and a width of 200, three lines stand at 50, 100 and 150.
  for (LineItem* line : linePool.InstantiateAll(max - 1, lineParent->GetObject())) {
    line->GetTransform().SetLocalPosition({x += step, 0, 0});
  }
}

}  // namespace racer::ui
