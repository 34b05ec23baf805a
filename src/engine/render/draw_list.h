#pragma once

#include <span>
#include <vector>

#include "engine/render/fingerprint.h"
#include "engine/render/surface_shader.h"

namespace racer::engine {

// The first three rows of a matrix, which are all that the shaders need.
using MatrixRows = std::array<Vector4, 3>;
inline MatrixRows ToRows(const Matrix4& m) {
  return {Vector4(m[0][0], m[1][0], m[2][0], m[3][0]), Vector4(m[0][1], m[1][1], m[2][1], m[3][1]),
          Vector4(m[0][2], m[1][2], m[2][2], m[3][2])};
}

// A mesh to draw. Collected once per frame for all cameras and shadow maps.
struct Drawable {
  static constexpr std::size_t Rigid = ~std::size_t{0};

  const Mesh* mesh;
  std::span<const Ref<Material>> materials;
  Bounds bounds;
  std::uint32_t layerBit;
  bool castsShadow;
  bool isStill;  // rigid, and has not moved for a while
  bool isMirrored;
  std::size_t bones;  // byte offset of its joints in the bone buffer, or Rigid
  MatrixRows rows;
};

// The mesh parts to draw into an image or a shadow map. Sorted so that equal parts are drawn in one
// call, with few state changes between calls. Transparent parts come last, from far to near.
class DrawList {
 public:
  DrawList();
  ~DrawList();
  DrawList(const DrawList&) = delete;
  DrawList& operator=(const DrawList&) = delete;

  // Compiles one shader before it is needed, but none if a shader has been compiled since the last
  // call. Called in each frame, so that the first scene with athletes does not have to compile
  // several shaders at once.
  static void PrepareShader(bool isHighQuality);

  void Clear() { items.clear(); }
  bool IsEmpty() const { return items.empty(); }
  std::size_t GetSize() const { return items.size(); }
  // Adds to the fingerprint everything that affects the look of the parts. `bones` is the content
  // of the bone buffer.
  void Describe(std::span<const MatrixRows> bones, Fingerprint& to) const;
  // Draws `mesh`, which is the drawable's mesh or its coarse form.
  void AddSurfaces(const Drawable& drawable, const Mesh& mesh, float distance);
  void AddShadow(const Drawable& drawable);
  // These draw into the bound framebuffer and use the bound Frame block. Call DrawSolid before
  // DrawSeeThrough.
  void DrawSolid(std::uint32_t bonesBuffer, bool isHighQuality);
  void DrawSeeThrough(std::uint32_t bonesBuffer, bool isHighQuality);
  void DrawShadows(std::uint32_t bonesBuffer);

 private:
  struct Item {
    std::uint64_t key;
    const Drawable* drawable;
    const Mesh* mesh;
    const Surface* surface;
    std::uint32_t part;
  };

  void Prepare();
  void DrawItems(std::size_t first, std::size_t end, std::uint32_t bonesBuffer, bool isHighQuality);
  std::size_t CountInstances(std::size_t first) const;
  void DrawBatch(std::size_t first, std::size_t count, std::uint32_t bonesBuffer) const;

  std::vector<Item> items;
  std::vector<MatrixRows> instances;
  std::size_t solidCount = 0;
  std::uint32_t instanceBuffer = 0;
};

}  // namespace racer::engine
