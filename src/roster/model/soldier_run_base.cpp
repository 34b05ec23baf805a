/*
 * Carries an athlete's 3D model through its cycle of use. OnCreated finds the joints and links the
 * animation component once; InitData then wakes the model for one athlete, and ResetSoldier undoes
 * that and hands it back for the next. SoldierReset keeps the two in step. Appearance passes
 * through BigAnimalData, which has to be filled in before DressUpHandler refreshes from it.
 */
#include "roster/model/soldier_run_base.h"

#include "engine/physics/collider.h"
#include "engine/tween/tween.h"
#include "roster/athletes/athlete_info.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/dress_up_handler.h"
#include "roster/model/dress_up_util.h"
#include "ui/loading/loading_base.h"

namespace racer::roster {

RACER_COMPONENT(SoldierRunBase);

SoldierRunBase::SoldierRunBase()
    : DressUpHandler(std::make_unique<roster::DressUpHandler>(*this)) {}

// Defined here because unique_ptr needs the complete DressUpHandler, which the header just
// forward-declares.
SoldierRunBase::~SoldierRunBase() = default;

void SoldierRunBase::OnCreated() {
  // FindBone searches this, so it comes first.
  athlete = GetComponent<engine::Athlete>();
  body = FindBone("body");
  boneBody = FindBone("boneBody");
  modelRoot = FindBone("modelRoot");
  headTop = FindBone("headTop");
  barbell = FindBone("barbell");
  gameConsole = FindBone("gameConsole");
  hands = {FindBone("right_Hand"), FindBone("left_Hand")};
  for (auto* bone : GetComponentsInChildren<engine::DynamicBone>(true))
    dynamicBones.push_back(bone);
  anim = &GetObject().GetOrAddComponent<AnimHeroAnim>();
  // Lets the animations read RunSpeed and send their clip events here.
  anim->IRunBase = this;
}

engine::SceneObject* SoldierRunBase::FindBone(std::string_view name) const {
  const engine::Transform* joint = athlete->FindJoint(name);
  return joint ? &joint->GetObject() : nullptr;
}

std::vector<engine::SkinnedMeshRenderer*> SoldierRunBase::GetSkinMeshes() const {
  return athlete->GetMeshes();
}

float SoldierRunBase::GetHatHeight() const {
  const engine::SceneObject* const place =
      FindBone(DressUpUtil::GetBonePoint(FashionPartType::Hat));
  if (!place) return 0;
  const float head = headTop->GetTransform().GetPosition().y;
  float height = 0;
  for (const auto* part : place->GetComponentsInChildren<engine::MeshRenderer>()) {
    const engine::Bounds bounds = part->GetBounds();
    // With the head's top at 1.5 and a part centered at 1.75 with extent 0.25, the height is 0.5.
    // Parts that end below the head's top leave it at 0.
    height = std::max(height, bounds.center.y + bounds.extent.y - head);
  }
  return height;
}

void SoldierRunBase::InitData(const roster::BigAnimalData& data, bool isOutside) {
  SetEnabled(true);
  anim->StartAnimator();
  BigAnimalData = data;
  SoldierReset = false;
  DressUpHandler->RefreshDressUp();
  SetDynamicBones(isOutside);
  if (auto* collider = GetComponent<engine::Collider>()) collider->SetEnabled(isOutside);
}

void SoldierRunBase::DressAs(const AthleteInfo& owner) {
  BigAnimalData.SkinId = owner.SkinId;
  BigAnimalData.FashionDict = owner.GetFashionDict();
  DressUpHandler->RefreshDressUp();
}

void SoldierRunBase::SetDynamicBones(bool outSide) {
  DisableDynamicBones();
  for (const auto& bone : dynamicBones) {
    bone->SetIsOutsideRace(outSide);
    bone->SetEnabled(true);
  }
}

void SoldierRunBase::DisableDynamicBones() {
  for (const auto& bone : dynamicBones) bone->SetEnabled(false);
}

void SoldierRunBase::Click3D() {
  if (!CantClick) anim->ImpactIdle();
}

void SoldierRunBase::ResetSoldier() {
  // A second call does nothing, nor does one before the first InitData, since a new model counts
  // as reset.
  if (std::exchange(SoldierReset, true)) return;
  // A tween still running could overwrite the scale and rotation restored below.
  engine::Tween::KillAll(*body);
  body->GetTransform().SetLocalScale(1);
  // Subclasses still find the data, run speed and clothes in place here.
  OnReset();
  DressUpHandler->ClearDressUp();
  body->GetTransform().SetLocalRotation({1, 0, 0, 0});
  CantClick = false;
  RunSpeed = 0;
  BigAnimalData = {};
  DisableDynamicBones();
  anim->StopAnimator();
  SetEnabled(false);
  GetTransform().SetPosition(engine::Vector3(9999));
  if (auto* loadingBase = GetComponent<ui::LoadingBase>()) loadingBase->Recycle();
}

}  // namespace racer::roster
