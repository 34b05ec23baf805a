/*
 * Switches the podium objects and the ground material of the track scene when the matching events
 * arrive on the bus.
 */
#include "race/stage/track_map.h"

#include "core/events/event_bus.h"
#include "engine/render/mesh_renderer.h"

namespace racer::race {

RACER_COMPONENT(TrackMap);

void TrackMap::OnCreated() {
  core::Bus().Subscribe<EventTrackMapPodiumChange>(engine::Bind<&TrackMap::ChangePodium>(this));
  core::Bus().Subscribe<EventTrackMapMaterialChange>(engine::Bind<&TrackMap::ChangeMaterial>(this));
}

void TrackMap::ChangePodium(const EventTrackMapPodiumChange& change) {
  // None keeps the podium that is shown now, while PlayerOnly passes this check and hides both.
  if (!podiumTeam || !podiumThreeAndOther || change.PodiumType == HomeMapPodiumType::None) return;
  podiumTeam->SetActive(change.PodiumType == HomeMapPodiumType::Team);
  podiumThreeAndOther->SetActive(change.PodiumType == HomeMapPodiumType::TopThree);
}

void TrackMap::ChangeMaterial(const EventTrackMapMaterialChange& change) {
  // Replaces the whole list, so the renderer is left with this single material.
  if (change.Material && sceneRenderer) sceneRenderer->materials = {change.Material};
}

}  // namespace racer::race
