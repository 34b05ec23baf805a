/*
 * Computes where a theme's models stand along a track, from a seed. PlaceScenery first sets the
 * regular edge models, then scatters each piece of the kit on both sides. Scattered pieces without
 * a height range must claim a free spot on the ground, so earlier pieces in the kit take
 * precedence over later ones. Edge models and raised pieces neither claim spots nor respect them.
 */
#include "engine/scenery/layout.h"

#include <cmath>

namespace racer::engine {
namespace {

class Layout {
 public:
  Layout(const TrackLine& line, float length, float width)
      : line(line), length(length), width(width) {
    for (float distance = 0; distance <= length; distance += 5) {
      track.push_back(line(distance).position);
    }
  }

  void PlaceEdge(const ThemeEdge& edge) {
    // Starts half a step in: length 10 and a step of 4 give distances 2 and 6. The step must be
    // above 0 for the loop to end.
    for (float distance = edge.every / 2; distance < length; distance += edge.every) {
      for (const int side : {-1, 1}) {
        placed.push_back(
            Put(edge.model, distance, side, width / 2 + edge.offset, FaceTrack(distance, side), 1));
      }
    }
  }

  void Scatter(const Theme::Piece& piece, int side, SeededRandom random) {
    const int count = std::max(0, static_cast<int>(std::lround(length / 100 * piece.per100)));
    for (int i = 0; i < count; ++i) {
      // Each piece gets its own slot and stays within its middle 70%. With 5 pieces on length 250,
      // the first lies between 7.5 and 42.5, the second from 57.5 on.
      const double distance = (i + 0.15 + 0.7 * random.Next()) / count * length;
      const double away = piece.from + (piece.to - piece.from) * random.Next();
      const double scale = piece.scale.x + (piece.scale.y - piece.scale.x) * random.Next();
      // Both are drawn even if unused, so that each piece consumes five numbers and a dropped one
      // does not change the next.
      const double turn = random.Next(), rise = random.Next();
      const double radius = piece.radius * scale;
      const bool isClear = piece.turn == Theme::Turn::random || piece.from > 2.5f;
      const double offset = width / 2 + away + (isClear ? radius * 0.5 : 0);
      PlacedPiece put = Put(piece.model, distance, side, offset,
                            GetYaw(piece, distance, side, turn), static_cast<float>(scale));
      if (piece.up) {
        put.rise = Lerp(piece.up->x, piece.up->y, static_cast<float>(rise));
      } else if (!Claim(put.position, radius, std::min(offset, width / 2 + radius))) {
        continue;
      }
      placed.push_back(std::move(put));
    }
  }

  std::vector<PlacedPiece> placed;

 private:
  struct Spot {
    Vector3 center;
    double radius;
  };

  static double GetPlanarDistance(Vector3 a, Vector3 b) { return std::hypot(a.x - b.x, a.z - b.z); }
  static float ToDegrees(Vector2 direction) {
    // 0 degrees points along z and 90 along x, hence x as the first argument.
    return std::atan2(direction.x, direction.y) * 180 / Pi;
  }

  PlacedPiece Put(const std::string& model, double distance, int side, double offset, float yaw,
                  float scale) const {
    const TrackPoint point = line(static_cast<float>(distance));
    return {model, point.Beside(static_cast<float>(side * offset)), 0, yaw, scale};
  }
  float FaceTrack(double distance, int side) const {
    // Turns the right vector toward the middle: with forward along z, a model on the right gets
    // -90 degrees.
    return ToDegrees(line(static_cast<float>(distance)).GetRight() * static_cast<float>(-side));
  }
  float GetYaw(const Theme::Piece& piece, double distance, int side, double turn) const {
    if (piece.turn == Theme::Turn::track) return FaceTrack(distance, side);
    if (piece.turn == Theme::Turn::random) return static_cast<float>(turn * 360);
    return ToDegrees(line(static_cast<float>(distance)).forward) + 180;  // toward the runners
  }

  // Reserves a place. Returns false if it is taken, or closer to any part of the track than
  // `fromTrack`.
  bool Claim(Vector3 center, double radius, double fromTrack) {
    constexpr double Rounding = 0.3;  // tolerance; models in bends are a bit closer to the track
    const bool isTaken = std::ranges::any_of(taken, [&](const Spot& spot) {
      // Allows some overlap: two spots of radius 1 need a distance of 1.44 instead of 2.
      return GetPlanarDistance(spot.center, center) < (spot.radius + radius) * 0.72;
    });
    const bool isOnTrack = std::ranges::any_of(track, [&](const Vector3& point) {
      return GetPlanarDistance(point, center) < fromTrack - Rounding;
    });
    if (isTaken || isOnTrack) return false;
    // Only accepted pieces are stored, so a rejected one does not block others.
    taken.push_back({center, radius});
    return true;
  }

  const TrackLine& line;
  float length, width;
  std::vector<Vector3> track;
  std::vector<Spot> taken;
};

}  // namespace

double SeededRandom::Next() {
  // The step is odd and the sum wraps at 32 bits, so the state takes every value once before it
  // repeats.
  state += 0x6d2b79f5;
  std::uint32_t mixed = (state ^ (state >> 15)) * (state | 1);
  mixed ^= mixed + (mixed ^ (mixed >> 7)) * (mixed | 61);
  // Dividing by 2 to the power of 32 keeps the result below 1.
  return (mixed ^ (mixed >> 14)) / 4294967296.0;
}

std::vector<PlacedPiece> PlaceScenery(const Theme& theme, const TrackLine& line, float length,
                                      float width, std::uint32_t seed) {
  Layout layout(line, length, width);
  if (theme.edge) layout.PlaceEdge(*theme.edge);
  std::uint32_t number = 0;
  for (const Theme::Piece& piece : theme.kit) {
    for (const int side : {-1, 1}) {
      // Each piece and side has its own sequence: seed 1 and the second piece give 7950 on the
      // left and 7951 on the right. Reordering the kit therefore changes the scenery.
      layout.Scatter(piece, side, SeededRandom(seed * 7919 + number * 31 + (side > 0)));
    }
    ++number;
  }
  // A member of a local object is not moved implicitly; without std::move, the list would be
  // copied.
  return std::move(layout.placed);
}

}  // namespace racer::engine
