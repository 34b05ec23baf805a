#pragma once

#include <map>
#include <stop_token>
#include <string>

#include "engine/scene/scene_object.h"
#include "engine/task/task.h"

namespace racer::ui {

// Loads templates by address and caches them. Derived classes define where they come from.
class LoadPipeline {
 public:
  virtual ~LoadPipeline() = default;

  using Template = engine::Ref<const engine::SceneObject>;
  static constexpr double timeout = 10;  // seconds

  // Returns null if there is no such template, or on timeout.
  engine::Task<Template> LoadAsset(std::string address, std::stop_token token);

 protected:
  virtual engine::Task<Template> InternalLoadAsset(std::string address, std::stop_token token) = 0;

 private:
  std::map<std::string, Template> cacheDict;
};

// Loads the templates of assets/templates.
class BundleLP : public LoadPipeline {
 protected:
  engine::Task<Template> InternalLoadAsset(std::string address, std::stop_token token) override;
};

}  // namespace racer::ui
