#include "engine/text/text_mesh.h"

#include "engine/text/distance_field.h"
#include "engine/text/glyph_atlas.h"

namespace racer::engine {
namespace {

// Lowest and highest point of letters in the main font, at size 1.
constexpr float Deepest = -0.25f, Highest = 0.95f;
constexpr float Slant = 0.2f;  // how far italics lean to the right, per unit of height
// Space for the soft edge of a glyph, in pixels of its image.
constexpr float SoftRim = 3;

class TextDrawer {
 public:
  TextDrawer(GraphicMesh& mesh, const TextLayout& layout, const TextLook& look)
      : mesh(mesh), layout(layout), look(look) {}

  // Draws all glyphs, wider by `growth` and lower by `drop`. Uses the color `flat` or, if it is
  // null, the colors of the text.
  void Draw(float growth, float drop, const Color* flat) {
    for (const TextGlyph& glyph : layout.GetGlyphs()) {
      if (static_cast<int>(glyph.character) >= look.visibleCharacters) continue;
      const float alpha = GetAlpha(glyph.character);
      const GlyphPicture& picture = GlyphAtlas::Instance().Find(*glyph.font, glyph.glyph);
      if (!picture.texture || alpha <= 0) continue;
      if (!picture.isColored) {
        AddOutlined(glyph, picture, growth, drop, flat, alpha);
      } else if (!flat) {
        AddColored(glyph, picture, alpha);
      }
    }
  }

 private:
  float GetAlpha(std::uint32_t character) const {
    return character < look.characterAlphas.size() ? look.alpha * look.characterAlphas[character]
                                                   : look.alpha;
  }

  int UseTexture(const GlyphPicture& picture) {
    if (picture.texture != lastTexture) {
      lastTexture = picture.texture;
      textureIndex = mesh.UseTexture(lastTexture);
    }
    return textureIndex;
  }

  void AddColored(const TextGlyph& glyph, const GlyphPicture& picture, float alpha) {
    const Rect& area = picture.area;
    mesh.AddPicture({glyph.position.x + area.x * glyph.size, glyph.position.y + area.y * glyph.size,
                     area.width * glyph.size, area.height * glyph.size},
                    picture.coordinates, UseTexture(picture), Color{1, 1, 1, alpha});
  }

  void AddOutlined(const TextGlyph& glyph, const GlyphPicture& picture, float growth, float drop,
                   const Color* flat, float alpha) {
    const float unitsPerPixel = picture.area.width * glyph.size / picture.pixels.width;
    const float pixels = std::min(growth / unitsPerPixel, DistanceOutside - 1);
    // Skips the margin of the glyph's image that this outline does not need. The image has room for
    // the widest outline.
    const float spare = std::max(DistanceOutside - pixels - SoftRim, 0.0f);
    const float inset = spare * unitsPerPixel;
    const Rect place{glyph.position.x + picture.area.x * glyph.size + inset,
                     glyph.position.y + picture.area.y * glyph.size + inset - drop,
                     picture.area.width * glyph.size - 2 * inset,
                     picture.area.height * glyph.size - 2 * inset};
    const Vector2 cut(spare / static_cast<float>(picture.texture->GetWidth()),
                      spare / static_cast<float>(picture.texture->GetHeight()));
    const Vector4 coordinates = picture.coordinates + Vector4(cut, -cut);
    Color top = flat ? *flat : GetColorAt(glyph, place.y + place.height);
    Color bottom = flat ? *flat : GetColorAt(glyph, place.y);
    top.a *= alpha;
    bottom.a *= alpha;
    mesh.AddGlyph(place, coordinates, UseTexture(picture), top, bottom, pixels);
    if (const TextSpan* span = GetSpan(glyph); span && span->isItalic) Slope(glyph.position.y);
  }

  const TextSpan* GetSpan(const TextGlyph& glyph) const {
    const int span = layout.GetCharacters()[glyph.character].span;
    return span < 0 ? nullptr : &layout.GetSpans()[span];
  }

  // Returns the color at a height within the glyph's line.
  Color GetColorAt(const TextGlyph& glyph, float y) const {
    const TextSpan* span = GetSpan(glyph);
    if (span && span->color) return *span->color;
    if (look.top == look.bottom) return look.top;
    const float height = (y - glyph.position.y) / glyph.size;
    return Lerp(look.bottom, look.top, (height - Deepest) / (Highest - Deepest));
  }

  void Slope(float baseline) {
    auto& vertices = mesh.GetVertices();
    for (auto vertex = vertices.end() - 4; vertex != vertices.end(); ++vertex) {
      vertex->position.x += (vertex->position.y - baseline) * Slant;
    }
  }

  GraphicMesh& mesh;
  const TextLayout& layout;
  const TextLook& look;
  Texture* lastTexture = nullptr;
  int textureIndex = 0;
};

}  // namespace

void AddText(GraphicMesh& mesh, const TextLayout& layout, const TextLook& look) {
  TextDrawer drawer(mesh, layout, look);
  // Scales the outline and the shadow with a text that was shrunk to fit.
  const float thickness = look.thickness * layout.GetScale();
  const float outline = thickness + look.outline * layout.GetScale();
  if (look.shadow > 0) drawer.Draw(outline, look.shadow * layout.GetScale(), &look.shadowColor);
  if (look.outline > 0) drawer.Draw(outline, 0, &look.outlineColor);
  drawer.Draw(thickness, 0, nullptr);
}

}  // namespace racer::engine
