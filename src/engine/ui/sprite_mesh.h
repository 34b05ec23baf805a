#pragma once

#include "engine/ui/graphic_mesh.h"

// The ways to fill a rectangle with a sprite, for images on canvases and sprites in the world. One
// pixel of the sprite is one unit.
namespace racer::engine {

// A rectangle and what of the texture it shows.
struct Piece {
  Rect place;
  Vector4 coordinates;

  // The part between two shares of each side.
  Piece Cut(Vector2 from, Vector2 to) const;
};

// Puts pieces into a mesh, in one colour; without a texture they are plain.
class Painting {
 public:
  Painting(GraphicMesh& mesh, const Ref<Texture>& texture, const Color& color)
      : mesh(mesh), texture(texture ? mesh.UseTexture(texture) : -1), color(color) {}

  void Add(const Piece& piece);
  // The triangle between three points in shares of the piece.
  void AddTriangle(const Piece& piece, const std::array<Vector2, 3>& points);

 private:
  GraphicMesh& mesh;
  int texture;
  Color color;
};

// The border keeps its size, the middle stretches; `pixels` is the size of the sprite.
void Slice(Painting& painting, const Piece& whole, Vector4 border, Vector2 pixels);
// Repeated from the lower left.
void Tile(Painting& painting, const Piece& whole, Vector2 tile);

}  // namespace racer::engine
