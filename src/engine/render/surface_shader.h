#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/shader.h"

namespace racer::engine {

// The one shader that all meshes are drawn with, in its variants.
class SurfaceShader {
 public:
  enum Block : std::uint32_t { Frame, Bones };
  // Inputs of a vertex after those of a mesh: the rows of the instance's matrix.
  static constexpr std::uint32_t FirstInstanceInput = 6;
  static constexpr std::size_t RowsPerJoint = 3;

  SurfaceShader(bool isSkinned, bool isRich);
  void Use() const { shader.Use(); }
  void SetSurface(const Surface& surface) const;

 private:
  Shader shader;
  int color, look, shine, texture, place;
};

// Draws the depth of meshes only.
std::unique_ptr<Shader> MakeDepthShader(bool isSkinned);

}  // namespace racer::engine
