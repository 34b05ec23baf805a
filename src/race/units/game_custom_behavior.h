#pragma once

#include <map>
#include <memory>

#include "race/units/core_data.h"

namespace racer::race {

// What an athlete does after crossing the finish line.
class ICustomUnitFinishAnim {
 public:
  virtual ~ICustomUnitFinishAnim() = default;
  virtual void UnitFinishAnim(const AthleteUnitFullData& fullData,
                              engine::Vector3 endDirection) = 0;
};

// Published when an athlete has stopped after the finish line.
struct EventUnitFinishAnimEnd {
  AthleteUnitFullData Data;
};

// Lets the athlete run on for a few steps to a free place and then dance. Modes can override each
// part.
class DefaultUnitFinishAnim : public ICustomUnitFinishAnim {
 public:
  void UnitFinishAnim(const AthleteUnitFullData& data, engine::Vector3 endDirection) override;

 protected:
  virtual float RunDistance(const AthleteUnitFullData& data);
  virtual void RunComplete(const AthleteUnitFullData& data);
  virtual void RunCompleteAnim(const AthleteUnitFullData& data);

 private:
  engine::Vector3 ChoosePlace(int unitId, engine::Vector3 wanted, engine::Vector3 endDirection);

  std::map<int, engine::Vector3> places;  // where the athletes stand, by unit id
};

// The custom behavior of a mode during one race, set by GamePipeline::LoadGameBehavior.
struct GameCustomBehavior {
  std::shared_ptr<ICustomUnitFinishAnim> FinishAnim = std::make_shared<DefaultUnitFinishAnim>();

  void ClearData() { FinishAnim = std::make_shared<DefaultUnitFinishAnim>(); }
};

}  // namespace racer::race
