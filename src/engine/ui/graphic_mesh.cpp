#include "engine/ui/graphic_mesh.h"

#include "engine/ui/graphic_shader.h"

namespace racer::engine {
namespace {

// Boxes reach this far over their edge, so that the soft rim of a pixel has room.
constexpr float Rim = 2;

enum Corner { LowerLeft, LowerRight, UpperRight, UpperLeft };

std::array<GraphicVertex, 4> MakeCorners(const Rect& place, const Color& top, const Color& bottom,
                                         GraphicKind kind) {
  std::array<GraphicVertex, 4> corners;
  corners[LowerLeft].position = {place.x, place.y, 0};
  corners[LowerRight].position = {place.x + place.width, place.y, 0};
  corners[UpperRight].position = {place.x + place.width, place.y + place.height, 0};
  corners[UpperLeft].position = {place.x, place.y + place.height, 0};
  corners[LowerLeft].color = corners[LowerRight].color = ToBytes(bottom);
  corners[UpperRight].color = corners[UpperLeft].color = ToBytes(top);
  for (GraphicVertex& corner : corners) corner.kind = kind;
  return corners;
}

void SetCoordinates(std::array<GraphicVertex, 4>& corners, Vector4 coordinates) {
  corners[LowerLeft].coordinate = {coordinates.x, coordinates.y};
  corners[LowerRight].coordinate = {coordinates.z, coordinates.y};
  corners[UpperRight].coordinate = {coordinates.z, coordinates.w};
  corners[UpperLeft].coordinate = {coordinates.x, coordinates.w};
}

std::uint8_t ToStep(float value) {
  return static_cast<std::uint8_t>(std::clamp(value + 0.5f, 0.0f, 255.0f));
}

}  // namespace

std::array<std::uint8_t, 4> ToBytes(const Color& color) {
  const auto byte = [](float part) {
    return static_cast<std::uint8_t>(Clamp01(part) * 255 + 0.5f);
  };
  return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

void GraphicMesh::Clear() {
  vertices.clear();
  textures.clear();
}

int GraphicMesh::UseTexture(const Ref<Texture>& texture) {
  const auto found = std::find(textures.begin(), textures.end(), texture);
  if (found != textures.end()) return static_cast<int>(found - textures.begin());
  textures.push_back(texture);
  return static_cast<int>(textures.size() - 1);
}

void GraphicMesh::AddQuad(const std::array<GraphicVertex, 4>& corners) {
  vertices.insert(vertices.end(), corners.begin(), corners.end());
}

void GraphicMesh::AddPicture(const Rect& place, Vector4 coordinates, int texture, const Color& top,
                             const Color& bottom, GraphicKind kind) {
  auto corners = MakeCorners(place, top, bottom, kind);
  SetCoordinates(corners, coordinates);
  for (GraphicVertex& corner : corners) corner.texture = static_cast<std::uint8_t>(texture);
  AddQuad(corners);
}

void GraphicMesh::AddGlyph(const Rect& place, Vector4 coordinates, int texture, const Color& top,
                           const Color& bottom, float growth, float softness) {
  AddPicture(place, coordinates, texture, top, bottom, GraphicKind::Glyph);
  const Vector2 pixels = textures[texture]->GetSize();
  for (auto corner = vertices.end() - 4; corner != vertices.end(); ++corner) {
    corner->shape = {growth, softness, pixels};
  }
}

struct GraphicMesh::Rounding {
  GraphicKind kind = GraphicKind::Box;
  float reach = Rim;  // how far the quads go over the box's edge
  float detail = 0;   // the width of an outline, the deviation of a shadow
  std::uint8_t texture = 0, hole = 0;
};

// The shader finds the edge from the place in the box. Corners of different radii need a quad for
// each quarter.
void GraphicMesh::AddRounded(const Rect& place, Vector4 radii, const Color& top,
                             const Color& bottom, const Rounding& rounding) {
  if (place.width <= 0 || place.height <= 0 || (top.a <= 0 && bottom.a <= 0)) return;
  const Vector2 half(place.width / 2, place.height / 2), outer = half + rounding.reach;
  const Vector3 center(place.Center(), 0);
  const auto add = [&](Vector2 low, Vector2 high, float radius) {
    const auto tone = [&](float y) { return Lerp(bottom, top, (y / half.y + 1) / 2); };
    auto corners = MakeCorners({low.x, low.y, high.x - low.x, high.y - low.y}, tone(high.y),
                               tone(low.y), rounding.kind);
    for (GraphicVertex& corner : corners) {
      corner.coordinate = Vector2(corner.position);
      corner.position += center;
      corner.shape = {half, std::clamp(radius, 0.0f, std::min(half.x, half.y)), rounding.detail};
      corner.texture = rounding.texture;
      corner.hole = rounding.hole;
    }
    AddQuad(corners);
  };
  if (radii == Vector4(radii.x)) return add(-outer, outer, radii.x);
  add({-outer.x, 0}, {0, outer.y}, radii.x);
  add({0, 0}, outer, radii.y);
  add({0, -outer.y}, {outer.x, 0}, radii.z);
  add(-outer, {0, 0}, radii.w);
}

void GraphicMesh::AddBox(const Rect& place, Vector4 radii, const Color& top, const Color& bottom,
                         float width) {
  AddRounded(place, radii, top, bottom, {.detail = width});
}

void GraphicMesh::AddEdge(const Rect& place, Vector4 radii, const Color& color, float border,
                          float lip) {
  AddRounded(place, radii, color, color,
             {.texture = ToStep(border * GraphicShader::HoleSteps),
              .hole = ToStep(lip * GraphicShader::HoleSteps)});
}

void GraphicMesh::AddShadow(const Rect& place, Vector4 radii, float fall, float blur,
                            const Color& color) {
  const float deviation = std::max(blur / 2, 0.5f);
  const float step = (fall + GraphicShader::HighestShadow) * GraphicShader::FallSteps;
  AddRounded({place.x, place.y - fall, place.width, place.height}, radii, color, color,
             {.kind = GraphicKind::Shadow,
              .reach = 3 * deviation,
              .detail = deviation,
              .texture = ToStep(step)});
}

}  // namespace racer::engine
