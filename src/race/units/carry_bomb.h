#pragma once

#include <vector>

#include "engine/text/world_text.h"
#include "engine/tween/tween.h"
#include "race/units/carry_unit.h"

namespace racer::race {

// A bomb that ticks over its carrier's head until it is passed on. If the player owns the carrier,
// it shows the remaining seconds.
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
  std::vector<engine::Color> tipColor;  // for the last 2 seconds, the 2 seconds before, and earlier
  engine::Tween moveTweener;

  BOOST_DESCRIBE_CLASS(CarryBomb, (CarryUnit), (), (), (tipText, tipColor))
};

}  // namespace racer::race
