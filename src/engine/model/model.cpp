/*
 * Keeps a tree of scene objects below the component's object in step with the model's name. Show
 * destroys the old tree and has MakeContent build the new one; OnCreated builds one only if none
 * exists yet. Without an asset, root stays null and nothing is shown.
 */
#include "engine/model/model.h"

#include "engine/animation/animator.h"
#include "engine/data/assets.h"
#include "engine/model/node.h"

namespace racer::engine {

RACER_COMPONENT(Model);
RACER_TEMPLATE_CHECK(Model, [](const Model& model) {
  return FindModel(model.name) ? std::string() : "there is no model \"" + model.name + "\"";
});

const ModelAsset* Model::GetAsset() const { return FindAsset<ModelAsset>(name); }

void Model::OnCreated() {
  if (!root) MakeContent();
}

void Model::Show(std::string_view model) {
  name = model;
  Destroy(root);
  root = nullptr;
  MakeContent();
}

void Model::MakeContent() {
  const ModelAsset* asset = name.empty() ? nullptr : GetAsset();
  if (asset && asset->GetAnimations()) {
    GetObject().GetOrAddComponent<Animator>().animations = asset->GetAnimations();
  } else if (Animator* animator = GetComponent<Animator>()) {
    // After a switch to a still model, an existing Animator must not keep the old animations.
    animator->animations = nullptr;
  }
  if (!asset) return;
  const int layer = GetObject().GetLayer();
  std::vector<SceneObject*> objects;
  for (const ModelAsset::Node& node : asset->GetNodes()) {
    // A parent comes before its children in the list, so its object already exists.
    SceneObject* parent = node.parent < 0 ? nullptr : objects[node.parent];
    objects.push_back(&MakeNode(node.name, node.pose, parent, layer));
    node.look.ShowOn(*objects.back());
  }
  for (const ModelAsset::Point& point : asset->GetPoints()) {
    MakeNode(point.name, {point.position, point.rotation, Vector3(1)}, objects.at(0), layer);
  }
  root = objects.at(0);
  // Attached last, so that the tree enters the scene complete.
  root->SetParent(&GetObject(), false);
}

Model& CreateModel(std::string_view name, SceneObject* parent) {
  auto& model = SceneObject::Create(std::string(name), parent).AddComponent<Model>();
  model.Show(name);
  return model;
}

}  // namespace racer::engine
