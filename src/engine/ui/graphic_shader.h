#pragma once

#include "engine/render/shader.h"
#include "engine/ui/graphic_mesh.h"

namespace racer::engine {

// Draws every kind of graphic; see GraphicKind.
class GraphicShader {
 public:
  static constexpr int MaxTextures = 8, MaxMasks = 24;
  // Holes and falls of boxes come in bytes: so many steps make a unit, and shadows fall at least
  // this far up.
  static constexpr int HoleSteps = 8, FallSteps = 4, HighestShadow = 16;

  // A graphics card draws all kinds mixed. Without one every pixel would pay for all of them, so
  // each kind is drawn by itself, with only what it needs.
  static bool DrawsKindsApart();
  static void SetDrawsKindsApart(bool value);  // for tests, before anything is drawn

  static const GraphicShader& ForAll();
  static const GraphicShader& ForOne(GraphicKind kind, bool isMasked);
  // With the graphics.
  static void Release();

  // The masks in the form that the shader takes: rows to their middle with half the size behind
  // them, then the radius and the number of the parent plus 1.
  void Use(const Matrix4& toClip, std::span<const Matrix4> masks) const;
  // Where a shader for one kind finds its texture.
  void UseTexture(int number) const { Shader::Set(texturePlace, number); }

 private:
  explicit GraphicShader(const std::string& settings);

  Shader shader;
  int toClipPlace, masksPlace, texturePlace;
};

}  // namespace racer::engine
