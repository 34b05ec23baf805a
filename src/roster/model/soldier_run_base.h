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

// What the animation driver asks of the model that it moves.
class ISoldierRunBase {
 public:
  virtual ~ISoldierRunBase() = default;
  virtual float GetRunSpeed() const = 0;
  // An event of a clip, by name.
  virtual void AnimEventHandler(const std::string& animationEvent) = 0;
};

// The 3D model of an athlete, in a race and everywhere else. Made and pooled by SoldierUtil; each
// species has a template in athletes/models. What a race adds derives from it.
class SoldierRunBase : public engine::Component,
                       public ISoldierRunBase,
                       public core::GameInOut::IClick,
                       public core::GameInOut::ILongClick {
 public:
  SoldierRunBase();
  ~SoldierRunBase() override;

  // Nodes of the model.
  engine::Ref<engine::SceneObject> body;      // scaled and spun; carries most effects
  engine::Ref<engine::SceneObject> boneBody;  // carries trail and acceleration cue
  engine::Ref<engine::SceneObject> modelRoot, headTop, barbell, gameConsole;
  std::vector<engine::Ref<engine::SceneObject>> hands;         // right, left
  std::vector<engine::Ref<engine::DynamicBone>> dynamicBones;  // ears, tail, mane
  engine::Ref<AnimHeroAnim> anim;

  roster::BigAnimalData BigAnimalData;
  bool SoldierReset = true;  // rests in its pool
  bool CantClick = false;
  float RunSpeed = 0;  // metres a second; run animations follow it
  const std::unique_ptr<roster::DressUpHandler> DressUpHandler;

  float GetRunSpeed() const override { return RunSpeed; }
  void AnimEventHandler(const std::string&) override {}
  void Click3D() override;
  void LongClick3D() override {}

  // Comes to life: out of the pool, dressed and idle. Outside a race it can be tapped.
  void InitData(const roster::BigAnimalData& data, bool isOutside);
  // Changes into what the athlete wears by now.
  void DressAs(const AthleteInfo& owner);
  engine::SceneObject* FindBone(std::string_view name) const;  // or null
  engine::Athlete& GetAthlete() const { return *athlete; }
  std::vector<engine::SkinnedMeshRenderer*> GetSkinMeshes() const;
  // How far its hat stands out above its head; 0 also while that is on its way.
  float GetHatHeight() const;
  // Lets ears, tail and mane swing, in a race as it suits there.
  void SetDynamicBones(bool outSide);
  void DisableDynamicBones();
  // Gives the model back to its pool.
  void ResetSoldier();

  void OnCreated() override;

 protected:
  // What a derived model has begun ends here, before the model rests.
  virtual void OnReset() {}

 private:
  engine::Ref<engine::Athlete> athlete;

  BOOST_DESCRIBE_CLASS(SoldierRunBase, (Component), (), (), ())
};

}  // namespace racer::roster
