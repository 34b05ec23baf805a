/*
 * Turns the shapes of a species into three meshes, one for each AthletePart. The constructor first
 * places the shapes in the rest pose, and Bake then writes their vertices. This order matters,
 * because the normal and the shade of a vertex depend on the other shapes around it, including
 * those later in the list. Comparisons between shapes happen in the space of the rest pose, while
 * the finished vertices are stored relative to the one joint that each of them follows.
 */
#include "engine/model/athlete_baker.h"

#include "engine/data/read_asset.h"
#include "engine/render/color_space.h"

namespace racer::engine {
namespace {

class Baker {
 public:
  // Keeps references to the skeleton and the file, so both must outlive the baker. A parent has to
  // come before its children, since its matrix in `rest` is used for theirs.
  Baker(const AthleteSpecies::Skeleton& skeleton, const SpeciesFile& file, AthleteDetail detail)
      : skeleton(skeleton), file(file) {
    for (const AthleteSpecies::Joint& joint : skeleton.joints) {
      const Matrix4 local = joint.pose.GetMatrix();
      rest.push_back(joint.parent < 0 ? local : rest[joint.parent] * local);
    }
    for (const SpeciesFile::Part& part : file.parts) {
      if (detail != AthleteDetail::Low || IsSeenFromAfar(part)) Place(part, detail);
    }
  }

  std::array<MeshData, 3> Bake() {
    std::array<MeshData, 3> meshes;
    for (MeshData& mesh : meshes) {
      mesh.parts.resize(1);
      for (const int bone : skeleton.bones) {
        // The vertices refer to this list by index, so it has the order of `skeleton.bones`.
        mesh.joints.push_back(skeleton.joints[bone].name);
      }
    }
    for (const Solid& solid : solids) Add(solid, meshes[static_cast<int>(solid.mesh)]);
    return meshes;
  }

 private:
  // A shape at its position in the rest pose.
  struct Solid {
    // Indices into the joints of the skeleton and into the palette, in the order of its map.
    int joint, color;
    AthletePart mesh;
    bool isPlain;  // eyes and lids are neither blended nor shaded
    // Whether the shape changes the normals and the shade of others. `toBall` and `ballOffset` are
    // set only if it does.
    bool givesShade;
    Vector3 half;
    float thickness;  // half of the smallest extent
    ShapeMesh shape;
    // `local` leads from the shape to its joint, `world` from the shape to the rest pose.
    Matrix4 local, world;
    glm::mat3 toNormal;
    // Maps world positions into a space where the shape is a unit ball at the origin.
    glm::mat3 toBall;
    Vector3 ballOffset;
  };

  static bool IsLid(const std::string& joint) { return joint.ends_with("_Lid"); }
  static bool IsSeenFromAfar(const SpeciesFile::Part& part) {
    // Decides what stays in the Low meshes. A ball of size 0.04 is left out, but a rod of 0.02 by
    // 0.02 by 0.1 stays because of its length.
    return std::max({part.size.x, part.size.y, part.size.z}) >= 0.05f && !IsLid(part.joint);
  }
  // With seg 12, a sphere gets 24 steps when Fine, 12 when Full and 8 when Low, where the minimum
  // replaces 6. A cone or torus may go down to 6. Boxes are not reduced.
  static int GetSteps(const SpeciesFile::Part& part, AthleteDetail detail) {
    if (detail == AthleteDetail::Fine) return 2 * part.seg;
    if (detail == AthleteDetail::Full || part.shape == ShapeKind::box) return part.seg;
    const bool isTurned = part.shape == ShapeKind::cone || part.shape == ShapeKind::torus;
    return std::max(isTurned ? 6 : 8, part.seg / 2);
  }

  void Place(const SpeciesFile::Part& part, AthleteDetail detail) {
    const auto& joints = skeleton.joints;
    const auto joint =
        std::ranges::find_if(joints, [&](const auto& j) { return j.name == part.joint; });
    const auto color = file.palette.find(part.color);
    const auto mesh = std::ranges::find(AthletePartNames, part.mesh);
    const auto index = static_cast<int>(joint - joints.begin());
    const auto& bones = skeleton.bones;
    // An unknown joint gives the index past the end, which is not among the bones, so one test
    // covers both cases. It also rejects a joint that exists but carries no part of the species,
    // as a skin might name.
    const bool moves = std::ranges::find(bones, index) != bones.end();
    if (!moves) throw UnknownName("there is no joint", part.joint);
    if (color == file.palette.end()) throw UnknownName("there is no color", part.color);
    if (mesh == AthletePartNames.end()) throw UnknownName("there is no mesh", part.mesh);
    Solid solid;
    solid.joint = index;
    // The palette is a sorted map, and the texture of a skin is filled in the same order, so this
    // position is also the texel.
    solid.color = static_cast<int>(std::distance(file.palette.begin(), color));
    solid.mesh = static_cast<AthletePart>(mesh - AthletePartNames.begin());
    solid.isPlain = solid.mesh == AthletePart::Eye || IsLid(part.joint);
    solid.givesShade = solid.mesh != AthletePart::Eye &&
                       (part.shape == ShapeKind::sphere || part.shape == ShapeKind::capsule ||
                        part.shape == ShapeKind::box);
    solid.half = part.size / 2.0f;
    solid.thickness = std::min({solid.half.x, solid.half.y, solid.half.z});
    solid.shape = MakeShape(
        {part.shape, part.size, part.round, part.top, part.tube, GetSteps(part, detail), part.arc});
    solid.local = JointPose{part.pos, FromEuler(part.rot)}.GetMatrix();
    solid.world = rest[solid.joint] * solid.local;
    const Matrix4 inverse = glm::inverse(solid.world);
    solid.toNormal = glm::transpose(glm::mat3(inverse));
    // Divides by the half extents. With half extents of 0.1, 0.2 and 0.1, the top at (0, 0.2, 0)
    // becomes (0, 1, 0). Capsules and boxes are thus treated as the ellipsoid that touches their
    // sides.
    const glm::mat3 shrink(1 / solid.half.x, 0, 0, 0, 1 / solid.half.y, 0, 0, 0, 1 / solid.half.z);
    if (solid.givesShade) {
      solid.toBall = shrink * glm::mat3(inverse);
      solid.ballOffset = Vector3(inverse[3]) / solid.half;
    }
    solids.push_back(std::move(solid));
  }

