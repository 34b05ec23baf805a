#pragma once

#include <map>
#include <string>

#include "engine/scene/scene_object.h"
#include "engine/task/completion.h"

namespace racer::ui {

// Where an Instantiator gets its templates from. Each is loaded once.
class LoadPipeline {
 public:
  using Template = engine::Ref<const engine::SceneObject>;
  static constexpr double timeout = 10;  // scaled seconds

  virtual ~LoadPipeline() = default;
  // Null when there is none, and when it takes too long; only then the next call tries again. A
  // stopped token ends it with TaskCanceled.
  engine::Task<Template> LoadAsset(std::string address, std::stop_token token);

 protected:
  virtual engine::Task<Template> InternalLoadAsset(std::string address, std::stop_token token) = 0;

 private:
  std::map<std::string, Template> cacheDict;
};

// From the game's assets.
class BundleLP : public LoadPipeline {
 protected:
  engine::Task<Template> InternalLoadAsset(std::string address, std::stop_token token) override;
};

}  // namespace racer::ui
