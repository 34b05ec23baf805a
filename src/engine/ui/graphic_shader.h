#pragma once

#include "engine/render/shader.h"
#include "engine/ui/graphic_mesh.h"

namespace racer::engine {

// The shader for all kinds of graphics; see GraphicKind.
class GraphicShader {
 public:
  static constexpr int MaxTextures = 8, MaxMasks = 24;
  // Steps per unit for borders, lips and falls, which are bytes. A shadow can be at most
  // HighestShadow above its box.
  static constexpr int HoleSteps = 8, FallSteps = 4, HighestShadow = 16;

  // A GPU draws all kinds with one shader. Without a GPU, each pixel would pay for all of them, so
  // each kind has a smaller shader.
  static bool DrawsKindsSeparately();
  static void SetDrawsKindsSeparately(bool value);  // for tests, before anything is drawn

  static const GraphicShader& ForAll();
  static const GraphicShader& ForOne(GraphicKind kind, bool isMasked);
  // Call it before the graphics context ends.
  static void Release();

  // A mask has two rows that map to its middle, each followed by half the size, then the radius and
  // its parent's number plus 1.
  void Use(const Matrix4& toClip, std::span<const Matrix4> masks) const;
  // Selects the texture of a shader for one kind.
  void UseTexture(int number) const { Shader::Set(texturePlace, number); }

 private:
  explicit GraphicShader(const std::string& settings);

  Shader shader;
  int toClipPlace, masksPlace, texturePlace;
};

}  // namespace racer::engine
