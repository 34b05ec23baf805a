#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/model/shapes.h"
#include "engine/render/mesh_renderer.h"

namespace racer::engine {

// What is known about a model without loading it.
struct ModelEntry {
  std::string name, file, group;
  int id = 0;        // the item or object that it stands for; 0: none
  std::string bone;  // where a fashion item is worn
  // For those who look for a model.
  std::string use, gameName, part;
  int triangles = 0;
  BOOST_DESCRIBE_CLASS(ModelEntry, (),
                       (name, file, group, id, bone, use, gameName, part, triangles), (), ())
};
// All models by name. Null when there is none, so names from servers may be asked for.
const ModelEntry* FindModel(std::string_view name);
const std::vector<ModelEntry>& GetModels();

// A prop or a piece of scenery as data, shared by all its copies. FindAsset<ModelAsset>("Fridge")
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
    int parent = -1;  // earlier in the list; -1 for the first, the root
    JointPose pose;
    Look look;  // without a mesh the node is only a place
  };
  struct Collider {
    int node = 0;
    std::string name;  // where the game looks one up
    ShapeKind shape = ShapeKind::box;
    Vector3 size{1}, position{0};
  };
  // Where athletes stand or sit, and things hang or drop; in the root's space.
  struct Point {
    std::string name;
    Vector3 position{0};
    Quaternion rotation{1, 0, 0, 0};
  };

  ~ModelAsset() override;

  const std::vector<Node>& GetNodes() const { return nodes; }
  const std::vector<Point>& GetPoints() const { return points; }
  const Ref<AnimationSet>& GetAnimations() const { return animations; }  // none: it stands still
  // All nodes as one mesh, for scenery.
  const Look& GetWhole();

 private:
  friend class ModelLoader;
  Look MakeLook(MeshData data) const;

  std::vector<Node> nodes;
  std::vector<Collider> colliders;
  std::vector<Point> points;
  Ref<AnimationSet> animations;
  // Worn by all copies; the second one by the parts that light falls through.
  Ref<Material> material, clearMaterial;
  Look whole;
};

}  // namespace racer::engine
