#pragma once

#include <cstdint>
#include <optional>

#include "engine/text/text.h"
#include "net/config/player_records.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::economy {

class PlayerLevelHandler {
 public:
  // Nothing when no level has that experience.
  static std::optional<net::PlayerLevelExp> GetLevel(std::int32_t exp);
};

// A player's level, and how far he is on the way to the next.
class PlayerLevelSlider : public engine::Component {
 public:
  void UpdateSlider(std::int64_t exp);

 private:
  engine::Ref<ui::WrappedSlider> slider;
  engine::Ref<engine::Text> levelText;

  BOOST_DESCRIBE_CLASS(PlayerLevelSlider, (Component), (), (), (slider, levelText))
};

}  // namespace racer::economy
