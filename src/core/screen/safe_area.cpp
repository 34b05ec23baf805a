#include "core/screen/safe_area.h"

#include "engine/loop/engine.h"
#include "engine/scene/rect_transform.h"
#include "engine/ui/screen_change.h"

namespace racer::core {

RACER_COMPONENT(AdjustSafeArea);

namespace {

constexpr float DefaultSafeAnchorMax = 0.96f;  // leaves room for a notch of unknown height
constexpr float TallAspect = 0.501f;           // screens this narrow are assumed to have a notch

// The edges of the safe area, as fractions of the screen's height.
struct SafeArea {
  float bottom = 0, top = 1;
};

SafeArea FindSafeArea() {
  const engine::Host& host = engine::Engine::Instance().GetHost();
  const engine::Vector2 screen = host.GetScreenSize();
  const engine::Rect safe = host.GetSafeArea();
  const SafeArea reported{safe.y / screen.y, (safe.y + safe.height) / screen.y};
  if (reported.bottom > 0.01f || reported.top < 0.99f) return reported;
  if (screen.x / screen.y > TallAspect) return {};
  const auto measure = AdjustSafeArea::GetSafeAreaTopHeight;
  const float covered = measure ? measure() : -1;
  return {0, covered < 0 ? DefaultSafeAnchorMax : 1 - covered / screen.y};
}

}  // namespace

void AdjustSafeArea::MakeAdjust() {
  engine::RectTransform* rect = GetObject().GetRect();
  if (!rect) return;
  if (!std::exchange(isAdjusted, true)) {
    engine::ScreenChange() += engine::Bind<&AdjustSafeArea::MakeAdjust>(this);
  }
  const SafeArea area = FindSafeArea();
  rect->SetAnchors({0, ignoreBottomAdjust ? 0 : area.bottom}, {1, ignoreTopAdjust ? 1 : area.top});
}

}  // namespace racer::core
