#include "engine/ui/graphic_mesh.h"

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

// A quad that is larger than its box by the reach; the shader knows the box from `shape`.
std::array<GraphicVertex, 4> MakeBoxCorners(const Rect& place, float reach, Vector4 shape,
                                            const Color& top, const Color& bottom,
                                            GraphicKind kind) {
  const Rect area{place.x - reach, place.y - reach, place.width + 2 * reach,
                  place.height + 2 * reach};
  auto corners = MakeCorners(area, top, bottom, kind);
  const Vector2 half(area.width / 2, area.height / 2);
  SetCoordinates(corners, {-half.x, -half.y, half.x, half.y});
  for (GraphicVertex& corner : corners) corner.shape = shape;
  return corners;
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

void GraphicMesh::AddBox(const Rect& place, float radius, const Color& top, const Color& bottom,
                         float width) {
  if (place.width <= 0 || place.height <= 0) return;
  const Vector2 half(place.width / 2, place.height / 2);
  const float roundness = std::clamp(radius, 0.0f, std::min(half.x, half.y));
  AddQuad(MakeBoxCorners(place, Rim, {half, roundness, width}, top, bottom, GraphicKind::Box));
}

void GraphicMesh::AddShadow(const Rect& place, float radius, float blur, const Color& color) {
  if (place.width <= 0 || place.height <= 0) return;
  const Vector2 half(place.width / 2, place.height / 2);
  const float roundness = std::clamp(radius, 0.0f, std::min(half.x, half.y));
  const float deviation = std::max(blur / 2, 0.5f);
  AddQuad(MakeBoxCorners(place, 3 * deviation, {half, roundness, deviation}, color, color,
                         GraphicKind::Shadow));
}

}  // namespace racer::engine
