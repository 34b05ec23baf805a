/*
 * Keeps the labels over athletes' heads from covering each other on the screen. In each frame
 * HeadLabels asks the labels for their pixel areas, sorts them by distance to the camera and tells
 * each whether it has room. HeadLabel stores that answer and grows or shrinks towards it in its
 * own late update. The answer also feeds into the next decision, so that a hidden label faces a
 * stricter test than a visible one.
 */
#include "race/units/head_label.h"

#include "engine/loop/time.h"
#include "race/stage/race_cameras.h"
#include "race/units/game_core_manager.h"
#include "race/units/unit_mono.h"

namespace racer::race {

RACER_COMPONENT(HeadLabel);
RACER_COMPONENT(HeadLabels);

using engine::Rect;
using engine::Vector2;
using engine::Vector3;

namespace {

// Converts a point from the space of `part` to the space of its ancestor `above`.
Vector2 ToSpaceOf(const engine::SceneObject& above, const engine::SceneObject& part, Vector2 at) {
  engine::Vector4 point(at, 0, 1);
  for (const engine::SceneObject* object = &part; object != &above; object = object->GetParent()) {
    point = object->GetTransform().GetLocalMatrix() * point;
  }
  return Vector2(point);
}

bool Overlap(const Rect& a, const Rect& b) {
  return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

Rect Grow(const Rect& area, float margin) {
  return {area.x - margin, area.y - margin, area.width + 2 * margin, area.height + 2 * margin};
}

}  // namespace

// Uses GetScale(distance) instead of the label's current local scale, because that one is shrunk
// by `shown`. A hidden label would otherwise measure zero and could never win its room back.
Rect HeadLabel::GetArea(const engine::Camera& camera) const {
  const engine::Transform& board = GetTransform();
  const Vector3 place = board.GetPosition();
  const float distance = glm::distance(camera.GetTransform().GetPosition(), place);
  if (glm::dot(place - camera.GetTransform().GetPosition(), camera.GetTransform().GetForward()) <
      camera.nearPlane)
    return {};
  // The corners start inverted, so that without an active plate low.x >= high.x below reports an
  // empty area.
  Vector2 low(1e9f), high(-1e9f);
  for (const auto& plate : plates) {
    if (!plate->GetObject().IsActiveInHierarchy()) continue;
    const Vector2 half = plate->GetSize() / 2.0f;
    low = glm::min(low, ToSpaceOf(GetObject(), plate->GetObject(), -half));
    high = glm::max(high, ToSpaceOf(GetObject(), plate->GetObject(), half));
  }
  if (low.x >= high.x) return {};
  const Vector3 at = camera.WorldToScreen(place);
  // Screen height of one world unit at the label's place. If it is 50 and the two scales multiply
  // to 0.5, a label 4 units wide covers 100 pixels.
  const float pixels = camera.WorldToScreen(place + camera.GetTransform().GetUp()).y - at.y;
  const float scale =
      pixels * GetScale(distance) * GetObject().GetParent()->GetTransform().GetWorldScale().y;
  const Vector2 size = (high - low) * scale;
  return {at.x + low.x * scale, at.y + low.y * scale, size.x, size.y};
}

void HeadLabel::OnLateUpdate() {
  constexpr float FadeSeconds = 0.15f;
  TowardsCamera::OnLateUpdate();
  const float step = engine::Time::Delta() / FadeSeconds;
  shown = engine::Clamp01(shown + (hasRoom ? step : -step));
  GetTransform().SetLocalScale(GetTransform().GetLocalScale() * shown);
}

void HeadLabels::OnLateUpdate() {
  // Keeps labels from flickering. A hidden label reappears only if there is extra space around it,
  // or if the label in its way is more than ExtraDistance farther away.
  constexpr float ExtraSpace = 8, ExtraDistance = 1;  // pixels on each side, meters
  const auto cameras = GameCameraManager::Instance();
  const engine::Camera* camera = cameras ? cameras->GetCurrentUseCamera() : nullptr;
  if (!camera) return;
  const GameCoreManager& core = GameCoreManager::Instance();
  entries.clear();
  for (const auto& [unitId, athlete] : core.AthleteData.Units) {
    const auto& mono = athlete.Mono;
    if (!mono || !mono->GetObject().IsActive() || mono->IsFalling()) continue;
    HeadLabel& label = mono->GetHeadLabel();
    Rect area = label.GetArea(*camera);
    if (area.width <= 0) continue;
    float distance =
        glm::distance(camera->GetTransform().GetPosition(), label.GetTransform().GetPosition());
    if (!label.HasRoom()) {
      area = Grow(area, ExtraSpace);
      distance += ExtraDistance;
    }
    // Distance 0 puts the tracked athlete first, where no nearer entry can take its room, and
    // overrides the extra meter of a hidden label.
    entries.push_back({&label, area, unitId == core.GetTrackedUnit() ? 0 : distance});
  }
  std::ranges::sort(entries, {}, &Entry::distance);
  for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
    // Nearer entries were decided earlier in this loop, and a label without room blocks nobody. If
    // A overlaps B and B overlaps C, but A does not overlap C, then B hides while A and C stay.
    entry->label->SetHasRoom(std::none_of(entries.begin(), entry, [&](const Entry& nearer) {
      return nearer.label->HasRoom() && Overlap(nearer.area, entry->area);
    }));
  }
}

}  // namespace racer::race
