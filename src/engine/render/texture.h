#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/math.h"
#include "engine/render/graphics_object.h"

namespace racer::engine {

// Alpha8 textures are white, with the given alpha. In CameraRgba8, colors are premultiplied by
// alpha.
enum class PixelFormat { Rgba8, CameraRgba8, Alpha8 };
enum class TextureFilter { Linear, Nearest, Mipmapped };

class RenderTexture;

// An image in GPU memory. Without graphics, it has only a size. Rows of pixels go from bottom to
// top.
class Texture : public GraphicsObject {
 public:
  static Texture& Create(int width, int height, PixelFormat format,
                         std::span<const std::byte> pixels = {},
                         TextureFilter filter = TextureFilter::Linear);
  ~Texture() override;

  int GetWidth() const { return width; }
  int GetHeight() const { return height; }
  Vector2 GetSize() const { return {width, height}; }
  PixelFormat GetFormat() const { return format; }
  // Replaces a part of the pixels.
  void Update(int x, int y, int partWidth, int partHeight, std::span<const std::byte> pixels);
  // Replaces a part of a CameraRgba8 texture with a camera's image, within GPU memory.
  void Copy(const RenderTexture& image, int x, int y);
  void SetIsRepeating(bool value);
  // Reads the alpha of each pixel back from the GPU, which is slow. Without graphics, all pixels
  // count as opaque.
  std::vector<std::uint8_t> ReadAlpha(int x, int y, int partWidth, int partHeight) const;
  std::uint32_t GetHandle() const;  // the OpenGL name, 0 without graphics

 protected:
  Texture(int width, int height, PixelFormat format, TextureFilter filter);

  int width, height;
  PixelFormat format;
  TextureFilter filter;
  std::uint32_t handle = 0;
  mutable bool hasStaleLevels = false;
};

// A rectangular part of a texture, shown by images and sprite renderers.
class Sprite : public Object {
 public:
  // `part` is in pixels from the lower left, `pivot` from 0 to 1. The border (left, bottom, right,
  // top) is in pixels, and keeps its size when an image is sliced.
  Sprite(Ref<Texture> texture, Rect part, Vector2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100,
         Vector4 border = Vector4(0));

  const Ref<Texture>& GetTexture() const { return texture; }
  const Rect& GetPart() const { return part; }
  Vector2 GetPivot() const { return pivot; }
  Vector4 GetBorder() const { return border; }
  float GetPixelsPerUnit() const { return pixelsPerUnit; }
  // Returns the texture coordinates of the lower left and upper right corners.
  Vector4 GetCoordinates() const;
  // Returns the size that an image with this sprite prefers, in canvas units.
  Vector2 GetNativeSize() const { return {part.width, part.height}; }

 private:
  Ref<Texture> texture;
  Rect part;
  Vector2 pivot;
  float pixelsPerUnit;
  Vector4 border;
};

}  // namespace racer::engine
