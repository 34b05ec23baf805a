#pragma once

#include <string>

#include "engine/data/templates.h"
#include "engine/model/model_asset.h"

namespace racer::engine {

// Shows a prop: <Model name="Fridge"/>. The model's nodes and points stand below the object under
// their own names, so that other components of the template can name them; a model that can move
// also gets an Animator here.
class Model : public Component, public ContentMaker {
 public:
  std::string name;

  // Puts another model in place of what is shown; an unknown or empty name shows nothing.
  void Show(std::string_view model);
  // Null when there is none of that name.
  const ModelAsset* GetAsset() const;

  void OnCreated() override;
  void MakeContent() override;

 private:
  Ref<SceneObject> root;

  BOOST_DESCRIBE_CLASS(Model, (Component), (name), (), (root))
};

// A new object that shows the model.
Model& CreateModel(std::string_view name, SceneObject* parent = nullptr);

}  // namespace racer::engine
