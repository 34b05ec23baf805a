/*
 * Packs glyph images into square textures of 2048 pixels and records where each one lies. Find
 * looks a glyph up and, on a miss, draws it and passes it to Add, which places it on the color
 * pages or the distance field pages. Add itself remembers nothing, so adding the same image twice
 * takes up space twice.
 */
#include "engine/text/glyph_atlas.h"

#define STB_RECT_PACK_IMPLEMENTATION
#define STBRP_STATIC
#include <stb/stb_rect_pack.h>

namespace racer::engine {
namespace {

constexpr int PageSize = 2048;
// Keeps color images from bleeding into each other when they are drawn small.
constexpr int ColorMargin = 4;

}  // namespace

// Textures that are filled one after the other.
class GlyphAtlas::Pages {
 public:
  Pages(PixelFormat format, TextureFilter filter, int margin)
      : format(format), filter(filter), margin(margin) {}
  ~Pages() {
    for (const Ref<Texture>& page : pages) Destroy(page);
  }

  // Tries the newest page alone, because the packer's state describes that page; gaps on earlier
  // pages stay unused. The margin surrounds the image on each side: 160 pixels with a margin of 4
  // reserve 168.
  Texture& Place(const GlyphImage& image, Rect& pixels) {
    stbrp_rect rect{0, image.width + 2 * margin, image.height + 2 * margin, 0, 0, 0};
    if (pages.empty() || !stbrp_pack_rects(&free, &rect, 1)) {
      pages.push_back(&Texture::Create(PageSize, PageSize, format, {}, filter));
      stbrp_init_target(&free, PageSize, PageSize, nodes.data(), PageSize);
      if (!stbrp_pack_rects(&free, &rect, 1)) throw std::length_error("glyph larger than a page");
    }
    Texture& page = *pages.back();
    page.Update(rect.x + margin, rect.y + margin, image.width, image.height, image.pixels);
    pixels = {static_cast<float>(rect.x + margin), static_cast<float>(rect.y + margin),
              static_cast<float>(image.width), static_cast<float>(image.height)};
    return page;
  }

 private:
  PixelFormat format;
  TextureFilter filter;
  int margin;
  std::vector<Ref<Texture>> pages;
  // Points into `nodes` once a page exists, so that vector must not be resized.
  stbrp_context free{};
  std::vector<stbrp_node> nodes = std::vector<stbrp_node>(PageSize);
};

RACER_SYSTEM(GlyphAtlas);

GlyphAtlas::GlyphAtlas()
    : distances(std::make_unique<Pages>(PixelFormat::Alpha8, TextureFilter::Linear, 0)),
      colors(std::make_unique<Pages>(PixelFormat::Rgba8, TextureFilter::Mipmapped, ColorMargin)) {}
GlyphAtlas::~GlyphAtlas() = default;

const GlyphPicture& GlyphAtlas::Find(const Font& font, std::uint32_t glyph) {
  // The font fills the upper half: font 3 and glyph 5 give 0x300000005.
  const std::uint64_t key = std::uint64_t(font.GetNumber()) << 32 | glyph;
  // Blanks are stored too, so they are not drawn again. Rehashing does not move the entries, so
  // returned references stay valid.
  const auto [picture, isNew] = pictures.try_emplace(key);
  if (isNew) picture->second = Add(font.Draw(glyph));
  return picture->second;
}

GlyphPicture GlyphAtlas::Add(const GlyphImage& image) {
  if (image.pixels.empty()) return {};
  GlyphPicture picture{nullptr, image.area};
  picture.isColored = image.isColored;
  picture.texture = &(image.isColored ? colors : distances)->Place(image, picture.pixels);
  const Rect& part = picture.pixels;
  picture.coordinates =
      Vector4(part.x, part.y, part.x + part.width, part.y + part.height) / float(PageSize);
  return picture;
}

}  // namespace racer::engine
