#pragma once

#include "engine/ui/graphic_mesh.h"

// Fills rectangles with sprites, for images on canvases and sprites in the world. One pixel of the
// sprite is one unit.
namespace racer::engine {

// A rectangle and the part of the texture that it shows.
struct Piece {
  Rect place;
  Vector4 coordinates;

  // Returns the part between two points, given as fractions of the width and height.
  Piece Cut(Vector2 from, Vector2 to) const;
};

// Adds pieces to a mesh in one color, with or without a texture.
class Painting {
 public:
  Painting(GraphicMesh& mesh, const Ref<Texture>& texture, const Color& color)
      : mesh(mesh), texture(texture ? mesh.UseTexture(texture) : -1), color(color) {}

  void Add(const Piece& piece);
  // The points are fractions of the piece's width and height.
  void AddTriangle(const Piece& piece, const std::array<Vector2, 3>& points);

 private:
  GraphicMesh& mesh;
  int texture;
  Color color;
};

// Keeps the size of the border and stretches the middle. `pixels` is the size of the sprite.
void Slice(Painting& painting, const Piece& whole, Vector4 border, Vector2 pixels);
// Repeats the sprite from the lower left.
void Tile(Painting& painting, const Piece& whole, Vector2 tile);

}  // namespace racer::engine
