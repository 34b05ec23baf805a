#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/shader.h"

namespace racer::engine {

// The shader that draws all meshes. It has variants for skinned meshes and for high quality.
class SurfaceShader {
 public:
  enum Block : std::uint32_t { Frame, Bones };
  // Location of the first row of the instance's matrix, after the inputs of a mesh.
  static constexpr std::uint32_t FirstInstanceInput = 6;
  static constexpr std::size_t RowsPerJoint = 3;

  SurfaceShader(bool isSkinned, bool isHighQuality);
  void Use() const { shader.Use(); }
  void SetSurface(const Surface& surface) const;

 private:
  Shader shader;
  int color, look, shine, texture, textureTransform;
};

// Draws only the depth of meshes.
std::unique_ptr<Shader> MakeDepthShader(bool isSkinned);

}  // namespace racer::engine
