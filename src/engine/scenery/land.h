#pragma once

#include "engine/render/mesh.h"
#include "engine/scenery/layout.h"

namespace racer::engine {

// The ground around a track: it follows the heights of the track and reaches to the horizon. Pure
// geometry, for client and server.
class Land {
 public:
  // The track runs between two distances along the line.
  Land(const TrackLine& line, float from, float to, float width);

  float GetHeight(float x, float z) const;
  // With patches of other colours beside the track; the same seed gives the same patches.
  MeshData MakeMesh(const Theme::Ground& look, std::uint32_t seed) const;

 private:
  struct Near {
    float height, distance;  // of the track around a point
  };
  Near FindTrack(float x, float z) const;
  void AddPatch(MeshData& mesh, Vector2 center, Vector2 size, const Color& color) const;

  std::vector<Vector3> track;
  float width;
  std::vector<float> columns, rows;  // x and z of the grid
  std::vector<Near> points;          // of each crossing, row by row
};

}  // namespace racer::engine
