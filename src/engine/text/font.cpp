/*
 * Opens a font file twice, with FreeType for drawing glyphs and with HarfBuzz for shaping text.
 * Draw loads a glyph into the slot of the FreeType face, and DrawOutline or DrawColors then reads
 * it from there, so neither works without that load. Outlines become straight edges and then a
 * distance field; color bitmaps become RGBA. Both kinds of image start at the bottom row and give
 * their area at text size 1.
 */
#include "engine/text/font.h"

#include <ft2build.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <bit>

#include "engine/text/distance_field.h"

namespace racer::engine {
namespace {

// Size of glyph images, in pixels at text size 1. Fonts with thousands of characters get smaller
// images, so that a whole screen of their characters fits into the atlas.
constexpr int PictureSize = 56, SmallPictureSize = 44;
constexpr int ManyGlyphs = 10000;

FT_Library FreeType() {
  // Made on the first call and shared by all fonts. If it throws, the next call tries again.
  static const FT_Library library = [] {
    FT_Library made = nullptr;
    if (FT_Init_FreeType(&made)) throw std::runtime_error("FreeType does not start");
    return made;
  }();
  return library;
}

// Turns an outline into straight edges, in pixels.
struct Flattener {
  std::vector<Edge> edges;
  Vector2 pen{0};

  // FreeType's coordinates are in 1/64 pixel: 96 means 1.5 pixels.
  static Vector2 Point(const FT_Vector* v) { return Vector2(v->x, v->y) / 64.0f; }
  void LineTo(Vector2 to) {
    if (to != pen) edges.push_back({pen, to});
    pen = to;
  }
  // `bend` is how far the curve can be from the straight line between its ends. The edges are at
  // most 1/50 pixel away from the curve.
  template <class Curve>
  void CurveTo(float bend, Curve&& curve) {
    // The error shrinks with the square of the number of edges. A bend of 2 pixels gives 1 +
    // sqrt(100) = 11 edges and an error of about 2/121 pixel.
    const int count = 1 + static_cast<int>(std::sqrt(bend * 50));
    // The last step is exactly 1, so the curve ends on its end point and the outline stays closed.
    for (int i = 1; i <= count; ++i) LineTo(curve(static_cast<float>(i) / count));
  }

