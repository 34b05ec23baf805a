#pragma once

#include <vector>

#include "engine/scene/scene_object.h"

namespace racer::engine {
class Material;
class MeshRenderer;
}  // namespace racer::engine

namespace racer::race {

enum class HomeMapPodiumType { None = 0, TopThree = 1, Team = 2, PlayerOnly = 3 };

// Published to change what the track scene shows.
struct EventTrackMapPodiumChange {
  HomeMapPodiumType PodiumType = HomeMapPodiumType::None;
};
struct EventTrackMapMaterialChange {
  engine::Ref<engine::Material> Material;
};

// The component of the scene behind the podium. Shows the podium and the ground that the events
// above request.
class TrackMap : public engine::Component {
 public:
  void OnCreated() override;

 private:
  void ChangePodium(const EventTrackMapPodiumChange& change);
  void ChangeMaterial(const EventTrackMapMaterialChange& change);

  engine::Ref<engine::SceneObject> podiumTeam, podiumThreeAndOther;
  engine::Ref<engine::MeshRenderer> sceneRenderer;

  BOOST_DESCRIBE_CLASS(TrackMap, (Component), (), (),
                       (podiumTeam, podiumThreeAndOther, sceneRenderer))
};

}  // namespace racer::race
