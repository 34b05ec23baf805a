/*
 * Mirrors a prop file as plain values that ModelLoader turns into a ModelAsset. Nodes, parts and
 * colors are referred to by name, and an unknown name is noticed only when the model is built.
 */
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/clip_file.h"
#include "engine/model/shapes.h"

// The JSON format of the files in assets/art/props, explained in format.md there.
namespace racer::engine {

struct ModelFile {
  struct Node {
    // An empty parent marks a root; otherwise the parent has to stand earlier in the list.
    std::string name, parent;
    Vector3 pos{0}, rot{0}, scale{1};
    BOOST_DESCRIBE_CLASS(Node, (), (name, parent, pos, rot, scale), (), ())
  };
  struct Part {
    std::string node, color;
    ShapeKind shape = ShapeKind::sphere;
    Vector3 size{1}, pos{0}, rot{0};
    // The alpha given here replaces the one of the palette color.
    float round = 0, top = 0, tube = 0, glow = 0, alpha = 1;
    int seg = 0;
    BOOST_DESCRIBE_CLASS(Part, (),
                         (node, color, shape, size, pos, rot, round, top, tube, glow, alpha, seg),
                         (), ())
  };
  struct Point {
    Vector3 pos{0}, rot{0};
    BOOST_DESCRIBE_CLASS(Point, (), (pos, rot), (), ())
  };

  std::string name;
  std::map<std::string, Color> palette;
  std::vector<Node> nodes;
  std::vector<Part> parts;
  std::map<std::string, Point> points;
  std::map<std::string, ClipFile> animations;
  BOOST_DESCRIBE_CLASS(ModelFile, (), (name, palette, nodes, parts, points, animations), (), ())
};

}  // namespace racer::engine
