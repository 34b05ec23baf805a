/*
 * Creates textures on the GPU, changes them in part or whole, and reads their alpha back. Without
 * graphics the handle stays 0: sizes and pixel counts are still checked, but the OpenGL calls are
 * skipped. Uploads and copies write only the full-size level and mark the smaller ones as stale,
 * and GetHandle rebuilds those when the texture is next needed. Drawing code therefore has to ask
 * for the handle after the last change. A sprite adds a rectangle within a texture and converts it
 * to texture coordinates.
 */
#include "engine/render/texture.h"

#include <GLES3/gl3.h>

#include "engine/loop/engine.h"
#include "engine/render/render_texture.h"

namespace racer::engine {
namespace {

// Tests for the engine first, so that Instance is not called without one.
bool HasGraphics() { return Engine::Exists() && Engine::Instance().GetHost().HasGraphics(); }

int BytesPerPixel(PixelFormat format) { return format == PixelFormat::Alpha8 ? 1 : 4; }
GLenum GlFormat(PixelFormat format) { return format == PixelFormat::Alpha8 ? GL_RED : GL_RGBA; }

// Rows are packed without padding: 3 by 2 pixels take 6 bytes as Alpha8 and 24 otherwise. OpenGL
// gets a pointer without a length, so too short a span would be read past its end. The cast comes
// first to multiply in size_t rather than int.
void CheckPixels(std::span<const std::byte> pixels, int width, int height, PixelFormat format) {
  if (pixels.size() != static_cast<std::size_t>(width) * height * BytesPerPixel(format)) {
    throw std::invalid_argument("pixels do not fill the texture");
  }
}

// Makes a new texture transparent, because its content is undefined. Clearing it on the GPU avoids
// uploading pixels.
void ClearTexture(GLuint texture) {
  // Remembers the caller's draw target, which is bound again below.
  GLint earlier = 0;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &earlier);
  GLuint framebuffer = 0;
  glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
  glFramebufferTexture2D(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  constexpr GLfloat nothing[] = {0, 0, 0, 0};
  // A scissor rectangle also limits clears, so part of the texture would stay undefined.
  const GLboolean isCut = glIsEnabled(GL_SCISSOR_TEST);
  glDisable(GL_SCISSOR_TEST);
  glClearBufferfv(GL_COLOR, 0, nothing);
  if (isCut) glEnable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, static_cast<GLuint>(earlier));
  glDeleteFramebuffers(1, &framebuffer);
}

// Acts on the texture that is bound. Mipmaps only matter when a texture is shrunk, so an enlarged
// Mipmapped texture is filtered linearly.
void SetFilter(TextureFilter filter) {
  const GLint far = filter == TextureFilter::Mipmapped ? GL_LINEAR_MIPMAP_LINEAR
                    : filter == TextureFilter::Linear  ? GL_LINEAR
                                                       : GL_NEAREST;
  const GLint near = filter == TextureFilter::Nearest ? GL_NEAREST : GL_LINEAR;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, far);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, near);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

}  // namespace

// Checks the size before looking for graphics, so a wrong size throws in either case. Leaves the
// new texture bound, which Create relies on, but without storage.
Texture::Texture(int width, int height, PixelFormat format, TextureFilter filter)
    : width(width), height(height), format(format), filter(filter) {
  if (width <= 0 || height <= 0) throw std::invalid_argument("a texture needs a size");
  if (!HasGraphics()) return;
  glGenTextures(1, &handle);
  glBindTexture(GL_TEXTURE_2D, handle);
  SetFilter(filter);
  // Makes shaders see white with the stored byte as alpha: 128 reads as about (1, 1, 1, 0.5).
  if (format == PixelFormat::Alpha8) {
    for (GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B}) {
      glTexParameteri(GL_TEXTURE_2D, channel, GL_ONE);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
  }
}

Texture& Texture::Create(int width, int height, PixelFormat format,
                         std::span<const std::byte> pixels, TextureFilter filter) {
  // Checked before the allocation, so that a throw leaks nothing.
  if (!pixels.empty()) CheckPixels(pixels, width, height, format);
  Texture& texture = *new Texture(width, height, format, filter);
  if (!texture.handle) return texture;
  // By default, OpenGL expects each row to start at a multiple of 4 bytes, which would skew an
  // Alpha8 texture 3 pixels wide.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexImage2D(GL_TEXTURE_2D, 0, format == PixelFormat::Alpha8 ? GL_R8 : GL_RGBA8, width, height, 0,
               GlFormat(format), GL_UNSIGNED_BYTE, pixels.empty() ? nullptr : pixels.data());
  if (pixels.empty()) ClearTexture(texture.handle);
  texture.hasStaleLevels = filter == TextureFilter::Mipmapped;
  return texture;
}

