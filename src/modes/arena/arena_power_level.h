#pragma once

#include "engine/scene/scene_object.h"
#include "modes/arena/arena_util.h"

namespace racer::engine {
class Icon;
class Text;
}  // namespace racer::engine

namespace racer::modes {

// The total power of a lineup, and the grade of its average power. Template: arena/power.
class ArenaPowerLevel : public engine::Component {
 public:
  void Setup(const ArenaUtil::Athletes& athletes) { Setup(ArenaUtil::GetTotalPower(athletes)); }
  // Shows the power of the player's own athletes. Empty positions and unknown ids count as 0.
  void Setup(const std::vector<std::int32_t>& athleteIds);
  // `totalPower` is in hundredths of the displayed value. Does nothing if the power has no grade.
  void Setup(std::int32_t totalPower);

 private:
  engine::Ref<engine::Icon> powerBg;
  engine::Ref<engine::Text> powerNum;

  BOOST_DESCRIBE_CLASS(ArenaPowerLevel, (Component), (), (), (powerBg, powerNum))
};

}  // namespace racer::modes
