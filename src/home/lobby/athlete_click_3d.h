#pragma once

#include <optional>

#include "core/screen/game_in_out.h"

namespace racer::home {

// Passes taps and long presses on 3D objects to the object under the finger, for example to the
// athlete on the stage.
class AthleteClick3D : public engine::Component {
 public:
  std::uint32_t layerMask = engine::AllLayers;
  engine::Ref<engine::Camera> rayCamera;

  void OnCreated() override { inOut.emplace(rayCamera, layerMask); }
  void OnUpdate() override;

 private:
  std::optional<core::GameInOut> inOut;

  BOOST_DESCRIBE_CLASS(AthleteClick3D, (Component), (layerMask, rayCamera), (), ())
};

}  // namespace racer::home
