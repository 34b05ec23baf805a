#pragma once

#include "engine/scene/scene_object.h"
#include "modes/arena/arena_util.h"

namespace racer::engine {
class Icon;
class Text;
}  // namespace racer::engine

namespace racer::modes {

// The strength of a lineup: its total power, and the grade of its average. Template: arena/power.
class ArenaPowerLevel : public engine::Component {
 public:
  void Setup(const ArenaUtil::Athletes& athletes) { Setup(ArenaUtil::GetTotalPower(athletes)); }
  // For the player's own athletes. Empty positions and unknown ids count as 0.
  void Setup(const std::vector<std::int32_t>& athleteIds);
  // In hundredths of the displayed value. Ignored if the power has no grade.
  void Setup(std::int32_t totalPower);

 private:
  engine::Ref<engine::Icon> powerBg;
  engine::Ref<engine::Text> powerNum;

  BOOST_DESCRIBE_CLASS(ArenaPowerLevel, (Component), (), (), (powerBg, powerNum))
};

}  // namespace racer::modes