  void Add(const Solid& solid, MeshData& to) const {
    const auto& bones = skeleton.bones;
    const auto bone = std::ranges::find(bones, solid.joint) - bones.begin();
    // Aims at the center of the texel: color 2 of 4 gives 2.5 / 4 = 0.625.
    const float place =
        (static_cast<float>(solid.color) + 0.5f) / static_cast<float>(file.palette.size());
    const auto first = static_cast<std::uint32_t>(to.vertices.size());
    // Normals go from the joint to the rest pose by the inverse transpose, so the plain transpose
    // brings them back.
    const glm::mat3 toJoint = glm::transpose(glm::mat3(rest[solid.joint]));
    for (std::size_t i = 0; i < solid.shape.positions.size(); ++i) {
      const Vector3 position = solid.shape.positions[i];
      Vector3 normal = glm::normalize(solid.toNormal * solid.shape.normals[i]);
      float shade = 1;
      if (!solid.isPlain) Blend(solid, Vector3(solid.world * Vector4(position, 1)), normal, shade);
      // The floor of 0.35 keeps places between many shapes from turning black.
      const float gray = ToSrgb(std::max(0.35f, shade));
      to.vertices.push_back({.position = Vector3(solid.local * Vector4(position, 1)),
                             .normal = glm::normalize(toJoint * normal),
                             .coordinate = {place, 0.5f},
                             .color = {gray, gray, gray},
                             .joint = static_cast<int>(bone)});
    }
    // The shapes share one vertex list, so their corners are shifted by the vertices that were
    // there before.
    for (const std::uint32_t corner : solid.shape.corners) to.parts[0].push_back(first + corner);
  }

  // Blends the normal and darkens the shade at a point of `solid`, depending on the shapes nearby.
  void Blend(const Solid& solid, Vector3 point, Vector3& normal, float& shade) const {
    // `normal` changes as seams are added. Shading uses the original one, so that it does not
    // depend on the order of the shapes.
    const Vector3 ownNormal = normal;
    for (const Solid& other : solids) {
      if (!other.givesShade || &other == &solid) continue;
      const Vector3 inBall = other.toBall * point + other.ballOffset;
      const float squared = glm::dot(inBall, inBall);
      // Beyond three radii a shape has no effect. The factor 3 - distance below fades the shade to
      // nothing there, so no edge shows.
      if (squared >= 9) continue;
      const float distance = std::max(1e-6f, std::sqrt(squared));
      if (distance > 0.3f && distance < 2 && AreOneBody(solid, other)) {
        normal += GetSeam(solid, other, inBall, distance);
      }
      // Thin shapes still blend their seams but cast no shade.
      if (other.thickness < 0.022f) continue;
      // 1 if the normal points toward the other shape, -1 if it points away.
      const float over = -glm::dot(glm::normalize(other.toBall * ownNormal), inBall) / distance;
      const float reach = std::max(distance, 1.0f);
      // A point on the surface of the other shape that faces it gets 1 - 0.55 = 0.45. At two radii
      // it gets 1 - 0.55 / 4 = 0.86. A surface seen edge-on is still darkened a little, and one
      // that faces away is not.
      shade *= 1 - 0.55f * std::max(0.0f, 0.8f * over + 0.2f) / (reach * reach) *
                       std::min(1.0f, 3 - distance);
    }
  }

  // Shapes on one joint, or on a joint and its direct parent, can merge if they have the same
  // color. A root's parent is -1, which matches no joint.
  bool AreOneBody(const Solid& a, const Solid& b) const {
    const auto& joints = skeleton.joints;
    return a.color == b.color && (a.joint == b.joint || joints[a.joint].parent == b.joint ||
                                  joints[b.joint].parent == a.joint);
  }

  // Returns what to add to the normal to hide the seam with the other shape.
  static Vector3 GetSeam(const Solid& solid, const Solid& other, Vector3 inBall, float distance) {
    const Vector3 slope = inBall / other.half;
    // Estimates the distance to the other surface by dividing the excess over 1 by its gradient.
    // For a ball of radius 0.1 and a distance of 1.1 this is 0.01.
    const float way = std::abs(distance - 1) * distance / glm::length(slope);
    // With both thicknesses at 0.1 the seam is 0.045 wide, so a way of 0.01 gives a weight of
    // 0.78. The last line smooths it to 0.87, so that the blend starts and ends without a crease.
    const float weight = 1 - way / (0.35f * std::min(solid.thickness, other.thickness) + 0.01f);
    if (weight <= 0) return Vector3(0);
    return glm::normalize(other.toNormal * slope) * weight * weight * (3 - 2 * weight);
  }

  const AthleteSpecies::Skeleton& skeleton;
  const SpeciesFile& file;
  // Leads from each joint to the rest pose, indexed like the joints of the skeleton.
  std::vector<Matrix4> rest;
  std::vector<Solid> solids;
};

}  // namespace

std::array<MeshData, 3> BakeAthlete(const AthleteSpecies::Skeleton& skeleton,
                                    const SpeciesFile& file, AthleteDetail detail) {
  return Baker(skeleton, file, detail).Bake();
}

}  // namespace racer::engine
