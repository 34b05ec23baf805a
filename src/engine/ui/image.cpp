#include "engine/ui/image.h"

#include "engine/render/render_texture.h"

namespace racer::engine {

RACER_COMPONENT(Image);
RACER_COMPONENT(RawImage);

namespace {

// A sprite that would need more tiles than this is enlarged instead.
constexpr float MostTiles = 4096;

// A rectangle on the canvas and what of the texture it shows.
struct Piece {
  Rect place;
  Vector4 coordinates;

  // The part between two shares of each side.
  Piece Cut(Vector2 from, Vector2 to) const {
    const Vector2 low(coordinates.x, coordinates.y), high(coordinates.z, coordinates.w);
    const Vector2 start = glm::mix(low, high, from), end = glm::mix(low, high, to);
    return {{place.x + place.width * from.x, place.y + place.height * from.y,
             place.width * (to.x - from.x), place.height * (to.y - from.y)},
            {start, end}};
  }
};

// Puts pieces into a mesh, in one colour; without a texture they are plain.
class Painting {
 public:
  Painting(GraphicMesh& mesh, const Ref<Texture>& texture, const Color& color)
      : mesh(mesh), texture(texture ? mesh.UseTexture(texture) : -1), color(color) {}

  void Add(const Piece& piece) {
    if (piece.place.width <= 0 || piece.place.height <= 0) return;
    if (texture < 0) {
      mesh.AddBox(piece.place, 0, color, color);
    } else {
      mesh.AddPicture(piece.place, piece.coordinates, texture, color);
    }
  }

  // The triangle between three points in shares of the piece.
  void AddTriangle(const Piece& piece, const std::array<Vector2, 3>& points) {
    std::array<GraphicVertex, 4> corners;
    for (std::size_t i = 0; i < 4; ++i) {
      const Vector2 share = points[std::min<std::size_t>(i, 2)];
      GraphicVertex& corner = corners[i];
      corner.position = {piece.place.x + piece.place.width * share.x,
                         piece.place.y + piece.place.height * share.y, 0};
      corner.coordinate = piece.Cut(share, share).coordinates;
      corner.color = ToBytes(color);
      if (texture < 0) {
        // Anywhere far inside of a box.
        corner.kind = GraphicKind::Box;
        corner.coordinate = {0, 0};
        corner.shape = {1e4f, 1e4f, 0, 0};
      } else {
        corner.texture = static_cast<std::uint8_t>(texture);
      }
    }
    mesh.AddQuad(corners);
  }

