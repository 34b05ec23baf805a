#pragma once

#include <cstdint>

#include "engine/text/text.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::progression {

// A player's level, and how far he is on the way to the next.
class PlayerLevelSlider : public engine::Component {
 public:
  void UpdateSlider(std::int64_t exp);
  // What the player's own level has opened, and what comes next.
  void OnClick();

 private:
  engine::Ref<ui::WrappedSlider> slider;
  engine::Ref<engine::Text> levelText;

  BOOST_DESCRIBE_CLASS(PlayerLevelSlider, (Component), (OnClick), (), (slider, levelText))
};

}  // namespace racer::progression
