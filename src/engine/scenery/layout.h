#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scenery/theme.h"

// Where the models of a theme are placed along a track. Pure geometry, for client and server.
namespace racer::engine {

// The middle of the track at some distance from its start.
struct TrackPoint {
  Vector3 position{0};
  Vector2 forward{0, 1};  // x and z, length 1

  Vector2 GetRight() const { return {forward.y, -forward.x}; }
  // Returns the point `way` meters beside the middle, to the right if positive.
  Vector3 Beside(float way) const {
    const Vector2 right = GetRight();
    return position + Vector3(right.x * way, 0, right.y * way);
  }
};
using TrackLine = std::function<TrackPoint(float distance)>;

// Evenly distributed numbers from 0 to 1, the same for a seed on every machine.
class SeededRandom {
 public:
  explicit SeededRandom(std::uint32_t seed) : state(seed) {}
  double Next();

 private:
  std::uint32_t state;
};

struct PlacedPiece {
  std::string model;
  Vector3 position{0};  // at the height of the track beside it
  float rise = 0;       // height above the ground
  float yaw = 0;        // degrees
  float scale = 1;
};

// Returns the models to place along the track. The same seed gives the same scenery.
std::vector<PlacedPiece> PlaceScenery(const Theme& theme, const TrackLine& line, float length,
                                      float width, std::uint32_t seed);

}  // namespace racer::engine