 private:
  GraphicMesh& mesh;
  int texture;
  Color color;
};

// Where a ray from the middle of a unit square meets its edge; the angle runs from the top.
Vector2 MeetEdge(float turn) {
  const float angle = turn * 2 * Pi;
  const Vector2 direction(std::sin(angle), std::cos(angle));
  return 0.5f + direction * (0.5f / std::max(std::abs(direction.x), std::abs(direction.y)));
}

void FillRadial(Painting& painting, const Piece& whole, float amount, bool isBackward) {
  // The fan bends at the corners.
  constexpr std::array<float, 6> bends = {0, 0.125f, 0.375f, 0.625f, 0.875f, 1};
  for (std::size_t i = 0; i + 1 < bends.size() && bends[i] < amount; ++i) {
    std::array<Vector2, 3> points = {Vector2(0.5f), MeetEdge(bends[i]),
                                     MeetEdge(std::min(bends[i + 1], amount))};
    if (isBackward) {
      for (Vector2& point : points) point.x = 1 - point.x;
    }
    painting.AddTriangle(whole, points);
  }
}

void Fill(Painting& painting, const Piece& whole, FillWay way, float amount, bool isBackward) {
  if (way == FillWay::Radial) return FillRadial(painting, whole, amount, isBackward);
  const int axis = way == FillWay::Horizontal ? 0 : 1;
  Vector2 from(0), to(1);
  isBackward ? from[axis] = 1 - amount : to[axis] = amount;
  painting.Add(whole.Cut(from, to));
}

// Left, bottom, right, top of the border in shares of a length.
std::array<float, 4> GetCuts(float start, float end, float length) {
  // Too large borders shrink together.
  const float scale = std::min(1.0f, length / std::max(start + end, 1e-6f));
  return {0, start * scale / length, 1 - end * scale / length, 1};
}

void Slice(Painting& painting, const Piece& whole, Vector4 border, Vector2 pixels) {
  const auto placeX = GetCuts(border.x, border.z, whole.place.width);
  const auto placeY = GetCuts(border.y, border.w, whole.place.height);
  const auto pictureX = GetCuts(border.x, border.z, pixels.x);
  const auto pictureY = GetCuts(border.y, border.w, pixels.y);
  for (std::size_t y = 0; y < 3; ++y) {
    for (std::size_t x = 0; x < 3; ++x) {
      painting.Add(
          {whole.Cut({placeX[x], placeY[y]}, {placeX[x + 1], placeY[y + 1]}).place,
           whole.Cut({pictureX[x], pictureY[y]}, {pictureX[x + 1], pictureY[y + 1]}).coordinates});
    }
  }
}

void Tile(Painting& painting, const Piece& whole, Vector2 tile) {
  const Vector2 size(whole.place.width, whole.place.height);
  const float count = size.x / tile.x * (size.y / tile.y);
  if (count > MostTiles) tile *= std::sqrt(count / MostTiles);
  for (float y = 0; y < size.y; y += tile.y) {
    for (float x = 0; x < size.x; x += tile.x) {
      const Vector2 rest = glm::min((size - Vector2(x, y)) / tile, Vector2(1));
      const Piece one{{whole.place.x + x, whole.place.y + y, tile.x, tile.y}, whole.coordinates};
      painting.Add(one.Cut(Vector2(0), rest));
    }
  }
}

// The largest rectangle of the picture's proportions in the middle of the area.
Rect FitInside(const Rect& area, Vector2 picture) {
  const float scale = std::min(area.width / picture.x, area.height / picture.y);
  const Vector2 size = picture * scale, corner = area.Center() - size / 2.0f;
  return {corner.x, corner.y, size.x, size.y};
}

}  // namespace

void Image::SetSprite(Ref<Sprite> value) {
  if (sprite == value) return;
  sprite = std::move(value);
  opacity.clear();
  RedrawAndLayout();
}

void Image::SetNativeSize() {
  if (sprite) GetRect().SetSize(sprite->GetNativeSize());
}

WantedSize Image::GetWantedSize(Axis axis) const {
  if (!sprite) return {};
  return {.preferred = sprite->GetNativeSize()[static_cast<int>(axis)]};
}

Rect Image::GetPictureArea() const {
  const Rect area = GetRect().GetLocalRect();
  return sprite && keepsAspect ? FitInside(area, sprite->GetNativeSize()) : area;
}

void Image::Draw(GraphicMesh& mesh) {
  if (GetAlpha() <= 0) return;
  const bool hasPicture = sprite && sprite->GetTexture();
  const Piece whole{GetPictureArea(), hasPicture ? sprite->GetCoordinates() : Vector4(0)};
  if (whole.place.width <= 0 || whole.place.height <= 0) return;
  Painting painting(mesh, hasPicture ? sprite->GetTexture() : nullptr, GetColor());
  if (kind == ImageKind::Filled) {
    Fill(painting, whole, fillWay, Clamp01(fillAmount), fillsBackward);
  } else if (hasPicture && kind == ImageKind::Sliced) {
    Slice(painting, whole, sprite->GetBorder(), sprite->GetNativeSize());
  } else if (hasPicture && kind == ImageKind::Tiled) {
    Tile(painting, whole, sprite->GetNativeSize());
  } else {
    painting.Add(whole);
  }
}

bool Image::IsHit(Vector2 localPoint) const {
  if (hitThreshold <= 0 || !sprite || !sprite->GetTexture()) return true;
  const Rect area = GetPictureArea(), part = sprite->GetPart();
  if (!area.Contains(localPoint)) return false;
  const int width = static_cast<int>(part.width), height = static_cast<int>(part.height);
  if (opacity.empty()) {
    opacity = sprite->GetTexture()->ReadAlpha(static_cast<int>(part.x), static_cast<int>(part.y),
                                              width, height);
  }
  const int x = static_cast<int>((localPoint.x - area.x) / area.width * part.width);
  const int y = static_cast<int>((localPoint.y - area.y) / area.height * part.height);
  const std::size_t pixel = static_cast<std::size_t>(std::min(y, height - 1)) * width +
                            static_cast<std::size_t>(std::min(x, width - 1));
  return opacity[pixel] >= hitThreshold * 255;
}

void RawImage::SetTexture(Ref<Texture> value) {
  texture = std::move(value);
  Redraw();
}

void RawImage::SetPart(const Rect& value) {
  part = value;
  Redraw();
}

void RawImage::SetNativeSize() {
  if (texture) GetRect().SetSize(texture->GetSize() * Vector2(part.width, part.height));
}

void RawImage::Draw(GraphicMesh& mesh) {
  const Rect area = GetRect().GetLocalRect();
  if (!texture) return mesh.AddBox(area, 0, GetColor(), GetColor());
  const bool isCameraPicture = dynamic_cast<const RenderTexture*>(texture.Get());
  mesh.AddPicture(area, {part.x, part.y, part.x + part.width, part.y + part.height},
                  mesh.UseTexture(texture), GetColor(), GetColor(),
                  isCameraPicture ? GraphicKind::CameraPicture : GraphicKind::Picture);
}

}  // namespace racer::engine
