#include "engine/text/icon_picture.h"

#include "engine/text/distance_field.h"
#include "engine/text/style_guide.h"
#include "engine/text/text_layout.h"

namespace racer::engine {
namespace {

// Of the square; the other measures are parts of it.
constexpr int Side = 160;
constexpr float Radius = 0.3f, Border = 0.06f, Lip = 0.1f;
constexpr float LetterSize = 0.66f, LetterOutline = 0.05f, LetterThickness = 0.02f;

class IconCanvas {
 public:
  // Starts clear; the colour keeps rims clean where the picture is smoothed.
  explicit IconCanvas(const Color& rim) : pixels(Side * Side, rim.WithAlpha(0)) {}

  void FillBox(const Rect& box, float radius, const Color& top, const Color& bottom) {
    const Vector2 half(box.width / 2, box.height / 2);
    ForEachPixel([&](Vector2 at) {
      const Vector2 beyond = glm::abs(at - box.Center()) - half + radius;
      const float outside = std::min(std::max(beyond.x, beyond.y), 0.0f) +
                            glm::length(glm::max(beyond, Vector2(0))) - radius;
      return std::pair(Clamp01(0.5f - outside), Lerp(bottom, top, (at.y - box.y) / box.height));
    });
  }

  void FillText(const TextLayout& layout, const Color& color, float growth) {
    for (const TextGlyph& glyph : layout.GetGlyphs()) {
      const GlyphImage image = glyph.font->Draw(glyph.glyph);
      if (image.pixels.empty() || image.isColored) continue;
      const float scale = static_cast<float>(image.width) / (image.area.width * glyph.size);
      const Vector2 corner = glyph.position + Vector2(image.area.x, image.area.y) * glyph.size;
      ForEachPixel([&](Vector2 at) {
        const float inside = GetDistance(image, (at - corner) * scale) / scale;
        return std::pair(Clamp01(0.5f + inside + growth), color);
      });
    }
  }

  GlyphImage Finish() const {
    GlyphImage image{Side, Side, {0, 0, 1, 1}, true};
    for (const Color& color : pixels) {
      for (const float part : {color.r, color.g, color.b, color.a}) {
        image.pixels.push_back(static_cast<std::byte>(std::lround(part * 255)));
      }
    }
    return image;
  }

 private:
  // `paint` gives the cover and the colour at a pixel's centre.
  template <class Paint>
  void ForEachPixel(Paint&& paint) {
    for (int i = 0; i < Side * Side; ++i) {
      const auto [cover, color] = paint(Vector2(i % Side, i / Side) + 0.5f);
      Color& under = pixels[i];
      if (cover <= 0) continue;
      under = under.a > 0 ? Lerp(under, color, cover).WithAlpha(std::max(under.a, cover))
                          : color.WithAlpha(cover);
    }
  }

  static float GetDistance(const GlyphImage& image, Vector2 at) {
    const auto value = [&](int x, int y) {
      const bool isInside = x >= 0 && y >= 0 && x < image.width && y < image.height;
      return isInside ? std::to_integer<int>(image.pixels[y * image.width + x]) / 255.0f : 0.0f;
    };
    const Vector2 corner = glm::floor(at - 0.5f), part = at - 0.5f - corner;
    const int x = static_cast<int>(corner.x), y = static_cast<int>(corner.y);
    const float low = Lerp(value(x, y), value(x + 1, y), part.x);
    const float high = Lerp(value(x, y + 1), value(x + 1, y + 1), part.x);
    return Lerp(low, high, part.y) * DistanceRange - DistanceOutside;
  }

  std::vector<Color> pixels;
};

GlyphImage DrawLetters(const std::string& letters, const StyleGuide::Face& face) {
  IconCanvas canvas(face.edge);
  constexpr float side = Side, edge = side * Border, lip = side * Lip;
  const Rect inner{edge, edge + lip, side - 2 * edge, side - 2 * edge - lip};
  canvas.FillBox({0, 0, side, side}, side * Radius, face.edge, face.edge);
  canvas.FillBox(inner, side * Radius - edge, face.top, face.bottom);
  TextLayout layout;
  layout.Set(
      letters,
      {.size = side * LetterSize, .weight = FontWeight::Bold, .alignment = TextAlignment::Center});
  // Two letters are set smaller, so that their outline stays on the face.
  const float room = side * LetterSize;
  layout.Arrange({inner.Center().x - room / 2, inner.y, room, inner.height});
  if (face.outline) canvas.FillText(layout, *face.outline, side * LetterOutline);
  canvas.FillText(layout, face.label, face.outline ? 0 : side * LetterThickness);
  return canvas.Finish();
}

}  // namespace

GlyphImage DrawIcon(const IconLook& look) {
  if (const StyleGuide::Face* face = StyleGuide::Get().FindFace(look.face)) {
    return DrawLetters(look.text, *face);
  }
  const Color fill = look.fill.value_or(Color{});
  IconCanvas canvas(fill);
  canvas.FillBox({-1, -1, Side + 2, Side + 2}, 0, fill, fill);
  return canvas.Finish();
}

GlyphImage DrawDisc() {
  IconCanvas canvas(Color{});
  canvas.FillBox({0, 0, Side, Side}, Side / 2.0f, {}, {});
  return canvas.Finish();
}

}  // namespace racer::engine
