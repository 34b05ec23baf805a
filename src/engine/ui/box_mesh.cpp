#include "engine/ui/graphic_mesh.h"
#include "engine/ui/graphic_shader.h"

// Rounded boxes, their edges and shadows. A small box is a single quad, whose rounded edge the
// shader computes. Large boxes are split, so that the GPU skips empty pixels and does little work
// for plain color.
namespace racer::engine {
namespace {

// Quads extend by Rim beyond an edge, for its anti-aliased pixels. Pixels that are at least SoftRim
// inside the edge are fully covered.
constexpr float Rim = 2, SoftRim = 4;
// Boxes up to this area are not split.
constexpr float SmallArea = 30'000;

std::uint8_t ToStep(float value) {
  return static_cast<std::uint8_t>(std::clamp(value + 0.5f, 0.0f, 255.0f));
}

// Returns how far a rectangle must be from the sides to fit between the rounded corners.
float GetCornerRoom(float radius) { return 0.293f * std::max(radius, 0.0f) + SoftRim; }

class BoxMesh {
 public:
  BoxMesh(GraphicMesh& mesh, const Rect& place, const Color& top, const Color& bottom)
      : mesh(mesh),
        center(place.Center(), 0),
        half(place.width / 2, place.height / 2),
        top(top),
        bottom(bottom) {}

  GraphicKind kind = GraphicKind::Box;
  float detail = 0;  // width of an outline, or standard deviation of a shadow
  std::uint8_t texture = 0, lip = 0;

  void AddWhole(float reach, Vector4 radii) {
    const Vector2 outer = half + reach;
    if (radii == Vector4(radii.x)) return Add(-outer, outer, radii.x);
    // Adds a quad for each quarter, because a quad can have only one radius.
    Add({-outer.x, 0}, {0, outer.y}, radii.x);
    Add({0, 0}, outer, radii.y);
    Add({0, -outer.y}, {outer.x, 0}, radii.z);
    Add(-outer, {0, 0}, radii.w);
  }

  // Adds nine parts. The middle one, `room` away from the left, bottom, right and top, has a plain
  // color or is left out.
  void AddParts(float reach, float radius, Vector4 room, bool isHollow) {
    const float xs[] = {-half.x - reach, -half.x + room.x, half.x - room.z, half.x + reach};
    const float ys[] = {-half.y - reach, -half.y + room.y, half.y - room.w, half.y + reach};
    const bool isSmall = half.x * half.y * 4 <= SmallArea;
    if (isSmall || xs[2] <= xs[1] || ys[2] <= ys[1]) return AddWhole(reach, Vector4(radius));
    for (int y = 0; y < 3; ++y) {
      for (int x = 0; x < 3; ++x) {
        const bool isMiddle = x == 1 && y == 1;
        if (isMiddle && isHollow) continue;
        const GraphicKind own = std::exchange(kind, isMiddle ? GraphicKind::Plain : kind);
        Add({xs[x], ys[y]}, {xs[x + 1], ys[y + 1]}, radius);
        kind = own;
      }
    }
  }

  // Adds an outline as a chain of quads.
  void AddOutline(float radius, float width) {
    const float inner = std::max(radius - width - Rim, 0.0f), straight = radius + Rim;
    const int steps = std::clamp(static_cast<int>(radius / 40), 2, 24);
    const float turn = Pi / 2 / static_cast<float>(steps), outer = straight / std::cos(turn / 2);
    Vector2 corner = half - radius, along(1, 0), up(0, 1);
    for (int side = 0; side < 4; ++side) {
      for (int i = 0; i < steps; ++i) {
        const auto point = [&](int step, float distance) {
          const float angle = static_cast<float>(step) * turn;
          return corner + (along * std::cos(angle) + up * std::sin(angle)) * distance;
        };
        Add({point(i, inner), point(i, outer), point(i + 1, outer), point(i + 1, inner)}, radius);
      }
      const Vector2 next = corner - 2.0f * along * std::abs(glm::dot(corner, along));
      Add({corner + up * inner, corner + up * straight, next + up * straight, next + up * inner},
          radius);
      corner = next;
      along = std::exchange(up, -along);
    }
  }

 private:
  void Add(Vector2 low, Vector2 high, float radius) {
    Add({low, {high.x, low.y}, high, {low.x, high.y}}, radius);
  }

  void Add(const std::array<Vector2, 4>& points, float radius) {
    std::array<GraphicVertex, 4> corners;
    for (std::size_t i = 0; i < corners.size(); ++i) {
      GraphicVertex& corner = corners[i];
      corner.position = center + Vector3(points[i], 0);
      corner.coordinate = points[i];
      corner.shape = {half, std::clamp(radius, 0.0f, std::min(half.x, half.y)), detail};
      corner.color = ToBytes(Lerp(bottom, top, (points[i].y / half.y + 1) / 2));
      corner.kind = kind;
      corner.texture = texture;
      corner.lip = lip;
    }
    mesh.AddQuad(corners);
  }

  GraphicMesh& mesh;
  Vector3 center;
  Vector2 half;
  Color top, bottom;
};

bool IsVisible(const Rect& place, const Color& top, const Color& bottom) {
  return place.width > 0 && place.height > 0 && (top.a > 0 || bottom.a > 0);
}

}  // namespace

void GraphicMesh::AddBox(const Rect& place, Vector4 radii, const Color& top, const Color& bottom,
                         float width) {
  if (!IsVisible(place, top, bottom)) return;
  BoxMesh box(*this, place, top, bottom);
  box.detail = width;
  const float radius = std::clamp(radii.x, 0.0f, std::min(place.width, place.height) / 2);
  if (radii != Vector4(radii.x)) {
    box.AddWhole(Rim, radii);
  } else if (width > 0 && place.width * place.height > SmallArea) {
    box.AddOutline(radius, width);
  } else if (width > 0) {
    box.AddWhole(Rim, radii);
  } else {
    box.AddParts(Rim, radius, Vector4(GetCornerRoom(radius)), false);
  }
}

void GraphicMesh::AddEdge(const Rect& place, Vector4 radii, const Color& color, float border,
                          float lip) {
  if (!IsVisible(place, color, color)) return;
  BoxMesh box(*this, place, color, color);
  box.texture = ToStep(border * GraphicShader::EdgeSteps);
  box.lip = ToStep(lip * GraphicShader::EdgeSteps);
  if (radii != Vector4(radii.x)) return box.AddWhole(Rim, radii);
  const float radius = std::clamp(radii.x, 0.0f, std::min(place.width, place.height) / 2);
  Vector4 room(border + GetCornerRoom(radius - border));
  room.y += lip;
  box.AddParts(Rim, radius, room, true);
}

void GraphicMesh::AddShadow(const Rect& place, Vector4 radii, float fall, float blur,
                            const Color& color) {
  if (!IsVisible(place, color, color)) return;
  BoxMesh box(*this, {place.x, place.y - fall, place.width, place.height}, color, color);
  box.kind = GraphicKind::Shadow;
  box.detail = std::max(blur / 2, 0.5f);
  box.texture = ToStep((fall + GraphicShader::HighestShadow) * GraphicShader::FallSteps);
  const float reach = 3 * box.detail;
  if (radii != Vector4(radii.x)) return box.AddWhole(reach, radii);
  const float radius = std::clamp(radii.x, 0.0f, std::min(place.width, place.height) / 2);
  Vector4 room(GetCornerRoom(radius));
  room.y += fall;
  room.w -= fall;
  box.AddParts(reach, radius, room, true);
}

}  // namespace racer::engine
