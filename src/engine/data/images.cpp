/*
 * Decodes PNG and JPEG files into RGBA pixels with four bytes each and turns them into textures.
 * ReadPicture chooses the decoder by the first bytes, and both decoders check the size through
 * MakePicture before they read pixels. Rows are stored from the bottom up. DecodeTexture does the
 * decoding and leaves the creation of the texture to the function it returns.
 */
#include "engine/data/images.h"

#include <png.h>
#include <turbojpeg.h>

#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/files.h"
#include "engine/render/texture.h"

namespace racer::engine {
namespace {

constexpr int LargestSide = 4096;

// Returns nothing if a side is out of range.
std::optional<Picture> MakePicture(std::int64_t width, std::int64_t height) {
  if (std::min(width, height) < 1 || std::max(width, height) > LargestSide) return std::nullopt;
  // The sides are 64-bit numbers and checked above, so this cannot overflow; the largest picture
  // takes 4 * 4096 * 4096 = 67108864 bytes.
  const auto size = static_cast<std::size_t>(4 * width * height);
  return Picture{static_cast<int>(width), static_cast<int>(height),
                 std::vector<std::uint8_t>(size)};
}

std::optional<Picture> ReadPng(std::string_view bytes) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  // Frees what libpng holds on the early returns as well.
  const std::unique_ptr<png_image, void (*)(png_image*)> release(&image, png_image_free);
  if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return std::nullopt;
  std::optional<Picture> picture = MakePicture(image.width, image.height);
  if (!picture) return std::nullopt;
  image.format = PNG_FORMAT_RGBA;
  image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
  // A negative row stride makes libpng write the first row of the file to the end of the buffer.
  const int bottomUp = -4 * picture->width;
  if (!png_image_finish_read(&image, nullptr, picture->pixels.data(), bottomUp, nullptr)) {
    return std::nullopt;
  }
  return picture;
}

std::optional<Picture> ReadJpeg(std::string_view bytes) {
  const std::unique_ptr<void, int (*)(void*)> decoder(tjInitDecompress(), tjDestroy);
  const auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
  int width = 0, height = 0, sampling = 0, colours = 0;
  if (tjDecompressHeader3(decoder.get(), data, bytes.size(), &width, &height, &sampling,
                          &colours) != 0) {
    return std::nullopt;
  }
  std::optional<Picture> picture = MakePicture(width, height);
  // A JPEG file can build up its image in several scans. Limits them, because a small file could
  // require thousands.
  constexpr int flags = TJFLAG_BOTTOMUP | TJFLAG_LIMITSCANS;
  // Warnings are accepted, so that a slightly damaged JPEG still gives a picture. The pitch of 0
  // means rows without gaps.
  if (picture &&
      tjDecompress2(decoder.get(), data, bytes.size(), picture->pixels.data(), width, 0, height,
                    TJPF_RGBA, flags) != 0 &&
      tjGetErrorCode(decoder.get()) != TJERR_WARNING) {
    return std::nullopt;
  }
  return picture;
}

}  // namespace

std::optional<Picture> ReadPicture(std::string_view bytes) {
  if (bytes.starts_with("\x89PNG")) return ReadPng(bytes);
  if (bytes.starts_with("\xFF\xD8")) return ReadJpeg(bytes);
  return std::nullopt;
}

namespace {

std::function<Texture*()> DecodeTexture(const std::string& bytes) {
  // Shared, because the function object must be copyable and a copy should not duplicate the
  // pixels.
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
