#pragma once

#include <string>

#include "engine/scene/scene_object.h"
#include "proto/battle_response.pb.h"

namespace racer::race {

struct AthleteUnitFullData;

// Base of objects carried over an athlete's head.
class CarryUnit : public engine::Component {
 public:
  response::CarryObject Data;
  int UpdatedFrame = 0, CarrierUnitId = 0;

  virtual void UpdateInternal() = 0;
  virtual void RecycleInternal() = 0;
  // Called when the carrier's player taps.
  virtual void OperateToTrigger() = 0;
  virtual void OnReceive(const AthleteUnitFullData& fromAthlete,
                         const AthleteUnitFullData& toAthlete) = 0;
  void UpdateItem(const response::CarryObject& data, int updatedFrame) {
    Data = data;
    UpdatedFrame = updatedFrame;
    UpdateInternal();
  }
  void RecycleItem() {
    RecycleInternal();
    engine::Destroy(&GetObject());
  }

 private:
  BOOST_DESCRIBE_CLASS(CarryUnit, (Component), (), (), ())
};

struct CarryUnitUtil {
  static std::string GetAssetName(int modelId);  // empty for an unknown model
  // Returns null if the model cannot be carried.
  static CarryUnit* Create(const response::CarryObject& data, engine::SceneObject* parent);
};

}  // namespace racer::race
