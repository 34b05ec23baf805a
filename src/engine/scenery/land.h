#pragma once

#include "engine/render/mesh.h"
#include "engine/scenery/layout.h"

namespace racer::engine {

// The ground around a track. It follows the height of the track and extends to the horizon. Pure
// geometry, for client and server.
class Land {
 public:
  // The track runs between the two distances along the line.
  Land(const TrackLine& line, float from, float to, float width);

  float GetHeight(float x, float z) const;
  // Adds patches of other colors beside the track. The same seed gives the same patches.
  MeshData MakeMesh(const Theme::Ground& look, std::uint32_t seed) const;

 private:
  struct Near {
    float height, distance;  // height of the ground and distance to the track
  };
  Near FindTrack(float x, float z) const;
  void AddPatch(MeshData& mesh, Vector2 center, Vector2 size, const Color& color) const;

  std::vector<Vector3> track;
  float width;
  std::vector<float> columns, rows;  // x and z of the grid
  std::vector<Near> points;          // at the crossings of the grid, row by row
};

}  // namespace racer::engine
