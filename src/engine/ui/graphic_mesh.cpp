/*
 * Builds the quads of one graphic on the CPU, in local units. A caller first gets a texture's
 * number from UseTexture and passes it to AddPicture or AddGlyph, which go through AddTextured to
 * fill four corners and append them with AddQuad. The numbers index this mesh's own texture list,
 * so Clear makes them void together with the vertices.
 */
#include "engine/ui/graphic_mesh.h"

namespace racer::engine {
namespace {

// Counterclockwise from the lower left, the order that AddQuad expects of its corners.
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
  // A texture that is already listed keeps its number, so quads that share it add no second entry.
  const auto found = std::ranges::find(textures, texture);
  if (found != textures.end()) return static_cast<int>(found - textures.begin());
  textures.push_back(texture);
  return static_cast<int>(textures.size() - 1);
}

void GraphicMesh::AddQuad(const std::array<GraphicVertex, 4>& corners) {
  vertices.insert(vertices.end(), corners.begin(), corners.end());
}

// The number must come from UseTexture since the last Clear; it is not checked.
GraphicKind GraphicMesh::GetPictureKind(int texture) const {
  const bool isCameraPicture = textures[texture]->GetFormat() == PixelFormat::CameraRgba8;
  return isCameraPicture ? GraphicKind::CameraPicture : GraphicKind::Picture;
}

void GraphicMesh::AddPicture(const Rect& place, Vector4 coordinates, int texture, const Color& top,
                             const Color& bottom) {
  AddTextured(place, coordinates, texture, top, bottom, GetPictureKind(texture));
}

void GraphicMesh::AddTextured(const Rect& place, Vector4 coordinates, int texture, const Color& top,
                              const Color& bottom, GraphicKind kind) {
  auto corners = MakeCorners(place, top, bottom, kind);
  SetCoordinates(corners, coordinates);
  for (GraphicVertex& corner : corners) corner.texture = static_cast<std::uint8_t>(texture);
  AddQuad(corners);
}

void GraphicMesh::AddGlyph(const Rect& place, Vector4 coordinates, int texture, const Color& top,
                           const Color& bottom, float growth, float softness) {
  AddTextured(place, coordinates, texture, top, bottom, GraphicKind::Glyph);
  const Vector2 pixels = textures[texture]->GetSize();
  // AddTextured has just appended exactly four vertices, so these are the glyph's corners. The
  // fragment shader reads growth, softness and texture size from `shape` in this order.
  for (auto corner = vertices.end() - 4; corner != vertices.end(); ++corner) {
    corner->shape = {growth, softness, pixels};
  }
}

}  // namespace racer::engine
