#pragma once

#include <string>

#include "engine/data/templates.h"
#include "engine/model/model_asset.h"

namespace racer::engine {

// Shows a prop: <Model name="Fridge"/>. The model's nodes and points become objects below this
// object, so that other components of the template can refer to them by name. A model with
// animations also gets an Animator on this object.
class Model : public Component, public ChildBuilder {
 public:
  std::string name;

  // Replaces the model that is shown. An unknown or empty name shows nothing.
  void Show(std::string_view model);
  // Returns null if there is no model of that name.
  const ModelAsset* GetAsset() const;

  void OnCreated() override;
  void MakeContent() override;

 private:
  Ref<SceneObject> root;

  BOOST_DESCRIBE_CLASS(Model, (Component), (name), (), (root))
};

// Creates an object that shows the model.
Model& CreateModel(std::string_view name, SceneObject* parent = nullptr);

}  // namespace racer::engine
