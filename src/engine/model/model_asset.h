#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/model/shapes.h"
#include "engine/render/mesh_renderer.h"

namespace racer::engine {

// An entry of the model index, available without loading the model.
struct ModelEntry {
  std::string name, file, group;
  int id = 0;                      // id of the item or object that the model shows; 0 for none
  std::string bone;                // joint that a fashion item is attached to
  std::vector<std::string> hides;  // joints whose parts a hat hides
  bool isFine = false;             // round parts get twice the steps where the model is shown large
  // Descriptions for developers who search for a model.
  std::string use, gameName, part;
  int triangles = 0;
  BOOST_DESCRIBE_CLASS(ModelEntry, (),
                       (name, file, group, id, bone, hides, isFine, use, gameName, part, triangles),
                       (), ())
};
// Returns null for unknown names, so names from servers are safe to pass.
const ModelEntry* FindModel(std::string_view name);
const std::vector<ModelEntry>& GetModels();

// The data of a prop or a piece of scenery, shared by all copies. FindAsset<ModelAsset>("Fridge")
// loads it once; a Model component shows it.
class ModelAsset : public Object {
 public:
  // A mesh with the materials of its parts.
  struct Look {
    Ref<Mesh> mesh;
    std::vector<Ref<Material>> materials;
    void ShowOn(SceneObject& object) const;
  };
  struct Node {
    std::string name;
    int parent = -1;  // index of an earlier node; -1 for the first, the root
    JointPose pose;
    Look look;  // has no mesh if the node only positions its child nodes
  };
  // A named place on the model, for example where an athlete sits or an object hangs. Relative to
  // the root node.
  struct Point {
    std::string name;
    Vector3 position{0};
    Quaternion rotation{1, 0, 0, 0};
  };

  ~ModelAsset() override;

  const std::vector<Node>& GetNodes() const { return nodes; }
  const std::vector<Point>& GetPoints() const { return points; }
  const Ref<AnimationSet>& GetAnimations() const { return animations; }  // null if nothing moves
  // Returns all nodes as one mesh, which is cheaper to draw. For scenery without animations.
  const Look& GetWhole();

 private:
  friend class ModelLoader;
  Look MakeLook(MeshData data) const;

  std::vector<Node> nodes;
  std::vector<Point> points;
  Ref<AnimationSet> animations;
  // Shared by all copies of the model. `transparentMaterial` is for parts with an alpha below 1.
  Ref<Material> material, transparentMaterial;
  Look whole;
};

}  // namespace racer::engine
