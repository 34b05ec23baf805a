#pragma once

#include "engine/render/mesh_renderer.h"
#include "engine/scenery/layout.h"

namespace racer::engine {

// The world around a race: the track's surface, the ground, the pieces of a theme, its light and
// sky. The object should stand at the origin without a turn, as the track's line does.
class Scenery : public Component {
 public:
  std::string theme = "Farm";
  int seed = 1;      // the same seed gives the same scenery
  float width = 12;  // of the track, in metres

  // Builds all of it along the line; what was there goes. The surface runs on a little before the
  // start and beyond the end, or closes where these are near each other.
  void Build(const TrackLine& line, float length);
  bool IsRound() const { return isRound; }
  // Sets a model across the track, such as "StartArch". It was made for a width of 12 m.
  SceneObject& PlaceAcross(std::string_view model, float distance);

  // What athletes run on: for colliders.
  const Ref<MeshRenderer>& GetTrack() const { return track; }
  const Ref<MeshRenderer>& GetGround() const { return ground; }

 private:
  MeshRenderer& ShowMesh(const char* name, MeshData data);
  void ShowSky(const Theme& look, const TrackPoint& start);
  void ShowPiece(const PlacedPiece& piece);
  void Clear();

  TrackLine line;
  bool isRound = false;
  Ref<MeshRenderer> track, ground;
  std::vector<Ref<SceneObject>> objects;
  std::vector<Ref<Object>> assets;  // made for this one alone

  BOOST_DESCRIBE_CLASS(Scenery, (Component), (theme, seed, width), (), ())

 public:
  ~Scenery() override;
};

}  // namespace racer::engine
