#pragma once

#include "engine/render/mesh_renderer.h"
#include "engine/scenery/layout.h"
#include "engine/task/task.h"

class btCollisionShape;

namespace racer::engine {

// The world around a race: track, ground, and the models, light and sky of a theme. Its object must
// be at the origin without rotation, because the track's line is in world space.
class Scenery : public Component {
 public:
  std::string theme = "Farm";
  int seed = 1;      // the same seed gives the same scenery
  float width = 12;  // of the track, in meters

  // Builds everything along the line and removes what was there. Track and ground are solid. The
  // track extends a little beyond start and end, or forms a loop if these are close to each other.
  // Most of the work is done on a worker thread, which also calls `line`.
  Task<> Build(TrackLine line, float length);
  bool IsRound() const { return isRound; }
  // Places a model across the track, such as "StartArch", and stretches it from 12 m to the track's
  // width.
  SceneObject& PlaceAcross(std::string_view model, float distance);

  const Ref<MeshRenderer>& GetTrack() const { return track; }

 private:
  struct Surface {
    MeshData mesh;
    std::shared_ptr<btCollisionShape> shape;
  };
  struct Plan {
    TrackLine line;  // extended by straight ends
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
  std::vector<Ref<Object>> assets;  // made for this component, which destroys them

  BOOST_DESCRIBE_CLASS(Scenery, (Component), (theme, seed, width), (), ())

 public:
  ~Scenery() override;
};

}  // namespace racer::engine
