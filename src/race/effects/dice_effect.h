#pragma once

#include <vector>

#include "race/effects/base_effect.h"

namespace racer::race {

// A die that spins in the air until its result is set.
class DiceEffect : public BaseEffect {
 public:
  float rotationSpeed = 540;  // degrees per second

  void Play() override;
  void Recycle() override { engine::Destroy(&GetObject()); }
  void OnUpdate() override;
  void StopRotation(int dicePoint);

 private:
  engine::Ref<engine::SceneObject> content;      // faces the camera once the die has stopped
  engine::Ref<engine::SceneObject> diceContent;  // holds the die
  engine::Ref<engine::SceneObject> diceFbx;
  std::vector<engine::Vector3> dicePointAngle;  // the rotation that shows 1, 2, …
  float angleY = 0;
  int showDicePoint = 0;  // 0 while spinning

  BOOST_DESCRIBE_CLASS(DiceEffect, (BaseEffect), (rotationSpeed), (),
                       (content, diceContent, diceFbx, dicePointAngle))
};

}  // namespace racer::race
