/*
 * Splits a rectangle into pieces that pair a place with texture coordinates, and adds them to a
 * mesh. Slice and Tile work out the pieces with Piece::Cut and pass them to a Painting, which
 * draws plain color if its texture index is below 0.
 */
#include "engine/ui/sprite_mesh.h"

namespace racer::engine {
namespace {

// A sprite that would need more tiles than this is enlarged instead.
constexpr float MaxTiles = 4096;

// Returns where the first border, the middle and the last border begin and end, as fractions of the
// length.
std::array<float, 4> GetCuts(float start, float end, float length) {
  // Borders that are too large shrink in proportion.
  const float scale = std::min(1.0f, length / std::max(start + end, 1e-6f));
  // Borders of 20 on a length of 100 give 0, 0.2, 0.8, 1. On a length of 20 they shrink by half
  // and give 0, 0.5, 0.5, 1, so the middle is empty.
  return {0, start * scale / length, 1 - end * scale / length, 1};
}

}  // namespace

Piece Piece::Cut(Vector2 from, Vector2 to) const {
  const Vector2 low(coordinates.x, coordinates.y), high(coordinates.z, coordinates.w);
  // The coordinates hold the low corner in x and y and the high corner in z and w. Place and
  // picture are cut at the same fractions, so the scale of the picture stays the same.
  const Vector2 start = glm::mix(low, high, from), end = glm::mix(low, high, to);
  return {{place.x + place.width * from.x, place.y + place.height * from.y,
           place.width * (to.x - from.x), place.height * (to.y - from.y)},
          {start, end}};
}

void Painting::Add(const Piece& piece) {
  // Slice produces empty pieces where a border is 0 or the middle has vanished.
  if (piece.place.width <= 0 || piece.place.height <= 0) return;
  if (texture < 0) {
    mesh.AddBox(piece.place, 0, color, color);
  } else {
    mesh.AddPicture(piece.place, piece.coordinates, texture, color);
  }
}

void Painting::AddTriangle(const Piece& piece, const std::array<Vector2, 3>& points) {
  std::array<GraphicVertex, 4> corners;
  for (std::size_t i = 0; i < 4; ++i) {
    // The mesh takes quads, so the fourth corner repeats the third.
    const Vector2 share = points[std::min<std::size_t>(i, 2)];
    GraphicVertex& corner = corners[i];
    corner.position = {piece.place.x + piece.place.width * share.x,
                       piece.place.y + piece.place.height * share.y, 0};
    // Equal ends make Cut return the coordinates of a single point.
    corner.coordinate = piece.Cut(share, share).coordinates;
    corner.color = ToBytes(color);
    if (texture < 0) {
      // Without a texture, draws plain color, as in the middle of a huge box.
      corner.kind = GraphicKind::Box;
      corner.coordinate = {0, 0};
      corner.shape = {1e4f, 1e4f, 0, 0};
    } else {
      corner.kind = mesh.GetPictureKind(texture);
      corner.texture = static_cast<std::uint8_t>(texture);
    }
  }
  mesh.AddQuad(corners);
}

void Slice(Painting& painting, const Piece& whole, Vector4 border, Vector2 pixels) {
  const auto placeX = GetCuts(border.x, border.z, whole.place.width);
  const auto placeY = GetCuts(border.y, border.w, whole.place.height);
  // The same border is a different fraction of the sprite than of the place: 20 is 0.2 of a sprite
  // 100 wide but 0.05 of a place 400 wide.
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
  // Enlarging both sides by the root divides the count by the whole excess: 16384 tiles are 4
  // times too many, so the sides double and 4096 remain.
  if (count > MaxTiles) tile *= std::sqrt(count / MaxTiles);
  for (float y = 0; y < size.y; y += tile.y) {
    for (float x = 0; x < size.x; x += tile.x) {
      // Cuts the last column and row instead of squeezing them. At a width of 250 and tiles of
      // 100, the third tile shows its left half.
      const Vector2 rest = glm::min((size - Vector2(x, y)) / tile, Vector2(1));
      const Piece one{{whole.place.x + x, whole.place.y + y, tile.x, tile.y}, whole.coordinates};
      painting.Add(one.Cut(Vector2(0), rest));
    }
  }
}

}  // namespace racer::engine
