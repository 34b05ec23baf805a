#pragma once

#include "engine/scene/scene_object.h"

namespace racer::engine {
class Material;
}

namespace racer::race {

enum class HomeMapPodiumType { None = 0, TopThree = 1, Team = 2, PlayerOnly = 3 };

// The podium tells the track scene what to show.
struct EventTrackMapPodiumChange {
  HomeMapPodiumType PodiumType = HomeMapPodiumType::None;
};
struct EventTrackMapMaterialChange {
  engine::Ref<engine::Material> Material;
};

}  // namespace racer::race
