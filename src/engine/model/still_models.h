#pragma once

#include "engine/render/mesh_renderer.h"

namespace racer::engine {

// Merges all models below its object into one draw call. For furnishings that never move or change.
class StillModels : public Component {
 public:
  void OnFirstFrame() override;
  void OnDestroyed() override { Destroy(mesh); }

 private:
  Ref<Mesh> mesh;

  BOOST_DESCRIBE_CLASS(StillModels, (Component), (), (), ())
};

}  // namespace racer::engine
