#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/render/texture.h"

namespace racer::engine {

// What a quad shows. One shader draws them all, so that a whole screen takes a few draw calls.
enum class GraphicKind : std::uint8_t {
  Picture,        // a texture times the colour
  CameraPicture,  // the same for a RenderTexture, whose colours are multiplied by alpha already
  Glyph,          // a texture of distances, see AddGlyph
  Box,            // a rounded rectangle, see AddBox
  Shadow,         // what such a box throws on the ground, see AddShadow
  Plain           // nothing but the colour
};

struct GraphicVertex {
  Vector3 position{0};
  Vector2 coordinate{0};  // on the texture; for boxes the place seen from their centre
  Vector4 shape{0};       // as the kind needs it
  std::array<std::uint8_t, 4> color{};
  GraphicKind kind = GraphicKind::Picture;
  std::uint8_t texture = 0;  // index into the textures of the mesh; for boxes a part of the hole
  std::uint8_t mask = 0;     // filled in by the canvas, as are all but the last below
  std::uint8_t gain = 0;
  std::uint8_t greyscale = 0, whiteness = 0, additive = 0;
  std::uint8_t hole = 0;  // the other part, for boxes
};

// The picture of one graphic: quads in local units, drawn in their order. Colours run from the top
// to the bottom of a quad.
class GraphicMesh {
 public:
  void Clear();
  bool IsEmpty() const { return vertices.empty(); }

  // The number by which the quads below name a texture.
  int UseTexture(const Ref<Texture>& texture);

  // `coordinates`: lower left and upper right corner on the texture.
  void AddPicture(const Rect& place, Vector4 coordinates, int texture, const Color& top,
                  const Color& bottom, GraphicKind kind = GraphicKind::Picture);
  void AddPicture(const Rect& place, Vector4 coordinates, int texture, const Color& color) {
    AddPicture(place, coordinates, texture, color, color);
  }
  // A glyph of a distance field (text/distance_field.h). `growth` widens it by that many pixels of
  // the texture, for outlines; `softness` blurs its edge by as many, for shadows.
  void AddGlyph(const Rect& place, Vector4 coordinates, int texture, const Color& top,
                const Color& bottom, float growth = 0, float softness = 0);
  // A rounded rectangle with sharp edges at every size; with a width only its rim of that width.
  // The radii run from the upper left corner to the right.
  void AddBox(const Rect& place, Vector4 radii, const Color& top, const Color& bottom,
              float width = 0);
  void AddBox(const Rect& place, float radius, const Color& top, const Color& bottom,
              float width = 0) {
    AddBox(place, Vector4(radius), top, bottom, width);
  }
  // The rim of a surface, as wide as the border and wider below by the lip. Its inside stays free
  // for the face, so that a faded surface does not show its layers through each other.
  void AddEdge(const Rect& place, Vector4 radii, const Color& color, float border, float lip);
  // What the same rectangle throws on the ground that far below; `blur` is twice the deviation.
  // There is none under the rectangle itself.
  void AddShadow(const Rect& place, Vector4 radii, float fall, float blur, const Color& color);
  // Four corners of any form, counter-clockwise from the lower left; a triangle repeats its last.
  void AddQuad(const std::array<GraphicVertex, 4>& corners);

  const std::vector<GraphicVertex>& GetVertices() const { return vertices; }
  std::vector<GraphicVertex>& GetVertices() { return vertices; }
  const std::vector<Ref<Texture>>& GetTextures() const { return textures; }

 private:
  std::vector<GraphicVertex> vertices;
  std::vector<Ref<Texture>> textures;
};

std::array<std::uint8_t, 4> ToBytes(const Color& color);

}  // namespace racer::engine
