#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/screen/game_in_out.h"
#include "engine/model/athlete.h"
#include "roster/model/big_animal_data.h"

namespace racer::roster {

class AnimHeroAnim;
class DressUpHandler;
struct AthleteInfo;

// What AnimHeroAnim needs from the model that it animates.
class ISoldierRunBase {
 public:
  virtual ~ISoldierRunBase() = default;
  virtual float GetRunSpeed() const = 0;
  // Called for each event of an animation clip, with its name.
  virtual void AnimEventHandler(const std::string& animationEvent) = 0;
};

// The 3D model of an athlete, in races and everywhere else. Created and pooled by SoldierUtil. Each
// species has a template in athletes/models. Races use a derived class.
class SoldierRunBase : public engine::Component,
                       public ISoldierRunBase,
                       public core::GameInOut::IClick,
                       public core::GameInOut::ILongClick {
 public:
  SoldierRunBase();
  ~SoldierRunBase() override;

  // Nodes of the model.
  engine::Ref<engine::SceneObject> body;      // scaled and rotated; has most effects
  engine::Ref<engine::SceneObject> boneBody;  // has the trail and the acceleration effect
  engine::Ref<engine::SceneObject> modelRoot, headTop, barbell, gameConsole;
  std::vector<engine::Ref<engine::SceneObject>> hands;         // right, left
  std::vector<engine::Ref<engine::DynamicBone>> dynamicBones;  // ears, tail, mane
  engine::Ref<AnimHeroAnim> anim;

  roster::BigAnimalData BigAnimalData;
  bool SoldierReset = true;  // whether the model is in its pool
  bool CantClick = false;
  float RunSpeed = 0;  // meters per second; run animations follow it
  const std::unique_ptr<roster::DressUpHandler> DressUpHandler;

  float GetRunSpeed() const override { return RunSpeed; }
  void AnimEventHandler(const std::string&) override {}
  void Click3D() override;
  void LongClick3D() override {}

  // Activates a pooled model, dressed and idle. `isOutside` means outside a race, where it can be
  // tapped.
  void InitData(const roster::BigAnimalData& data, bool isOutside);
  // Updates the model to what the athlete wears now.
  void DressAs(const AthleteInfo& owner);
  engine::SceneObject* FindBone(std::string_view name) const;  // or null
  engine::Athlete& GetAthlete() const { return *athlete; }
  std::vector<engine::SkinnedMeshRenderer*> GetSkinMeshes() const;
  // The height of the hat above the head. 0 if there is none or it is still loading.
  float GetHatHeight() const;
  // Lets ears, tail and mane swing. The settings differ inside and outside a race.
  void SetDynamicBones(bool outSide);
  void DisableDynamicBones();
  // Returns the model to its pool.
  void ResetSoldier();

  void OnCreated() override;

 protected:
  // Called before the model returns to its pool. Subclasses stop what they have started.
  virtual void OnReset() {}

 private:
  engine::Ref<engine::Athlete> athlete;

  BOOST_DESCRIBE_CLASS(SoldierRunBase, (Component), (), (), ())
};

}  // namespace racer::roster
