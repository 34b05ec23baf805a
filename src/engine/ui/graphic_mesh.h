#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/render/texture.h"

namespace racer::engine {

// What a quad shows. One shader draws all kinds, so a whole screen needs few draw calls.
enum class GraphicKind : std::uint8_t {
  Picture,        // a texture, multiplied by the color
  CameraPicture,  // a texture with colors that are premultiplied by alpha
  Glyph,          // a distance field, see AddGlyph
  Box,            // a rounded rectangle, see AddBox
  Shadow,         // the shadow of a rounded rectangle, see AddShadow
  Plain           // only the color
};

struct GraphicVertex {
  Vector3 position{0};
  Vector2 coordinate{0};  // on the texture; for boxes, relative to their center
  Vector4 shape{0};       // depends on the kind
  std::array<std::uint8_t, 4> color{};
  GraphicKind kind = GraphicKind::Picture;
  std::uint8_t texture = 0;  // index in the mesh; boxes store the border here, shadows the fall
  std::uint8_t mask = 0;     // set by GraphicBatch, like the next four members
  std::uint8_t gain = 0;
  std::uint8_t greyscale = 0, whiteness = 0, additive = 0;
  std::uint8_t lip = 0;  // for the edges of boxes, see AddEdge
};

// The mesh of a graphic: quads in local units, drawn in order. Two colors form a gradient from top
// to bottom.
class GraphicMesh {
 public:
  void Clear();
  bool IsEmpty() const { return vertices.empty(); }

  // Returns the number of a texture for the functions below.
  int UseTexture(const Ref<Texture>& texture);
  // Returns Picture or CameraPicture, depending on the texture's format.
  GraphicKind GetPictureKind(int texture) const;

  // `coordinates`: lower left and upper right corner on the texture.
  void AddPicture(const Rect& place, Vector4 coordinates, int texture, const Color& top,
                  const Color& bottom);
  void AddPicture(const Rect& place, Vector4 coordinates, int texture, const Color& color) {
    AddPicture(place, coordinates, texture, color, color);
  }
  // Adds a glyph from a distance field (text/distance_field.h). `growth` widens it for outlines,
  // `softness` blurs its edge for shadows, both in pixels of the texture.
  void AddGlyph(const Rect& place, Vector4 coordinates, int texture, const Color& top,
                const Color& bottom, float growth = 0, float softness = 0);
  // Adds a rounded rectangle, sharp at every size. With a `width`, adds only an outline of that
  // width. The radii go clockwise from the upper left corner.
  void AddBox(const Rect& place, Vector4 radii, const Color& top, const Color& bottom,
              float width = 0);
  void AddBox(const Rect& place, float radius, const Color& top, const Color& bottom,
              float width = 0) {
    AddBox(place, Vector4(radius), top, bottom, width);
  }
  // Adds the edge of a surface: as wide as the border, and wider at the bottom by the lip. The
  // inside stays empty, so that a faded surface does not show its layers through each other.
  void AddEdge(const Rect& place, Vector4 radii, const Color& color, float border, float lip);
  // Adds the shadow of a rounded rectangle, lower by `fall`. `blur` is twice the standard
  // deviation. Leaves out the area under the rectangle.
  void AddShadow(const Rect& place, Vector4 radii, float fall, float blur, const Color& color);
  // Adds a quad. Its corners go counterclockwise from the lower left. For a triangle, repeat the
  // last corner.
  void AddQuad(const std::array<GraphicVertex, 4>& corners);

  const std::vector<GraphicVertex>& GetVertices() const { return vertices; }
  std::vector<GraphicVertex>& GetVertices() { return vertices; }
  const std::vector<Ref<Texture>>& GetTextures() const { return textures; }

 private:
  void AddTextured(const Rect& place, Vector4 coordinates, int texture, const Color& top,
                   const Color& bottom, GraphicKind kind);

  std::vector<GraphicVertex> vertices;
  std::vector<Ref<Texture>> textures;
};

std::array<std::uint8_t, 4> ToBytes(const Color& color);

}  // namespace racer::engine
