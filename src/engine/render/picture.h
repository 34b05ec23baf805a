#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <vector>

namespace racer::engine {

class RenderTexture;

// An image in main memory, either rendered or read from a file.
struct Picture {
  int width = 0, height = 0;
  std::vector<std::uint8_t> pixels;  // RGBA, rows from the bottom up

  std::array<int, 4> At(int x, int y) const;  // from the lower left
};

// Return what the cameras have drawn: the last frame on the screen, or a texture.
Picture ReadScreen();
Picture ReadTexture(const RenderTexture& texture);
// Creates missing folders. Throws if the file cannot be written.
void SavePng(const Picture& picture, const std::filesystem::path& file);

// Turns rendering on or off. Frames without rendering are much faster, for tools that need only the
// last images.
void SetIsDrawing(bool value);

}  // namespace racer::engine
