#pragma once

#include <cstdint>

#include "engine/text/text.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::progression {

// Shows a player's level and the progress to the next one.
class PlayerLevelSlider : public engine::Component {
 public:
  void UpdateSlider(std::int64_t exp);
  // Shows what the player's own level has unlocked, and what comes next.
  void OnClick();

 private:
  engine::Ref<ui::WrappedSlider> slider;
  engine::Ref<engine::Text> levelText;

  BOOST_DESCRIBE_CLASS(PlayerLevelSlider, (Component), (OnClick), (), (slider, levelText))
};

}  // namespace racer::progression
