#pragma once

#include "engine/render/shader.h"

namespace racer::engine {

// Draws every kind of graphic; see GraphicKind.
class GraphicShader {
 public:
  static constexpr int MaxTextures = 8, MaxMasks = 24;
  // Holes and falls of boxes come in bytes: so many steps make a unit, and shadows fall at least
  // this far up.
  static constexpr int HoleSteps = 8, FallSteps = 4, HighestShadow = 16;
  // Shared by all canvases; made on first use.
  static const GraphicShader& Get();
  // With the graphics.
  static void Release();

  // The masks in the form that the shader takes: rows to their middle with half the size behind
  // them, then the radius and the number of the parent plus 1.
  void Use(const Matrix4& toClip, std::span<const Matrix4> masks) const;

 private:
  GraphicShader();

  Shader shader;
  int toClipPlace, masksPlace;
};

}  // namespace racer::engine