  static int Move(const FT_Vector* to, void* self) {
    static_cast<Flattener*>(self)->pen = Point(to);
    // Any other value would make FreeType stop decomposing the outline.
    return 0;
  }
  static int Line(const FT_Vector* to, void* self) {
    static_cast<Flattener*>(self)->LineTo(Point(to));
    return 0;
  }
  static int Conic(const FT_Vector* control, const FT_Vector* to, void* self) {
    auto& f = *static_cast<Flattener*>(self);
    // `a` must be a copy, because LineTo moves the pen while the curve is still being evaluated.
    const Vector2 a = f.pen, b = Point(control), c = Point(to);
    f.CurveTo(glm::length(a - 2.0f * b + c) / 4, [&](float t) {
      const float s = 1 - t;
      return s * s * a + 2 * s * t * b + t * t * c;
    });
    return 0;
  }
  static int Cubic(const FT_Vector* first, const FT_Vector* second, const FT_Vector* to,
                   void* self) {
    auto& f = *static_cast<Flattener*>(self);
    const Vector2 a = f.pen, b = Point(first), c = Point(second), d = Point(to);
    // The larger second difference, times 3/4, is an upper bound for a cubic curve's distance from
    // its chord.
    const float bend = std::max(glm::length(a - 2.0f * b + c), glm::length(b - 2.0f * c + d));
    f.CurveTo(bend * 0.75f, [&](float t) {
      const float s = 1 - t;
      return s * s * s * a + 3 * s * s * t * b + 3 * s * t * t * c + t * t * t * d;
    });
    return 0;
  }
};

// Four bytes: red, green, blue, alpha.
using Pixel = std::uint32_t;
const auto WithoutAlpha = std::bit_cast<Pixel>(std::array<std::uint8_t, 4>{255, 255, 255, 0});

// Gives transparent pixels the color of the nearest painted pixel. Otherwise, filtering would mix
// black into the edges.
void SpreadColors(std::vector<Pixel>& pixels, int width, int height) {
  // A filled pixel keeps alpha 0 but is usually no longer zero, so later passes treat it as
  // painted and carry its color on.
  const auto take = [](Pixel& pixel, Pixel& last) {
    last = pixel ? pixel : last;
    pixel = pixel ? pixel : last & WithoutAlpha;
  };
  for (int y = 0; y < height; ++y) {
    Pixel* const row = &pixels[static_cast<std::size_t>(y) * width];
    Pixel last = 0;
    for (int x = 0; x < width; ++x) take(row[x], last);
    last = 0;
    for (int x = width - 1; x >= 0; --x) take(row[x], last);
  }
  // Rows without any paint are still empty after the passes along x; these passes fill them from
  // the rows below, then from those above.
  std::vector<Pixel> last(width);
  const auto takeRow = [&](int y) {
    Pixel* const row = &pixels[static_cast<std::size_t>(y) * width];
    for (int x = 0; x < width; ++x) take(row[x], last[x]);
  };
  for (int y = 0; y < height; ++y) takeRow(y);
  last.assign(width, 0);
  for (int y = height - 1; y >= 0; --y) takeRow(y);
}

// Converts BGRA with premultiplied alpha.
Pixel ToPixel(const unsigned char* from) {
  const int alpha = from[3];
  // Avoids dividing by zero, and gives the 0 by which SpreadColors recognizes empty pixels.
  if (alpha == 0) return 0;
  std::array<std::uint8_t, 4> parts{from[2], from[1], from[0], from[3]};
  for (int i = 0; i < 3 && alpha < 255; ++i) {
    // With alpha 128, a stored 64 becomes 64 * 255 / 128 = 127. The minimum keeps a color larger
    // than its alpha from overflowing the byte.
    parts[i] = static_cast<std::uint8_t>(std::min(255, parts[i] * 255 / alpha));
  }
  return std::bit_cast<Pixel>(parts);
}

}  // namespace

Font::Font(const std::string& file, int index) {
  static int made = 0;
  // Numbers are not reused after a font is destroyed. The counter is not atomic, so fonts must not
  // be made on several threads at once.
  number = made++;
  if (FT_New_Face(FreeType(), file.c_str(), index, &face)) {
    throw std::runtime_error("cannot open the font " + file);
  }
  if (FT_IS_SCALABLE(face)) {
    pixelsPerSize = face->num_glyphs > ManyGlyphs ? SmallPictureSize : PictureSize;
    FT_Set_Pixel_Sizes(face, 0, pixelsPerSize);
  } else if (face->num_fixed_sizes > 0) {
    // A font without outlines has fixed bitmap sizes. The first is taken, and its pixels per em
    // become the scale.
    FT_Select_Size(face, 0);
    pixelsPerSize = face->size->metrics.y_ppem;
  }
  hb_blob_t* blob = hb_blob_create_from_file(file.c_str());
  hb_face_t* shaped = hb_face_create(blob, index);
  shaper = hb_font_create(shaped);
  // Shaper lengths are in font units by default: with 1000 units per em, this is 0.001.
  unit = 1.0f / hb_face_get_upem(shaped);
  // The shaper holds its own reference to the face, and the face to the blob, so only the local
  // references end here.
  hb_face_destroy(shaped);
  hb_blob_destroy(blob);
}

Font::~Font() {
  hb_font_destroy(shaper);
  FT_Done_Face(face);
}

bool Font::Has(char32_t character) const { return FT_Get_Char_Index(face, character) != 0; }

GlyphImage Font::Draw(std::uint32_t glyph) const {
  const bool hasOutline = FT_IS_SCALABLE(face);
  // FT_LOAD_NO_BITMAP makes sure that the slot holds an outline, even if the font also contains
  // bitmaps.
  const int flags = hasOutline ? FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP : FT_LOAD_COLOR;
  if (FT_Load_Glyph(face, glyph, flags)) return {};
  return hasOutline ? DrawOutline() : DrawColors();
}

GlyphImage Font::DrawOutline() const {
  FT_Outline& outline = face->glyph->outline;
  // Blanks such as the space have no points and give an image of width 0.
  if (outline.n_points == 0) return {};
  const FT_Outline_Funcs steps{
      Flattener::Move, Flattener::Line, Flattener::Conic, Flattener::Cubic, 0, 0};
  Flattener flat;
  FT_Outline_Decompose(&outline, &steps, &flat);
  Vector2 low(1e9f), high(-1e9f);
  // FreeType closes each contour, so every corner is the end of some edge and `from` need not be
  // checked.
  for (const Edge& edge : flat.edges) {
    low = glm::min(low, edge.to);
    high = glm::max(high, edge.to);
  }
  // Whole pixels plus a margin let the distances fade to 0 within the image. An outline from 2.4
  // to 30.2 gives -7 to 40, a width of 47.
  low = glm::floor(low) - DistanceOutside;
  high = glm::ceil(high) + DistanceOutside;
  for (Edge& edge : flat.edges) edge = {edge.from - low, edge.to - low};
  const Vector2 size = high - low;
  const float scale = 1.0f / pixelsPerSize;
  GlyphImage image{static_cast<int>(size.x),
                   static_cast<int>(size.y),
                   {low.x * scale, low.y * scale, size.x * scale, size.y * scale}};
  image.pixels = DrawDistances(flat.edges, image.width, image.height);
  return image;
}

GlyphImage Font::DrawColors() const {
  const FT_GlyphSlot slot = face->glyph;
  const FT_Bitmap& bitmap = slot->bitmap;
  if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) return {};
  const int width = bitmap.width, height = bitmap.rows;
  const float scale = 1.0f / pixelsPerSize;
  GlyphImage image{width,
                   height,
                   {slot->bitmap_left * scale, (slot->bitmap_top - height) * scale, width * scale,
                    height * scale},
                   true};
  std::vector<Pixel> pixels;
  pixels.reserve(static_cast<std::size_t>(width) * height);
  // Bitmap rows run from the top down, so reading starts at the last one. The pitch is the
  // distance between rows in bytes, which may differ from 4 * width.
  for (int y = height - 1; y >= 0; --y) {
    const unsigned char* const row = bitmap.buffer + static_cast<std::ptrdiff_t>(y) * bitmap.pitch;
    for (int x = 0; x < width; ++x) pixels.push_back(ToPixel(row + 4 * x));
  }
  SpreadColors(pixels, width, height);
  const auto bytes = std::as_bytes(std::span(pixels));
  image.pixels.assign(bytes.begin(), bytes.end());
  return image;
}

}  // namespace racer::engine
