/*
 * Turns sprites and textures into quads and triangles for a GraphicMesh, and tests touches against
 * a sprite's alpha. Image::Draw finds the picture's area, pairs it with the sprite's coordinates
 * and passes this piece to the painter for its kind. IsHit uses the same area, so touches line up
 * with what a simple image shows. It caches the sprite's alpha, which SetSprite has to discard.
 */
#include "engine/ui/image.h"

#include "engine/ui/sprite_mesh.h"

namespace racer::engine {

RACER_COMPONENT(Image);
RACER_COMPONENT(RawImage);

namespace {

// Returns where a ray from the middle of a unit square meets its edge. `turn` is the ray's
// direction, as a fraction of a clockwise turn from the top.
Vector2 MeetEdge(float turn) {
  // Dividing by the larger component stretches the direction to the square's edge. A turn of 0.25
  // gives direction (1, 0) and the point (1, 0.5); 0.125 gives the corner (1, 1). The divisor
  // cannot be 0, as sine and cosine are never both 0.
  const float angle = turn * 2 * Pi;
  const Vector2 direction(std::sin(angle), std::cos(angle));
  return 0.5f + direction * (0.5f / std::max(std::abs(direction.x), std::abs(direction.y)));
}

void FillRadial(Painting& painting, const Piece& whole, float amount, bool isBackward) {
  // Corners of the square, as fractions of a turn.
  constexpr std::array<float, 6> bends = {0, 0.125f, 0.375f, 0.625f, 0.875f, 1};
  // Splitting at the corners keeps each triangle's outer side on one edge of the square. An amount
  // of 0.25 gives two triangles, from 0 to 0.125 and from 0.125 to 0.25; an amount of 0 gives
  // none.
  for (std::size_t i = 0; i + 1 < bends.size() && bends[i] < amount; ++i) {
    std::array<Vector2, 3> points = {Vector2(0.5f), MeetEdge(bends[i]),
                                     MeetEdge(std::min(bends[i + 1], amount))};
    // Mirrors the points left to right, so that the fill runs counterclockwise from the top.
    if (isBackward) {
      for (Vector2& point : points) point.x = 1 - point.x;
    }
    painting.AddTriangle(whole, points);
  }
}

void Fill(Painting& painting, const Piece& whole, FillDirection way, float amount,
          bool isBackward) {
  if (way == FillDirection::Radial) return FillRadial(painting, whole, amount, isBackward);
  const int axis = way == FillDirection::Horizontal ? 0 : 1;
  Vector2 from(0), to(1);
  // Moves only one end of the range. With an amount of 0.3, a backward fill keeps 0.7 to 1 and a
  // forward one 0 to 0.3.
  isBackward ? from[axis] = 1 - amount : to[axis] = amount;
  painting.Add(whole.Cut(from, to));
}

// Returns the largest rectangle with the picture's aspect ratio in the middle of the area.
Rect FitInside(const Rect& area, Vector2 picture) {
  // The smaller scale makes both sides fit. A 50 by 50 picture in a 200 by 100 area gets min(4, 2)
  // = 2, so it is 100 by 100 with 50 units free on the left and right.
  const float scale = std::min(area.width / picture.x, area.height / picture.y);
  const Vector2 size = picture * scale, corner = area.Center() - size / 2.0f;
  return {corner.x, corner.y, size.x, size.y};
}

}  // namespace

void Image::SetSprite(Ref<Sprite> value) {
  if (sprite == value) return;
  sprite = std::move(value);
  // The cached alpha belongs to the previous sprite; IsHit reads it again when it is empty.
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
  // Without a texture, Sliced and Tiled fall through to a plain rectangle, while Filled still
  // works on the color alone.
  const bool hasPicture = sprite && sprite->GetTexture();
  const Piece whole{GetPictureArea(), hasPicture ? sprite->GetCoordinates() : Vector4(0)};
  if (whole.place.width <= 0 || whole.place.height <= 0) return;
  Painting painting(mesh, hasPicture ? sprite->GetTexture() : nullptr, GetColor());
  if (kind == ImageKind::Filled) {
    // SetFillAmount stores values as given, so the range is enforced here.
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
  // An image that keeps its aspect can be smaller than its rectangle; the empty margins are no
  // hit.
  if (!area.Contains(localPoint)) return false;
  const int width = static_cast<int>(part.width), height = static_cast<int>(part.height);
  if (opacity.empty()) {
    opacity = sprite->GetTexture()->ReadAlpha(static_cast<int>(part.x), static_cast<int>(part.y),
                                              width, height);
  }
  const int x = static_cast<int>((localPoint.x - area.x) / area.width * part.width);
  const int y = static_cast<int>((localPoint.y - area.y) / area.height * part.height);
  // A point on the far edge would give an index equal to the width or height, so both are limited
  // to the last pixel.
  const std::size_t pixel = static_cast<std::size_t>(std::min(y, height - 1)) * width +
                            static_cast<std::size_t>(std::min(x, width - 1));
  // Alpha is stored as 0 to 255: with a threshold of 0.5 the limit is 127.5, so 128 is a hit and
  // 127 is not.
  return opacity[pixel] >= hitThreshold * 255;
}

void RawImage::SetTexture(Ref<Texture> value) {
  texture = std::move(value);
  Redraw();
}

void RawImage::SetNativeSize() {
  // `part` is in fractions of the texture: half the width of a 256 pixel texture gives 128.
  if (texture) GetRect().SetSize(texture->GetSize() * Vector2(part.width, part.height));
}

void RawImage::Draw(GraphicMesh& mesh) {
  const Rect area = GetRect().GetLocalRect();
  if (!texture) return mesh.AddBox(area, 0, GetColor(), GetColor());
  // AddPicture wants two opposite corners, so the size in `part` is added to its origin.
  mesh.AddPicture(area, {part.x, part.y, part.x + part.width, part.y + part.height},
                  mesh.UseTexture(texture), GetColor());
}

}  // namespace racer::engine
