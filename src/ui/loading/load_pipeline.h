#pragma once

#include <map>
#include <stop_token>
#include <string>

#include "engine/scene/scene_object.h"
#include "engine/task/task.h"

namespace racer::ui {

// Finds templates by their address and keeps what it has found. Where they come from is told by
// those who derive from it.
class LoadPipeline {
 public:
  virtual ~LoadPipeline() = default;

  using Template = engine::Ref<const engine::SceneObject>;
  static constexpr double timeout = 10;  // seconds

  // Null when there is none, or when it does not come in time.
  engine::Task<Template> LoadAsset(std::string address, std::stop_token token);

 protected:
  virtual engine::Task<Template> InternalLoadAsset(std::string address, std::stop_token token) = 0;

 private:
  std::map<std::string, Template> cacheDict;
};

// Those of assets/templates.
class BundleLP : public LoadPipeline {
 protected:
  engine::Task<Template> InternalLoadAsset(std::string address, std::stop_token token) override;
};

}  // namespace racer::ui
