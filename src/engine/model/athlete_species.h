#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/animation/dynamic_bone.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

namespace racer::engine {

// The meshes of an athlete; each wears its own material.
enum class AthletePart { Body, Eye, Hair };
inline constexpr std::array<const char*, 3> AthletePartNames{"Body", "Eye", "Hair"};

// What all athletes of one kind share: joints at rest, meshes with their seams and shades baked in,
// and what they can do. FindAsset<AthleteSpecies>("Vivi") loads it once.
class AthleteSpecies : public Object {
 public:
  struct Joint {
    std::string name;
    int parent = -1;  // earlier in the list; -1 for the first
    JointPose pose;
  };

  // What the shapes of its meshes hang on.
  struct Skeleton {
    std::vector<Joint> joints;
    std::vector<int> bones;  // the joints that move the vertices of all meshes, in their order
  };

  // An ear, a tail or a mane that swings.
  struct Swinging {
    std::vector<int> joints;    // from the body outwards
    std::vector<Vector3> ends;  // of each of them
    DynamicBoneSettings outside, inside;
  };

  ~AthleteSpecies() override;

  const Skeleton& GetSkeleton() const { return skeleton; }
  const std::vector<Joint>& GetJoints() const { return skeleton.joints; }
  const std::vector<Swinging>& GetDynamicBones() const { return dynamicBones; }
  const Ref<AnimationSet>& GetAnimations() const { return animations; }
  const std::vector<int>& GetBones() const { return skeleton.bones; }
  // The low form serves athletes that are seen smaller than 80 pixels.
  const Ref<Mesh>& GetMesh(AthletePart part, bool isLow = false);
  // Otherwise they are made beside the game, and are there some frames later.
  bool HasLowMeshes();
  // By the names that the meshes' colours have; skins replace some of them.
  const std::map<std::string, Color>& GetPalette() const { return palette; }

 private:
  friend class SpeciesLoader;
  using Meshes = std::array<Ref<Mesh>, 3>;

  std::string name;
  Skeleton skeleton;
  std::vector<Swinging> dynamicBones;
  std::map<std::string, Color> palette;
  Ref<AnimationSet> animations;
  Meshes meshes, lowMeshes;
  bool isMakingLow = false;
};

// One look of a species: what its meshes wear, and a mesh and accessories that belong to it. Found
// by the id of the skin, or by the name of the species for its plain look.
class AthleteSkin : public Object {
 public:
  ~AthleteSkin() override;

  std::string species;
  std::array<Ref<Material>, 3> materials;  // by AthletePart
  std::map<int, std::string> accessories;  // part of the body → model
  // Moves with the joints that the athlete's own meshes have; none for most skins.
  Ref<Mesh> mesh;

 private:
  friend class SkinLoader;
  Ref<Texture> palette;
};

}  // namespace racer::engine
