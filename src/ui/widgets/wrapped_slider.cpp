/*
 * Draws a progress bar by stretching the anchors of the filled part along one axis, and sets the
 * bar's size. SetValue and OnCreated both end in Show, which applies the stored value.
 */
#include "ui/widgets/wrapped_slider.h"

#include "engine/data/templates.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(WrappedSlider);

namespace {
constexpr float SecondsPerUnit = 0.0025f;
}

void WrappedSlider::OnCreated() {
  if (autoAdaption && boundTransform && bgRectTransform) {
    boundTransform->SetSize(bgRectTransform->GetSize());
  }
  Show();
}

void WrappedSlider::SetValue(float newValue) {
  value = newValue;
  Show();
}

// The fill is placed by anchors, so it follows when the bar is resized.
void WrappedSlider::Show() {
  if (!rectMask) return;
  Vector2 end(1);
  // The other axis keeps 1. A horizontal bar at 0.3 gets the end anchor (0.3, 1), a vertical one
  // (1, 0.3).
  end[GetAxis()] = value;
  rectMask->SetAnchors({0, 0}, end);
  rectMask->SetOffsets({0, 0}, {0, 0});
}

float WrappedSlider::GetMaxSize() const {
  return boundTransform ? boundTransform->GetSize()[GetAxis()] : 0;
}

void WrappedSlider::SetMaxSize(float length) {
  if (!boundTransform) return;
  Vector2 size = boundTransform->GetSize();
  size[GetAxis()] = length;
  boundTransform->SetSize(size);
  if (bgRectTransform) bgRectTransform->SetSize(size);
}

float CalculateProgressDuration(float start, float to, float maxProgress, float sliderMaxSize) {
  // Going from 0 to 50 of 100 on a bar of 400 units takes 0.5 * 400 * 0.0025 = 0.5 s. maxProgress
  // must not be 0.
  return std::abs(to - start) / maxProgress * sliderMaxSize * SecondsPerUnit;
}

}  // namespace racer::ui
