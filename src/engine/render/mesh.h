#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/math.h"
#include "engine/render/graphics_object.h"

namespace racer::engine {

class VertexBuffer;

struct Bounds {
  Vector3 center{0}, extent{0};  // the extent is half of the size
  static Bounds Around(Vector3 min, Vector3 max) {
    return {(min + max) * 0.5f, (max - min) * 0.5f};
  }
  // Returns the axis-aligned box around the transformed box.
  Bounds Transformed(const Matrix4& matrix) const;
};

struct Vertex {
  Vector3 position{0};
  Vector3 normal{0, 1, 0};
  Vector2 coordinate{0};  // on the texture, from the lower left
  Color color;            // sRGB; multiplied by the material's color
  float glow = 0;         // 0 to 1: light that the surface emits, whatever the lighting is
  int joint = 0;          // index into MeshData::joints

  bool operator==(const Vertex&) const = default;
};

// The triangles of a mesh. Seen from the front, the corners of a triangle are in clockwise order:
// cross(b - a, c - a) points in the direction of the normal.
struct MeshData {
  std::vector<Vertex> vertices;
  // Vertex indices of each part's triangles. Each part has its own material.
  std::vector<std::vector<std::uint32_t>> parts;
  // Names of the bones that move the vertices, at most Mesh::MaxJoints. Empty for a rigid mesh. If
  // there are joints, positions and normals are in the space of the vertex's joint.
  std::vector<std::string> joints;

  // Adds the triangles of each part of `other` to the part with the same index.
  void Append(const MeshData& other, const Matrix4& matrix = Matrix4(1));

  bool operator==(const MeshData&) const = default;
};

// A mesh in GPU memory, shared by everything that shows it.
class Mesh : public GraphicsObject {
 public:
  static constexpr int MaxJoints = 40;

  // Drawn instead in shadow maps, and in images where the mesh is so small that it looks the same.
  // Has the same parts. Null if there is none.
  Ref<Mesh> coarse;
  float coarseError = 0;  // how far round surfaces of `coarse` are from where they should be

  static Mesh& Create(MeshData data);
  ~Mesh() override;

  const MeshData& GetData() const { return data; }
  const Bounds& GetBounds() const { return bounds; }  // only for rigid meshes
  std::size_t GetPartCount() const { return data.parts.size(); }
  bool IsSkinned() const { return !data.joints.empty(); }
  // Bounds of the vertices of each joint, in the joint's space.
  const std::vector<Bounds>& GetJointBounds() const { return jointBounds; }
  // The buffer is created on first use, so that meshes can be built without graphics. It has the
  // indices of all parts, one part after the other.
  const VertexBuffer& GetBuffer() const;
  bool HasBuffer() const { return buffer != nullptr; }

 private:
  explicit Mesh(MeshData data);
  void Measure();

  MeshData data;
  Bounds bounds;
  std::vector<Bounds> jointBounds;
  mutable std::unique_ptr<VertexBuffer> buffer;
};

}  // namespace racer::engine
