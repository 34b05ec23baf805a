#pragma once

#include <span>
#include <vector>

#include "engine/render/fingerprint.h"
#include "engine/render/surface_shader.h"

namespace racer::engine {

// Three rows of a matrix, as the shaders take them.
using MatrixRows = std::array<Vector4, 3>;
inline MatrixRows ToRows(const Matrix4& m) {
  return {Vector4(m[0][0], m[1][0], m[2][0], m[3][0]), Vector4(m[0][1], m[1][1], m[2][1], m[3][1]),
          Vector4(m[0][2], m[1][2], m[2][2], m[3][2])};
}

// One mesh and its place, gathered once a frame for all pictures and shadows.
struct Drawable {
  static constexpr std::size_t Rigid = ~std::size_t{0};

  const Mesh* mesh;
  std::span<const Ref<Material>> materials;
  Bounds bounds;
  std::uint32_t layerBit;
  bool castsShadow;
  bool isStill;  // a rigid one that has not moved for a while
  bool isMirrored;
  std::size_t bones;  // where its joints begin in the buffer of bones, in bytes; or Rigid
  MatrixRows rows;
};

// What is drawn into one picture or shadow map: parts of meshes, sorted so that many alike become
// one call and little has to change between calls; see-through ones last, from far to near.
class DrawList {
 public:
  DrawList();
  ~DrawList();
  DrawList(const DrawList&) = delete;
  DrawList& operator=(const DrawList&) = delete;

  // Compiles a shader that nothing has needed so far, unless this frame had to wait for another.
  // The first scene with athletes would need several at once.
  static void PrepareShader(bool isRich);

  void Clear() { items.clear(); }
  bool IsEmpty() const { return items.empty(); }
  std::size_t GetSize() const { return items.size(); }
  // Adds all that decides how the items look; the bones are those that the drawables point to.
  void Describe(std::span<const MatrixRows> bones, Fingerprint& to) const;
  void AddSurfaces(const Drawable& drawable, float distance);
  void AddShadow(const Drawable& drawable);
  // All draw into what is bound, with the frame block and the bones in place; first the solid
  // surfaces.
  void DrawSolid(std::uint32_t bonesBuffer, bool isRich);
  void DrawSeeThrough(std::uint32_t bonesBuffer, bool isRich);
  void DrawShadows(std::uint32_t bonesBuffer);

 private:
  struct Item {
    std::uint64_t key;
    const Drawable* drawable;
    const Surface* surface;
    std::uint32_t part;
  };

  void Prepare();
  void DrawItems(std::size_t first, std::size_t end, std::uint32_t bonesBuffer, bool isRich);
  std::size_t CountAlike(std::size_t first) const;
  void DrawBatch(std::size_t first, std::size_t count, std::uint32_t bonesBuffer) const;

  std::vector<Item> items;
  std::vector<MatrixRows> instances;
  std::size_t solidCount = 0;
  std::uint32_t instanceBuffer = 0;
};

}  // namespace racer::engine
