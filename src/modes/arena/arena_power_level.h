#pragma once

#include "engine/scene/scene_object.h"
#include "modes/arena/arena_util.h"

namespace racer::engine {
class Icon;
class Text;
}  // namespace racer::engine

namespace racer::modes {

// How strong a line-up is: all its power, and the grade of what each place has on average. The
// template is "arena/power".
class ArenaPowerLevel : public engine::Component {
 public:
  void Setup(const ArenaUtil::Athletes& athletes) { Setup(ArenaUtil::GetTotalPower(athletes)); }
  // Of the player's own athletes; others and empty places count nothing.
  void Setup(const std::vector<std::int32_t>& athleteIds);
  // In hundredths of what is shown. Nothing changes for a power without a grade.
  void Setup(std::int32_t totalPower);

 private:
  engine::Ref<engine::Icon> powerBg;
  engine::Ref<engine::Text> powerNum;

  BOOST_DESCRIBE_CLASS(ArenaPowerLevel, (Component), (), (), (powerBg, powerNum))
};

}  // namespace racer::modes
