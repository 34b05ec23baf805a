#include "engine/render/picture.h"

#include <GLES3/gl3.h>
#include <stb/stb_image_write.h>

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
  const int rowBytes = picture.width * 4;
  // Files begin with the top row.
  std::vector<std::uint8_t> rows;
  rows.reserve(picture.pixels.size());
  for (int y = picture.height - 1; y >= 0; --y) {
    const auto row = picture.pixels.begin() + static_cast<std::ptrdiff_t>(y) * rowBytes;
    rows.insert(rows.end(), row, row + rowBytes);
  }
  if (!stbi_write_png(file.c_str(), picture.width, picture.height, 4, rows.data(), rowBytes)) {
    throw std::runtime_error("cannot write " + file.string());
  }
}

}  // namespace racer::engine
