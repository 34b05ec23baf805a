#pragma once

#include "engine/render/shader.h"
#include "engine/ui/graphic_mesh.h"

namespace racer::engine {

// The shader for all kinds of graphics; see GraphicKind.
class GraphicShader {
 public:
  static constexpr int MaxTextures = 8, MaxMasks = 24;
  // Borders, lips and falls are stored as bytes, with this many steps per unit. A shadow can be at
  // most HighestShadow above its box.
  static constexpr int EdgeSteps = 8, FallSteps = 4, HighestShadow = 16;

  // Whether each kind has a smaller shader of its own, which is faster without a GPU. A GPU draws
  // all kinds with one shader.
  static bool DrawsKindsSeparately();
  static void SetDrawsKindsSeparately(bool value);  // for tests, before anything is drawn

  static const GraphicShader& ForAll();
  static const GraphicShader& ForOne(GraphicKind kind, bool isMasked);
  // Frees the shaders. Call it before the graphics context ends.
  static void Release();

  // The columns of a mask's matrix are: rowX and half the width; rowY and half the height; the
  // radius and the parent's index plus 1 (see GraphicBatch::Mask).
  void Use(const Matrix4& toClip, std::span<const Matrix4> masks) const;
  // Selects the texture, for shaders from ForOne.
  void UseTexture(int number) const { Shader::Set(texturePlace, number); }

 private:
  explicit GraphicShader(const std::string& settings);

  Shader shader;
  int toClipPlace, masksPlace, texturePlace;
};

}  // namespace racer::engine
