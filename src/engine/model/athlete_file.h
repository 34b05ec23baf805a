#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/clip_file.h"
#include "engine/model/shapes.h"

// The files of assets/art/athletes and the skins as they are written; the page beside them explains
// the members.
namespace racer::engine {

struct RigFile {
  struct Joint {
    std::string name, parent;
    Vector3 pos{0}, rot{0}, scale{1};
    BOOST_DESCRIBE_CLASS(Joint, (), (name, parent, pos, rot, scale), (), ())
  };
  std::vector<Joint> joints;
  BOOST_DESCRIBE_CLASS(RigFile, (), (joints), (), ())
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
    float round = 0, top = 0, tube = 0;
    int seg = 0;
    BOOST_DESCRIBE_CLASS(Part, (),
                         (joint, color, mesh, shape, size, pos, rot, round, top, tube, seg), (), ())
  };
  std::map<std::string, Color> palette;
  std::map<std::string, Rest> joints;
  std::vector<Part> parts;
  std::map<std::string, ClipFile> animations;
  BOOST_DESCRIBE_CLASS(SpeciesFile, (), (palette, joints, parts, animations), (), ())
};

struct SkinFile {
  std::string Class;
  std::map<std::string, Color> palette;
  std::map<int, std::string> SkinFashionDict;
  BOOST_DESCRIBE_CLASS(SkinFile, (), (Class, palette, SkinFashionDict), (), ())
};

}  // namespace racer::engine
