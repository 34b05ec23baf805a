#pragma once

#include <string>
#include <vector>

#include "engine/base/singleton.h"
#include "engine/render/light.h"
#include "race/units/core_data.h"

namespace racer::race {

class RunningCampManager;

// Base of the managers of camp scenes.
class CampManager : public engine::MonoSingleton<CampManager> {
  BOOST_DESCRIBE_CLASS(CampManager, (Component), (), (), ())
};

// Stages the podium after a race: places and lights the athletes, and moves the camera there. The
// podium itself is in the track scene, on a layer that only the finish camera shows.
class RunningCampManager : public CampManager {
 public:
  static RunningCampManager* InsRunning();  // null unless the podium is active

  void ShowTopThreeAndOtherAnimal();
  void ShowPlayerOnly(bool success);
  void ShowPlayerThree(bool success);

 private:
  void SetDirLight(engine::Vector3 degrees, engine::Vector3 position);
  // Places an athlete in front of the camera and plays the animation state.
  void Pose(const AthleteUnitFullData& athlete, engine::Vector3 position, engine::Vector3 degrees,
            const char* state) const;
  void ShowPower(const AthleteUnitFullData& athlete) const;
  void HideOthers(const std::vector<int>& shown) const;
  void ShowFinishCamera(engine::Transform* followTarget, engine::Vector3 cameraPos,
                        engine::Vector3 cameraRot, float fieldOfView) const;

  engine::Ref<engine::Light> mainDirLight;
  engine::Color mainDirLightColor;
  float winnerScale = 1;               // scale of the first three athletes
  float winnerPlates = 1, plates = 1;  // scale of name and rating, for winners and others
  engine::Vector3 winnerPlatesPos{0};  // in front of the feet, so that they hide no face
  std::vector<engine::Vector3> topThreePos, selfThreePos, selfThreeRotation, OtherPos,
      OtherRotation;
  engine::Ref<engine::Material> successMaterial, failMaterial;  // the floor after a win or a defeat

  BOOST_DESCRIBE_CLASS(RunningCampManager, (CampManager), (), (),
                       (mainDirLight, mainDirLightColor, winnerScale, winnerPlates, plates,
                        winnerPlatesPos, topThreePos, selfThreePos, selfThreeRotation, OtherPos,
                        OtherRotation, successMaterial, failMaterial))
};

}  // namespace racer::race
