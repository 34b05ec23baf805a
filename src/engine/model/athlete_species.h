#pragma once

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/animation/dynamic_bone.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

namespace racer::engine {

struct SpeciesFile;

// The meshes of an athlete. Each has its own material.
enum class AthletePart { Body, Eye, Hair };
inline constexpr std::array<const char*, 3> AthletePartNames{"Body", "Eye", "Hair"};

// How finely an athlete is modeled, depending on its size on the screen.
enum class AthleteDetail { Low, Full, Fine };

// What all athletes of a species share: joints in their rest pose, meshes with baked shading, and
// animations. FindAsset<AthleteSpecies>("Vivi") loads it once.
class AthleteSpecies : public Object {
 public:
  struct Joint {
    std::string name;
    int parent = -1;  // index of an earlier joint; -1 for the first
    JointPose pose;
  };

  // The joints that the meshes are bound to.
  struct Skeleton {
    std::vector<Joint> joints;
    std::vector<int> bones;  // joints that move vertices, in the order of MeshData::joints
  };

  // An ear, a tail or a mane that swings.
  struct Swinging {
    std::vector<int> joints;    // from the body outward
    std::vector<Vector3> ends;  // where each joint ends, in the joint's space
    DynamicBoneSettings outside, inside;
  };

  ~AthleteSpecies() override;

  // Checks whether the species exists, without loading it.
  static bool Exists(std::string_view name);

  const Skeleton& GetSkeleton() const { return skeleton; }
  const std::vector<Joint>& GetJoints() const { return skeleton.joints; }
  const std::vector<Swinging>& GetDynamicBones() const { return dynamicBones; }
  const Ref<AnimationSet>& GetAnimations() const { return animations; }
  const std::vector<int>& GetBones() const { return skeleton.bones; }
  // Check HasMeshes first: otherwise this call may build the meshes, which is slow.
  const Ref<Mesh>& GetMesh(AthletePart part, AthleteDetail detail = AthleteDetail::Full);
  // Always true for AthleteDetail::Full. If it returns false, a worker thread is building the
  // meshes, and they will be available some frames later.
  bool HasMeshes(AthleteDetail detail);
  // The default colors by name. Skins replace some of them.
  const std::map<std::string, Color>& GetPalette() const;

 private:
  friend class SpeciesLoader;
  using Meshes = std::array<Ref<Mesh>, 3>;

  Meshes& GetMeshes(AthleteDetail detail) { return meshes[static_cast<std::size_t>(detail)]; }

  Skeleton skeleton;
  std::shared_ptr<const SpeciesFile> shapes;  // has only the palette and the parts
  std::vector<Swinging> dynamicBones;
  Ref<AnimationSet> animations;
  std::array<Meshes, 3> meshes;  // indexed by AthleteDetail
  std::array<bool, 3> isMaking{};
};

// One look of a species: its materials, and for some skins an extra mesh and accessories.
// FindAsset<AthleteSkin> accepts the skin's id, or the name of the species for its default look.
class AthleteSkin : public Object {
 public:
  ~AthleteSkin() override;

  std::string species;
  std::array<Ref<Material>, 3> materials;  // indexed by AthletePart
  std::map<int, std::string> accessories;  // part of the body → model
  // Extra meshes that move with the athlete's joints. Null for most skins. Things that the athlete
  // wears on its back hide `back`.
  Ref<Mesh> mesh, back;

 private:
  friend class SkinLoader;
  Ref<Texture> palette;
};

// Reads the animations that all species share. Otherwise, the first athlete has to wait for them.
// May be called on any thread.
void ReadSharedAnimations();

}  // namespace racer::engine
