/*
 * Places furniture by trial: each candidate position is applied to the real object, whose own
 * overlap query then tells whether the spot is free. The hub's data is only read, to decide which
 * pieces move first. A piece that is in play stays put, even if it overlaps something.
 */
#include "home/room/furniture_placement.h"

#include <algorithm>
#include <numbers>

#include "home/room/hub_element.h"
#include "home/room/hub_scene_interact_play.h"

namespace racer::home {

using engine::Vector3;

namespace {

bool IsFree(HubElementDraggable& element) { return element.OverlappingObjects().empty(); }

// Searches in growing circles. If the room is full, the furniture stays where it is.
void TakeFreePlace(const HubSceneShareData& shareData, HubElementDraggable& element) {
  constexpr float Step = 0.2f, Furthest = 10;
  const Vector3 start = element.GetTransform().GetPosition();
  for (float radius = Step; radius < Furthest; radius += Step) {
    // Keeps neighbouring points about Step apart on every circle: radius 0.2 gives a turn of 1
    // radian and 7 points, radius 2 a turn of 0.1 and about 63.
    const float turn = Step / radius;
    for (float angle = 0; angle < 2 * std::numbers::pi_v<float>; angle += turn) {
      const Vector3 way(std::cos(angle), 0, std::sin(angle));
      FurniturePlacement::Put(shareData, element.GetObject(), start + way * radius);
      if (IsFree(element)) return;
    }
  }
  element.GetTransform().SetPosition(start);
}

}  // namespace

void FurniturePlacement::Put(const HubSceneShareData& shareData, engine::SceneObject& thing,
                             Vector3 point) {
  // CalBounds measures the object where it stands, so it must be at the point before its bounds
  // are fitted into the area.
  thing.GetTransform().SetPosition(point);
  thing.GetTransform().SetPosition(shareData.SceneSpaceArea->ResetToBounds(
      point, thing.Require<ui::IHubInteractDrag>().CalBounds()));
}

void FurniturePlacement::ResolveOverlaps(const HubSceneShareData& shareData) {
  const auto& places = shareData.GetHubData().InteractPosDict;
  auto elements = shareData.InteractElements;
  std::ranges::stable_partition(
      elements, [&](const auto& element) { return !places.contains(element->GetElementId()); });
  for (const auto& element : elements) {
    auto* const movable = dynamic_cast<HubElementDraggable*>(element.Get());
    // Overlap is tested when a piece's turn comes, so one that earlier moves have freed stays
    // where it is.
    if (!movable || !movable->GetObject().IsActive() || IsFree(*movable)) continue;
    if (!HubSceneInteractPlay::IsPlaying(shareData, *movable)) TakeFreePlace(shareData, *movable);
  }
}

}  // namespace racer::home
