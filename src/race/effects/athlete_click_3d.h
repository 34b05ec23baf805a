#pragma once

#include <optional>

#include "race/stage/game_in_out.h"

namespace racer::race {

// Hands taps and long presses in the home room to the athlete or thing under the finger.
class AthleteClick3D : public engine::Component {
 public:
  std::uint32_t layerMask = engine::AllLayers;
  engine::Ref<engine::Camera> rayCamera;

  void OnCreated() override { inOut.emplace(rayCamera, layerMask); }
  void OnUpdate() override;
  GameInOut& GetInOut() { return *inOut; }

 private:
  std::optional<GameInOut> inOut;

  BOOST_DESCRIBE_CLASS(AthleteClick3D, (Component), (layerMask, rayCamera), (), ())
};

}  // namespace racer::race
