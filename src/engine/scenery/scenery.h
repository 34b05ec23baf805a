#pragma once

#include "engine/render/mesh_renderer.h"
#include "engine/scenery/layout.h"
#include "engine/task/task.h"

class btCollisionShape;

namespace racer::engine {

// The world around a race: the track's surface, the ground, the pieces of a theme, its light and
// sky. The object should stand at the origin without a turn, as the track's line does.
class Scenery : public Component {
 public:
  std::string theme = "Farm";
  int seed = 1;      // the same seed gives the same scenery
  float width = 12;  // of the track, in metres

  // Builds all of it along the line, solid where athletes run; what was there goes. The surface
  // runs on a little before the start and beyond the end, or closes where these are near each
  // other. Most of the work is done on a worker, which asks the line.
  Task<> Build(TrackLine line, float length);
  bool IsRound() const { return isRound; }
  // Sets a model across the track, such as "StartArch". It was made for a width of 12 m.
  SceneObject& PlaceAcross(std::string_view model, float distance);

  const Ref<MeshRenderer>& GetTrack() const { return track; }

 private:
  struct Surface {
    MeshData mesh;
    std::shared_ptr<btCollisionShape> shape;
  };
  struct Plan {
    TrackLine line;  // with straight ends
    bool isRound = false;
    Surface track, ground;
    std::vector<PlacedPiece> pieces;
  };
  static Plan MakePlan(const Theme& look, const TrackLine& line, float length, float width,
                       std::uint32_t seed);
  MeshRenderer& ShowSurface(const char* name, Surface surface);
  void ShowSky(const Theme& look, const TrackPoint& start);
  void ShowPiece(const PlacedPiece& piece);
  void Clear();

  TrackLine line;
  bool isRound = false;
  Ref<MeshRenderer> track;
  std::vector<Ref<SceneObject>> objects;
  std::vector<Ref<Object>> assets;  // made for this one alone

  BOOST_DESCRIBE_CLASS(Scenery, (Component), (theme, seed, width), (), ())

 public:
  ~Scenery() override;
};

}  // namespace racer::engine
