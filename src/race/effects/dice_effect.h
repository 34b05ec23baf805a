#pragma once

#include <vector>

#include "race/effects/base_effect.h"

namespace racer::race {

// A die that spins in the air until it is told what it shows.
class DiceEffect : public BaseEffect {
 public:
  float rotationSpeed = 540;  // degrees a second

  void Play() override;
  void Recycle() override { engine::Destroy(&GetObject()); }
  void OnUpdate() override;
  void StopRotation(int dicePoint);

 private:
  engine::Ref<engine::SceneObject> content;      // faces the camera once the die lies still
  engine::Ref<engine::SceneObject> diceContent;  // holds the die
  engine::Ref<engine::SceneObject> diceFbx;
  std::vector<engine::Vector3> dicePointAngle;  // how the die shows 1, 2, …
  float angleY = 0;
  int showDicePoint = 0;  // 0: still spinning

  BOOST_DESCRIBE_CLASS(DiceEffect, (BaseEffect), (rotationSpeed), (),
                       (content, diceContent, diceFbx, dicePointAngle))
};

}  // namespace racer::race