Texture::~Texture() {
  if (handle) glDeleteTextures(1, &handle);
}

// An empty part is ignored wherever it lies. Other parts have to lie fully inside, since nothing
// is clipped.
void Texture::Update(int x, int y, int partWidth, int partHeight,
                     std::span<const std::byte> pixels) {
  if (partWidth <= 0 || partHeight <= 0) return;
  // Subtracting cannot overflow here, as x + partWidth could. With width 100 and x 90, a part 20
  // wide exceeds the remaining 10 and throws.
  if (x < 0 || y < 0 || partWidth > width - x || partHeight > height - y) {
    throw std::out_of_range("the part lies outside the texture");
  }
  CheckPixels(pixels, partWidth, partHeight, format);
  if (!handle) return;
  glBindTexture(GL_TEXTURE_2D, handle);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, partWidth, partHeight, GlFormat(format), GL_UNSIGNED_BYTE,
                  pixels.data());
  hasStaleLevels = filter == TextureFilter::Mipmapped;
}

// Copies on the GPU. The whole image has to fit at x, y, because OpenGL rejects a copy that goes
// past the edge.
void Texture::Copy(const RenderTexture& image, int x, int y) {
  if (!handle) return;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, image.GetFinishedFramebuffer());
  glBindTexture(GL_TEXTURE_2D, handle);
  glCopyTexSubImage2D(GL_TEXTURE_2D, 0, x, y, 0, 0, image.GetWidth(), image.GetHeight());
  hasStaleLevels = filter == TextureFilter::Mipmapped;
}

// With repetition, the coordinate 1.25 reads the texture at 0.25. Otherwise it reads the edge.
void Texture::SetIsRepeating(bool value) {
  if (!handle) return;
  glBindTexture(GL_TEXTURE_2D, handle);
  for (GLenum direction : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
    glTexParameteri(GL_TEXTURE_2D, direction, value ? GL_REPEAT : GL_CLAMP_TO_EDGE);
  }
}

// Without graphics, every pixel counts as opaque. Afterwards no framebuffer object is bound,
// because deleting a bound one resets the binding, so callers have to bind their target again.
std::vector<std::uint8_t> Texture::ReadAlpha(int x, int y, int partWidth, int partHeight) const {
  std::vector<std::uint8_t> alpha(static_cast<std::size_t>(partWidth) * partHeight, 255);
  if (!handle) return alpha;
  // Reads four channels whatever the format, a combination OpenGL ES supports for such textures.
  // The swizzle set in the constructor does not apply to framebuffer reads.
  std::vector<std::array<std::uint8_t, 4>> pixels(alpha.size());
  GLuint framebuffer = 0;
  glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, handle, 0);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(x, y, partWidth, partHeight, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  glDeleteFramebuffers(1, &framebuffer);
  // Alpha8 textures store the alpha in the red channel.
  const std::size_t channel = format == PixelFormat::Alpha8 ? 0 : 3;
  std::ranges::transform(pixels, alpha.begin(),
                         [channel](const auto& pixel) { return pixel[channel]; });
  return alpha;
}

// Binds the texture only if its levels are stale, so callers still have to bind it themselves.
std::uint32_t Texture::GetHandle() const {
  // Updates the mipmaps only when the texture is about to be used, so that many changes cause a
  // single update.
  if (std::exchange(hasStaleLevels, false)) {
    glBindTexture(GL_TEXTURE_2D, handle);
    glGenerateMipmap(GL_TEXTURE_2D);
  }
  return handle;
}

Sprite::Sprite(Ref<Texture> texture, Rect part, Vector2 pivot, float pixelsPerUnit, Vector4 border)
    : texture(std::move(texture)),
      part(part),
      pivot(pivot),
      pixelsPerUnit(pixelsPerUnit),
      border(border) {}

// Returns the two opposite corners as fractions of the texture. In a 200 by 100 texture, a part at
// (50, 25) of size 100 by 50 gives (0.25, 0.25, 0.75, 0.75).
Vector4 Sprite::GetCoordinates() const {
  const Vector2 size = texture->GetSize();
  return {part.x / size.x, part.y / size.y, (part.x + part.width) / size.x,
          (part.y + part.height) / size.y};
}

}  // namespace racer::engine
