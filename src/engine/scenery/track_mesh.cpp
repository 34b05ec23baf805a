/*
 * Builds the track by moving a cross-section along the line. GetStripes describes the
 * cross-section once, MakeTrackMesh cuts the distance into short sections, and each stripe of a
 * section becomes one quad in the color that GetColor picks. Quads share no vertices, which keeps
 * edges between colors and at the kerbs sharp.
 */
#include "engine/scenery/track_mesh.h"

#include <cmath>

namespace racer::engine {
namespace {

constexpr float Step = 2;  // in meters; bands, dashes and kerbs change color at its multiples

// A stripe along the track. `from` and `to` are distances from the middle, each with its height.
struct Stripe {
  // Equal distances with different heights make an upright wall, as at the kerbs.
  float from, to;
  float fromHeight, toHeight;
  enum Kind { Surface, Line, Dashes, Kerb } kind;
};

std::vector<Stripe> GetStripes(const Theme::Track& look, float width) {
  constexpr float LineToEdge = 0.3f, KerbHeight = 0.05f, KerbDepth = 1;
  const float half = width / 2, edge = half - LineToEdge, edgeLine = look.lineWidth * 0.65f;
  std::vector<Stripe> stripes;
  // The left edge of the next stripe. Each stripe starts where the last one ended, so lines must
  // be added from left to right to leave no gap or overlap.
  float at = -half;
  const auto add = [&](float to, Stripe::Kind kind) {
    stripes.push_back({at, to, 0, 0, kind});
    at = to;
  };
  const auto addLine = [&](float center, float halfWidth, Stripe::Kind kind) {
    add(center - halfWidth, Stripe::Surface);
    add(center + halfWidth, kind);
  };
  addLine(-edge, edgeLine, Stripe::Line);
  for (int lane = 1; lane < look.lanes; ++lane) {
    // A width of 12 with 4 lanes gives centers at -3, 0 and 3; a single lane gets no dashes.
    const float center = -half + width * static_cast<float>(lane) / static_cast<float>(look.lanes);
    addLine(center, look.lineWidth / 2, Stripe::Dashes);
  }
  addLine(edge, edgeLine, Stripe::Line);
  add(half, Stripe::Surface);
  const float outside = half + look.kerbWidth;
  // The left kerb mirrors the right one, but its stripes also run from left to right. This order
  // decides which way the normals of the walls point in AddQuad.
  stripes.insert(stripes.end(), {{half, half, 0, KerbHeight, Stripe::Kerb},
                                 {half, outside, KerbHeight, KerbHeight, Stripe::Kerb},
                                 {outside, outside, KerbHeight, -KerbDepth, Stripe::Kerb},
                                 {-outside, -outside, -KerbDepth, KerbHeight, Stripe::Kerb},
                                 {-outside, -half, KerbHeight, KerbHeight, Stripe::Kerb},
                                 {-half, -half, KerbHeight, 0, Stripe::Kerb}});
  return stripes;
}

const Color& GetColor(const Theme::Track& look, Stripe::Kind kind, float distance) {
  constexpr float DashRound = 6, DashLength = 4;
  const auto isOdd = [&](float step) {
    // Rounding down keeps the pattern regular before the start: with a step of 10, distance 5
    // gives 0 and -5 gives -1, which is odd. A plain cast would give 0 for both.
    return static_cast<int>(std::floor(distance / step)) % 2 != 0;
  };
  // The remainder is never negative: -1 gives 5, which is in the gap between dashes, and 9 gives
  // 3, which is on a dash.
  const float round = distance - std::floor(distance / DashRound) * DashRound;
  if (kind == Stripe::Kerb) return look.kerb.at(isOdd(look.kerbStep));
  const bool isLine = kind == Stripe::Line || (kind == Stripe::Dashes && round < DashLength);
  return isLine ? look.line : look.surface.at(isOdd(look.band));
}

void AddQuad(MeshData& mesh, const std::array<Vector3, 4>& corners, const Color& color) {
  const Vector3 normal = Normalize(glm::cross(corners[2] - corners[0], corners[1] - corners[0]));
  const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
  for (const Vector3& corner : corners) {
    mesh.vertices.push_back({.position = corner, .normal = normal, .color = color});
  }
  // Corners 0 and 1 are near, 2 and 3 far. Both triangles share the diagonal from 1 to 2 and have
  // the same winding, which matches the normal.
  for (const std::uint32_t corner : {0, 2, 1, 1, 2, 3}) mesh.parts[0].push_back(first + corner);
}

}  // namespace

MeshData MakeTrackMesh(const Theme::Track& look, const TrackLine& line, float from, float to,
                       float width) {
  MeshData mesh;
  mesh.parts.resize(1);
  const std::vector<Stripe> stripes = GetStripes(look, width);
  for (float start = from; start < to;) {
    // Ends at the next multiple of Step: 3 leads to 4, and -40 to -38. The small addend prevents a
    // sliver when rounding leaves start just below a multiple, so 3.9999 leads to 6. The last
    // section may be shorter.
    const float end = std::min(to, (std::floor(start / Step + 0.001f) + 1) * Step);
    const TrackPoint near = line(start), far = line(end);
    // Colors are chosen at the middle, away from the boundaries where rounding could pick the
    // neighbor's color.
    const float middle = (start + end) / 2;
    for (const Stripe& stripe : stripes) {
      const auto place = [](const TrackPoint& point, float way, float height) {
        return point.Beside(way) + Vector3(0, height, 0);
      };
      AddQuad(mesh,
              {place(near, stripe.from, stripe.fromHeight), place(near, stripe.to, stripe.toHeight),
               place(far, stripe.from, stripe.fromHeight), place(far, stripe.to, stripe.toHeight)},
              GetColor(look, stripe.kind, middle));
    }
    start = end;
  }
  return mesh;
}

}  // namespace racer::engine
