#include "engine/data/images.h"

#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "engine/render/texture.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 4096
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#pragma GCC diagnostic pop

namespace racer::engine {

std::optional<Picture> ReadPicture(std::string_view bytes) {
  Picture picture;
  int channels = 0;
  const auto* data = reinterpret_cast<const stbi_uc*>(bytes.data());
  if (bytes.size() > std::numeric_limits<int>::max()) return std::nullopt;
  stbi_set_flip_vertically_on_load_thread(true);
  const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
      stbi_load_from_memory(data, static_cast<int>(bytes.size()), &picture.width, &picture.height,
                            &channels, 4),
      stbi_image_free);
  if (!pixels) return std::nullopt;
  const std::size_t size = std::size_t{4} * picture.width * picture.height;
  picture.pixels.assign(pixels.get(), pixels.get() + size);
  return picture;
}

namespace {

std::function<Texture*()> DecodeTexture(const std::string& bytes) {
  auto picture = std::make_shared<std::optional<Picture>>(ReadPicture(bytes));
  if (!*picture) return nullptr;
  return [picture] {
    const Picture& read = **picture;
    return &Texture::Create(read.width, read.height, PixelFormat::Rgba8,
                            std::as_bytes(std::span(read.pixels)));
  };
}
RACER_FILE_ASSET(Texture, &DecodeTexture);

}  // namespace

}  // namespace racer::engine
