#pragma once

#include <string>

#include "engine/scene/scene_object.h"
#include "proto/battle_response.pb.h"

namespace racer::race {

// Base of the behaviors of track objects: cow, barrier, donut and the like.
class InteractUnit : public engine::Component {
 public:
  response::SpecialObject Data;  // from the latest frame

  // Called after each update of Data.
  virtual void UpdateItemInternal() = 0;
  virtual void TriggerToAttack(const response::EventTrigger& trigger) = 0;
  virtual void TriggerToBeHit(const response::EventTrigger& trigger) = 0;
  virtual void TriggerToDie(const response::EventTrigger& trigger) = 0;
  void UpdateItem(const response::SpecialObject& data) {
    Data = data;
    UpdateItemInternal();
  }

 private:
  BOOST_DESCRIBE_CLASS(InteractUnit, (Component), (), (), ())
};

struct InteractUnitUtil {
  static std::string GetAssetName(int modelId);  // empty for an unknown model
  // Creates a placeholder if the model is unknown.
  static InteractUnit& Create(int modelId, engine::SceneObject* parent);
};

}  // namespace racer::race
