#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <vector>

namespace racer::engine {

class RenderTexture;

// A drawn frame as plain memory, for files and tests.
struct Picture {
  int width = 0, height = 0;
  std::vector<std::uint8_t> pixels;  // RGBA, rows from the bottom up

  std::array<int, 4> At(int x, int y) const;  // from the lower left
};

// What the cameras have drawn: the whole screen of the last frame, or a texture.
Picture ReadScreen();
Picture ReadTexture(const RenderTexture& texture);
// Makes missing folders. Throws when the file cannot be written.
void SavePng(const Picture& picture, const std::filesystem::path& file);

// Frames take a fraction of their time without a picture: for tools that want only the last ones.
void SetIsDrawing(bool value);

}  // namespace racer::engine
