/*
 * Draws square icons of 160 pixels in memory. A canvas starts in the color of the outermost shape,
 * then boxes and letters are painted over each other, so the order of the calls is the order of
 * the layers. Finish converts the result to bytes for the atlas. Rows run from bottom to top.
 */
#include "engine/text/icon_picture.h"

#include "engine/text/distance_field.h"
#include "engine/text/style_guide.h"
#include "engine/text/text_layout.h"

namespace racer::engine {
namespace {

// Side is the width of the square in pixels. The other values are fractions of it.
constexpr int Side = 160;
constexpr float Radius = 0.3f, Border = 0.06f, Lip = 0.1f;
constexpr float LetterSize = 0.66f, LetterOutline = 0.05f, LetterThickness = 0.02f;

class IconCanvas {
 public:
  // Starts transparent, but with the color of the rim, so that no other color is mixed into the
  // edges when the image is filtered.
  explicit IconCanvas(const Color& rim) : pixels(Side * Side, rim.WithAlpha(0)) {}

  // Computes how far each pixel's center lies inside the rounded edge, in pixels. A center on the
  // edge is covered by half, and one half a pixel inside is covered fully.
  void FillBox(const Rect& box, float radius, const Color& top, const Color& bottom) {
    const Vector2 half(box.width / 2, box.height / 2), middle = box.Center();
    // One more pixel on each side includes those that the edge covers partly.
    ForEachRow(Grow(box, 1), [&](int y, int left, int right) {
      const Color color = Lerp(bottom, top, (y + 0.5f - box.y) / box.height);
      for (int x = left; x < right; ++x) {
        // Measured from the center of the nearest corner's circle. With a width of 160 and a
        // radius of 48, a center 79.5 to the side of the middle gives 79.5 - 80 + 48 = 47.5, which
        // is 0.5 inside a straight edge.
        const Vector2 beyond = glm::abs(Vector2(x + 0.5f, y + 0.5f) - middle) - half + radius;
        const float inside = beyond.x > 0 && beyond.y > 0 ? radius - glm::length(beyond)
                                                          : radius - std::max(beyond.x, beyond.y);
        Paint(x, y, Clamp01(0.5f + inside), color);
      }
    });
  }

  // `growth` moves the outline of the letters outwards, in canvas pixels.
  void FillText(const TextLayout& layout, const Color& color, float growth) {
    for (const TextGlyph& glyph : layout.GetGlyphs()) {
      const GlyphImage image = glyph.font->Draw(glyph.glyph);
      // GetDistance reads one byte per pixel, which does not fit colored images.
      if (image.pixels.empty() || image.isColored) continue;
      // Image pixels per canvas pixel: an image 40 wide that covers 0.5 at size 100 gives 40 / 50
      // = 0.8.
      const float scale = static_cast<float>(image.width) / (image.area.width * glyph.size);
      const Vector2 corner = glyph.position + Vector2(image.area.x, image.area.y) * glyph.size;
      const Rect area{corner.x, corner.y, image.width / scale, image.height / scale};
      ForEachRow(Grow(area, 1), [&](int y, int left, int right) {
        for (int x = left; x < right; ++x) {
          const Vector2 at = (Vector2(x + 0.5f, y + 0.5f) - corner) * scale;
          Paint(x, y, Clamp01(0.5f + GetDistance(image, at) / scale + growth), color);
        }
      });
    }
  }

  GlyphImage Finish() const {
    GlyphImage image{Side, Side, {0, 0, 1, 1}, true};
    image.pixels.reserve(4 * pixels.size());
    for (const Color& color : pixels) {
      for (const float part : {color.r, color.g, color.b, color.a}) {
        image.pixels.push_back(static_cast<std::byte>(static_cast<int>(part * 255 + 0.5f)));
      }
    }
    return image;
  }

 private:
  static Rect Grow(const Rect& area, float by) {
    return {area.x - by, area.y - by, area.width + 2 * by, area.height + 2 * by};
  }

  // Calls `fill` for each row in the area.
  template <class Fill>
  static void ForEachRow(const Rect& area, Fill&& fill) {
    // Keeps the rows and columns on the canvas, which Paint relies on. The right and top ends are
    // exclusive, hence the added 1.
    const auto clamp = [](float at) { return std::clamp(static_cast<int>(at), 0, Side); };
    const int left = clamp(area.x), right = clamp(area.x + area.width + 1);
    const int top = clamp(area.y + area.height + 1);
    for (int y = clamp(area.y); y < top; ++y) fill(y, left, right);
  }

  void Paint(int x, int y, float cover, const Color& color) {
    if (cover <= 0) return;
    Color& under = pixels[y * Side + x];
    // A transparent pixel takes the new color unmixed. Otherwise the colors blend, and the alpha
    // never falls, so a soft edge inside a shape leaves no hole.
    under = under.a > 0 ? Lerp(under, color, cover).WithAlpha(std::max(under.a, cover))
                        : color.WithAlpha(cover);
  }

  // Blends the four nearest pixels and converts the result to a distance in image pixels, positive
  // inside the letter. Beyond the image the value counts as 0, the farthest outside.
  static float GetDistance(const GlyphImage& image, Vector2 at) {
    const auto value = [&](int x, int y) {
      const bool isInside = x >= 0 && y >= 0 && x < image.width && y < image.height;
      return isInside ? std::to_integer<int>(image.pixels[y * image.width + x]) / 255.0f : 0.0f;
    };
    // Pixel centers lie at halves, so 3.5 is exactly pixel 3. At 0.2, rounding down gives pixel -1
    // and a part of 0.7; truncating would give a negative part.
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
  // Leaves 9.6 pixels of the edge color at the sides and the top, and 25.6 at the bottom.
  const Rect inner{edge, edge + lip, side - 2 * edge, side - 2 * edge - lip};
  canvas.FillBox({0, 0, side, side}, side * Radius, face.edge, face.edge);
  // The smaller radius, 48 - 9.6 = 38.4, keeps the border equally wide around the corners.
  canvas.FillBox(inner, side * Radius - edge, face.top, face.bottom);
  TextLayout layout;
  layout.Set(
      letters,
      {.size = side * LetterSize, .weight = FontWeight::Bold, .alignment = TextAlignment::Center});
  // Limits the width, so that two letters shrink and their outline stays on the face.
  const float room = side * LetterSize;
  layout.Arrange({inner.Center().x - room / 2, inner.y, room, inner.height});
  // The outline is the same text grown by 8 pixels, so it must be painted before the label.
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
  // Reaches past the canvas, so that the soft edge of the box falls outside the image.
  canvas.FillBox({-1, -1, Side + 2, Side + 2}, 0, fill, fill);
  return canvas.Finish();
}

GlyphImage DrawDisc() {
  IconCanvas canvas(Color{});
  canvas.FillBox({0, 0, Side, Side}, Side / 2.0f, {}, {});
  return canvas.Finish();
}

}  // namespace racer::engine
