#include "engine/ui/sprite_mesh.h"

#include <cmath>

#include "engine/render/render_texture.h"

namespace racer::engine {
namespace {

constexpr int MostTiles = 4096;

class SpriteFiller {
 public:
  SpriteFiller(GraphicMesh& mesh, const Sprite& sprite, const Color& color)
      : mesh(mesh), texture(mesh.UseTexture(sprite.GetTexture())), color(color) {
    const bool isPicture = dynamic_cast<const RenderTexture*>(sprite.GetTexture().Get());
    kind = isPicture ? GraphicKind::CameraPicture : GraphicKind::Picture;
  }

  void Add(const Rect& place, Vector4 coordinates) const {
    if (place.width <= 0 || place.height <= 0) return;
    mesh.AddPicture(place, coordinates, texture, color, color, kind);
  }

 private:
  GraphicMesh& mesh;
  int texture;
  Color color;
  GraphicKind kind;
};

void AddSlices(const SpriteFiller& filler, const Sprite& sprite, const Rect& place, float unit) {
  // Borders that do not fit shrink together.
  const Vector4 border = sprite.GetBorder(), whole = sprite.GetCoordinates();
  const Vector2 borders = Vector2(border.x + border.z, border.y + border.w) * unit;
  const float scale = std::min({1.0f, borders.x > 0 ? place.width / borders.x : 1,
                                borders.y > 0 ? place.height / borders.y : 1}) *
                      unit;
  const Vector2 pixel((whole.z - whole.x) / sprite.GetPart().width,
                      (whole.w - whole.y) / sprite.GetPart().height);
  const float xs[] = {place.x, place.x + border.x * scale, place.x + place.width - border.z * scale,
                      place.x + place.width};
  const float ys[] = {place.y, place.y + border.y * scale,
                      place.y + place.height - border.w * scale, place.y + place.height};
  const float us[] = {whole.x, whole.x + border.x * pixel.x, whole.z - border.z * pixel.x, whole.z};
  const float vs[] = {whole.y, whole.y + border.y * pixel.y, whole.w - border.w * pixel.y, whole.w};
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      filler.Add({xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]},
                 {us[column], vs[row], us[column + 1], vs[row + 1]});
    }
  }
}

void AddTiles(const SpriteFiller& filler, const Sprite& sprite, const Rect& place, float unit) {
  const Vector4 whole = sprite.GetCoordinates();
  Vector2 tile = sprite.GetNativeSize() * unit;
  const float count = std::ceil(place.width / tile.x) * std::ceil(place.height / tile.y);
  if (!(count <= MostTiles)) tile = {place.width, place.height};
  for (float y = 0; y < place.height; y += tile.y) {
    for (float x = 0; x < place.width; x += tile.x) {
      const Vector2 shown = glm::min(tile, Vector2(place.width - x, place.height - y));
      filler.Add({place.x + x, place.y + y, shown.x, shown.y},
                 {whole.x, whole.y, whole.x + (whole.z - whole.x) * shown.x / tile.x,
                  whole.y + (whole.w - whole.y) * shown.y / tile.y});
    }
  }
}

}  // namespace

void AddSprite(GraphicMesh& mesh, const Sprite& sprite, const Rect& place, SpriteFit fit,
               const Color& color, float unit) {
  if (!sprite.GetTexture()) return;
  const SpriteFiller filler(mesh, sprite, color);
  if (fit == SpriteFit::Sliced && sprite.GetBorder() != Vector4(0)) {
    AddSlices(filler, sprite, place, unit);
  } else if (fit == SpriteFit::Tiled) {
    AddTiles(filler, sprite, place, unit);
  } else {
    filler.Add(place, sprite.GetCoordinates());
  }
}

}  // namespace racer::engine
