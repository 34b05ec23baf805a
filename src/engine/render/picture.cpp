/*
 * Copies rendered pixels from the GPU into main memory and writes them as PNG files. Both read
 * functions pick a framebuffer and its size, then share one helper that fills a Picture in the
 * order in which OpenGL delivers the rows. Reading needs a current OpenGL context and waits until
 * the GPU has drawn the image.
 */
#include "engine/render/picture.h"

#include <GLES3/gl3.h>
#include <png.h>

#include "engine/loop/engine.h"
#include "engine/render/render_texture.h"

namespace racer::engine {
namespace {

Picture Read(std::uint32_t framebuffer, Vector2 size) {
  Picture picture{static_cast<int>(size.x), static_cast<int>(size.y)};
  picture.pixels.resize(static_cast<std::size_t>(picture.width) * picture.height * 4);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE,
               picture.pixels.data());
  return picture;
}

}  // namespace

std::array<int, 4> Picture::At(int x, int y) const {
  // In a picture 100 pixels wide, the pixel (3, 2) starts at byte (2 * 100 + 3) * 4 = 812.
  const std::uint8_t* pixel = &pixels.at((static_cast<std::size_t>(y) * width + x) * 4);
  return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

Picture ReadScreen() {
  const Host& host = Engine::Instance().GetHost();
  return Read(host.GetFramebuffer(), host.GetScreenSize());
}

Picture ReadTexture(const RenderTexture& texture) {
  return Read(texture.GetFinishedFramebuffer(), texture.GetSize());
}

void SavePng(const Picture& picture, const std::filesystem::path& file) {
  if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = static_cast<png_uint_32>(picture.width);
  image.height = static_cast<png_uint_32>(picture.height);
  image.format = PNG_FORMAT_RGBA;
  image.flags = PNG_IMAGE_FLAG_FAST;
  // A negative stride tells libpng that the first row in memory is the lowest one of the image, so
  // the file is not upside down.
  const int bottomUp = -picture.width * 4;
  if (!png_image_write_to_file(&image, file.c_str(), 0, picture.pixels.data(), bottomUp, nullptr)) {
    throw std::runtime_error(fmt::format("cannot write {}: {}", file.string(), image.message));
  }
}

}  // namespace racer::engine
