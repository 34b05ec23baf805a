/*
 * Turns mesh data into something that can be drawn. Creating a mesh checks its indices and
 * measures its bounds on the CPU; the first call of GetBuffer packs the vertices and uploads them
 * together with the joined indices of all parts. Append works earlier, on plain MeshData, to merge
 * several meshes into one.
 */
#include "engine/render/mesh.h"

#include "engine/render/shader.h"

namespace racer::engine {
namespace {

// A vertex in GPU memory. `Inputs` lists its members in the order of the shaders' inputs.
struct PackedVertex {
  Vector3 position, normal;
  Vector2 coordinate;
  std::array<std::uint8_t, 4> color;
  // Glow is normalized to 0 to 1 for the shader, while the joint arrives as its plain number. The
  // unused bytes fill up the group of four.
  std::uint8_t glow, joint, unused[2];
};
using Type = VertexInput::Type;
constexpr VertexInput Inputs[] = {
    {3, Type::Float, offsetof(PackedVertex, position)},
    {3, Type::Float, offsetof(PackedVertex, normal)},
    {2, Type::Float, offsetof(PackedVertex, coordinate)},
    {4, Type::UnsignedByteNormalized, offsetof(PackedVertex, color)},
    {1, Type::UnsignedByteNormalized, offsetof(PackedVertex, glow)},
    {1, Type::UnsignedByte, offsetof(PackedVertex, joint)},
};

// Adding 0.5 rounds to the nearest step instead of down: 0.5 becomes 128, not 127. Clamping first
// keeps the cast in range.
std::uint8_t ToByte(float value) { return static_cast<std::uint8_t>(Clamp01(value) * 255 + 0.5f); }

PackedVertex Pack(const Vertex& v) {
  return {v.position,
          v.normal,
          v.coordinate,
          {ToByte(v.color.r), ToByte(v.color.g), ToByte(v.color.b), ToByte(v.color.a)},
          ToByte(v.glow),
          static_cast<std::uint8_t>(v.joint),
          {}};
}

}  // namespace

Bounds Bounds::Transformed(const Matrix4& matrix) const {
  const glm::mat3 turn(matrix);
  // With absolute values, every axis adds its full reach, whatever its sign. A quarter turn about
  // z thus changes an extent of (2, 1, 1) to (1, 2, 1).
  const glm::mat3 size(glm::abs(turn[0]), glm::abs(turn[1]), glm::abs(turn[2]));
  return {Vector3(matrix * Vector4(center, 1)), size * extent};
}

void MeshData::Append(const MeshData& other, const Matrix4& matrix) {
  // Taken before any vertex is added, as the offset for the indices of `other`.
  const auto first = static_cast<std::uint32_t>(vertices.size());
  // The inverse transpose keeps normals perpendicular to their surface when the matrix scales the
  // axes unequally.
  const glm::mat3 normalMatrix = glm::transpose(glm::inverse(glm::mat3(matrix)));
  const bool isMirrored = glm::determinant(glm::mat3(matrix)) < 0;
  for (Vertex vertex : other.vertices) {
    vertex.position = Vector3(matrix * Vector4(vertex.position, 1));
    vertex.normal = Normalize(normalMatrix * vertex.normal);
    vertices.push_back(vertex);
  }
  if (parts.size() < other.parts.size()) parts.resize(other.parts.size());
  for (std::size_t part = 0; part < other.parts.size(); ++part) {
    const auto& corners = other.parts[part];
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
      // Mirroring reverses the winding, so the last two corners trade places: 0, 1, 2 becomes 0,
      // 2, 1. Otherwise these triangles would face away from their normals.
      const auto [b, c] = isMirrored ? std::pair(2, 1) : std::pair(1, 2);
      for (std::size_t corner : {i, i + b, i + c}) parts[part].push_back(first + corners[corner]);
    }
  }
}

Mesh& Mesh::Create(MeshData data) { return *new Mesh(std::move(data)); }

Mesh::Mesh(MeshData newData) : data(std::move(newData)) { Measure(); }
// Defined here because the header only declares VertexBuffer, and unique_ptr needs the complete
// type to delete it.
Mesh::~Mesh() = default;

const VertexBuffer& Mesh::GetBuffer() const {
  if (buffer) return *buffer;
  buffer = std::make_unique<VertexBuffer>(Inputs, sizeof(PackedVertex));
  std::vector<PackedVertex> vertices;
  vertices.reserve(data.vertices.size());
  for (const Vertex& vertex : data.vertices) vertices.push_back(Pack(vertex));
  std::vector<std::uint32_t> corners;
  for (const auto& part : data.parts) corners.insert(corners.end(), part.begin(), part.end());
  buffer->Fill(std::as_bytes(std::span(vertices)), corners, true);
  return *buffer;
}

// Throws on bad data, so that Create never returns a mesh whose triangles refer to vertices that
// do not exist.
void Mesh::Measure() {
  if (data.joints.size() > MaxJoints) throw std::invalid_argument("a mesh has too many joints");
  for (const auto& corners : data.parts) {
    for (std::uint32_t corner : corners) {
      if (corner >= data.vertices.size())
        throw std::invalid_argument("a mesh refers to a missing vertex");
    }
  }
  struct Box {
    Vector3 min{std::numeric_limits<float>::max()}, max{std::numeric_limits<float>::lowest()};
    void Add(Vector3 point) {
      min = glm::min(min, point);
      max = glm::max(max, point);
    }
    // Without points, min is still above max, and the result is a box of size zero at the origin.
    Bounds Get() const { return min.x > max.x ? Bounds() : Bounds::Around(min, max); }
  };
  Box all;
  std::vector<Box> boxes(data.joints.size());
  for (const Vertex& vertex : data.vertices) {
    all.Add(vertex.position);
    // Throws if the joint is out of range. A negative one becomes a huge index and is caught too.
    if (IsSkinned()) boxes.at(static_cast<std::size_t>(vertex.joint)).Add(vertex.position);
  }
  // In a skinned mesh, this mixes positions from different joint spaces, so only jointBounds is
  // meaningful there.
  bounds = all.Get();
  jointBounds.clear();
  for (const Box& box : boxes) jointBounds.push_back(box.Get());
}

}  // namespace racer::engine
