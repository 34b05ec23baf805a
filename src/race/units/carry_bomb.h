#pragma once

#include <vector>

#include "engine/text/world_text.h"
#include "engine/tween/tween.h"
#include "race/units/carry_unit.h"

namespace racer::race {

// Ticks over the head of whoever has it, until he passes it on. Its player sees the seconds that
// are left.
class CarryBomb : public CarryUnit {
 public:
  void UpdateInternal() override;
  void RecycleInternal() override {}
  void OperateToTrigger() override;
  void OnReceive(const AthleteUnitFullData& fromAthlete,
                 const AthleteUnitFullData& toAthlete) override;
  void OnDestroyed() override;

 private:
  engine::Ref<engine::WorldText> tipText;
  std::vector<engine::Color> tipColor;  // of the last two seconds, of two more, of all before
  engine::Tween moveTweener;

  BOOST_DESCRIBE_CLASS(CarryBomb, (CarryUnit), (), (), (tipText, tipColor))
};

}  // namespace racer::race
