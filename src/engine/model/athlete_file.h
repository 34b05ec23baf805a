#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/clip_file.h"
#include "engine/animation/dynamic_bone.h"
#include "engine/model/shapes.h"

// The JSON format of assets/art/athletes and skins.json, explained in
// assets/art/athletes/format.md.
namespace racer::engine {

struct RigFile {
  struct Joint {
    std::string name, parent;
    Vector3 pos{0}, rot{0}, scale{1};
    BOOST_DESCRIBE_CLASS(Joint, (), (name, parent, pos, rot, scale), (), ())
  };
  // How a kind of ear, tail or mane swings outside and inside a race.
  struct Swinging {
    DynamicBoneSettings outside, inside;
    BOOST_DESCRIBE_CLASS(Swinging, (), (outside, inside), (), ())
  };
  std::vector<Joint> joints;
  std::map<std::string, Swinging> dynamicBones;
  BOOST_DESCRIBE_CLASS(RigFile, (), (joints, dynamicBones), (), ())
};

struct SpeciesFile {
  struct Rest {
    std::optional<Vector3> pos, rot, scale;
    BOOST_DESCRIBE_CLASS(Rest, (), (pos, rot, scale), (), ())
  };
  struct Part {
    std::string joint, color, mesh;
    ShapeKind shape = ShapeKind::sphere;
    Vector3 size{1}, pos{0}, rot{0};
    float round = 0, top = 0, tube = 0, arc = 360;
    int seg = 0;
    BOOST_DESCRIBE_CLASS(Part, (),
                         (joint, color, mesh, shape, size, pos, rot, round, top, tube, arc, seg),
                         (), ())
  };
  std::string Class, animal;
  int modelId = 0;  // item id of the athlete
  std::map<std::string, Color> palette;
  std::map<std::string, Rest> joints;
  std::vector<Part> parts;
  std::map<std::string, std::string> dynamicBones;  // first joint → key in RigFile::dynamicBones
  std::map<std::string, ClipFile> animations;
  BOOST_DESCRIBE_CLASS(SpeciesFile, (),
                       (Class, animal, modelId, palette, joints, parts, dynamicBones, animations),
                       (), ())
};

struct SkinFile {
  std::string Class;
  std::map<std::string, Color> palette;
  std::map<int, std::string> SkinFashionDict;
  // Added to the parts of the species. Things that the athlete wears on its back hide `back`.
  std::vector<SpeciesFile::Part> parts, back;
  BOOST_DESCRIBE_CLASS(SkinFile, (), (Class, palette, SkinFashionDict, parts, back), (), ())
};

}  // namespace racer::engine
