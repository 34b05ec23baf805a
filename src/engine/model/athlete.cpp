/*
 * Builds an athlete as objects below its own: a tree of joints, a skinned mesh for each part,
 * swinging bones, a skin with its accessories, and an Animator. Make runs these steps in order,
 * starting with the joints, because the later steps look them up by index or name. It is reached
 * from MakeContent with the template, from OnCreated for late athletes, and from Show, which first
 * removes the old joints and meshes. After that, OnLateUpdate keeps hair, back and mesh detail in
 * line with what is worn and how large the athlete appears.
 */
#include "engine/model/athlete.h"

#include "engine/animation/animator.h"
#include "engine/base/log.h"
#include "engine/data/assets.h"
#include "engine/model/model.h"
#include "engine/model/node.h"
#include "engine/render/camera.h"

namespace racer::engine {

RACER_COMPONENT(Athlete);
// Returns the first problem found as text, or an empty string if there is none.
RACER_TEMPLATE_CHECK(Athlete, [](const Athlete& athlete) {
  // The species may be missing, because code sets it later.
  if (athlete.species.empty() && athlete.isLate) return std::string();
  const auto* species = FindAsset<AthleteSpecies>(athlete.species);
  if (!species) return "there is no athlete \"" + athlete.species + "\"";
  const auto* animator = athlete.GetComponent<Animator>();
  if (animator && !animator->animations && !species->GetAnimations()->Find(animator->startState)) {
    return "there is no state \"" + animator->startState + "\"";
  }
  const auto* skin = athlete.skin.empty() ? nullptr : FindAsset<AthleteSkin>(athlete.skin);
  if (!athlete.skin.empty() && (!skin || skin->species != athlete.species)) {
    return "the athlete has no skin \"" + athlete.skin + "\"";
  }
  for (const std::string& item : athlete.wears) {
    const ModelEntry* entry = FindModel(item);
    // A model without a bone exists but cannot be worn, so it is rejected like an unknown one.
    if (!entry || entry->bone.empty()) return "there is no fashion item \"" + item + "\"";
  }
  return std::string();
});

// An athlete that MakeContent has built already has joints, and a second Make would append another
// set to them.
void Athlete::OnCreated() {
  if (joints.empty()) Make();
}

void Athlete::Show(std::string_view newSpecies, std::string_view newSkin) {
  species = newSpecies;
  skin = newSkin;
  // Joints and part meshes are addressed by index and the Make functions append, so both lists
  // have to be empty before Make. The extra meshes of the old skin are not handled here, because
  // WearSkin replaces them.
  if (!joints.empty() && joints[0]) Destroy(&joints[0]->GetObject());
  for (const auto& mesh : meshes) {
    if (mesh) Destroy(&mesh->GetObject());
  }
  joints.clear();
  meshes.clear();
  Make();
}

void Athlete::MakeContent() {
  if (!isLate) Make();
}

void Athlete::Make() {
  auto* kind = species.empty() ? nullptr : FindAsset<AthleteSpecies>(species);
  // Without a known species nothing is built and `joints` stays empty, which Wear, WearMesh and
  // GetMesh test for.
  if (!kind) return;
  MakeJoints(*kind);
  MakeMeshes(*kind);
  MakeDynamicBones(*kind);
  PutOnSkin();
  // The first joint is a root, because the rig is rejected if a joint names a parent that has not
  // come before it.
  joints[0]->GetObject().SetParent(&GetObject(), false);
  GetObject().GetOrAddComponent<Animator>().animations = kind->GetAnimations();
  for (const std::string& item : wears) Wear(item);
}

void Athlete::MakeJoints(const AthleteSpecies& kind) {
  for (const AthleteSpecies::Joint& joint : kind.GetJoints()) {
    // Parents come before their children in the skeleton, so the parent's object already exists.
    // The indices in `joints` equal those in the skeleton, on which MakeMeshes and
    // MakeDynamicBones rely.
    SceneObject* parent = joint.parent < 0 ? nullptr : &joints[joint.parent]->GetObject();
    joints.push_back(
        &MakeNode(joint.name, joint.pose, parent, GetObject().GetLayer()).GetTransform());
  }
  hatBone = FindJoint("Hat_root");
  backBone = FindJoint("Back Point");
  // New joints have their hair visible, which is the state for no hat. FitHat therefore does
  // nothing until it finds one.
  fittedHat = 0;
}

void Athlete::MakeMeshes(AthleteSpecies& kind) {
  detail = AthleteDetail::Full;
  for (std::size_t i = 0; i < AthletePartNames.size(); ++i) {
    SceneObject& object = MakeNode(AthletePartNames[i], {}, &GetObject(), GetObject().GetLayer());
    auto& renderer = object.AddComponent<SkinnedMeshRenderer>();
    renderer.mesh = kind.GetMesh(static_cast<AthletePart>(i));
    // Eyes cast no shadow, because the head already does.
    renderer.castsShadow = static_cast<AthletePart>(i) != AthletePart::Eye;
    // A vertex stores its joint as an index into the species' bones, not into its joints, so this
    // list must keep the order of GetBones.
    for (const int bone : kind.GetBones()) renderer.bones.push_back(joints[bone]);
    meshes.push_back(&renderer);
  }
}

void Athlete::MakeDynamicBones(const AthleteSpecies& kind) {
  // The component sits on the first joint of the chain. `joints` and `ends` run in parallel, with
  // one end for each joint.
  for (const AthleteSpecies::Swinging& source : kind.GetDynamicBones()) {
    auto& bone = joints[source.joints[0]]->GetObject().AddComponent<DynamicBone>();
    for (const int joint : source.joints) bone.joints.push_back(joints[joint]);
    bone.ends = source.ends;
    bone.body = FindJoint("body");
    bone.outside = source.outside;
    bone.inside = source.inside;
  }
}

void Athlete::PutOnSkin() {
  // The default look is loaded under the name of the species. A skin made for another species is
  // replaced by that look too, since its parts and colors belong to other joints and another
  // palette.
  const auto* look = FindAsset<AthleteSkin>(skin.empty() ? species : skin);
  if (!look || look->species != species) look = FindAsset<AthleteSkin>(species);
  if (!look) return;
  WearSkin(*look);
  for (const auto& [part, item] : look->accessories) Wear(item);
}

void Athlete::WearSkin(const AthleteSkin& look) {
  // Materials are indexed by AthletePart, as the meshes are.
  for (std::size_t i = 0; i < meshes.size(); ++i) meshes[i]->materials = {look.materials[i]};
  for (const auto& old : {skinMesh, skinBack}) {
    if (old) Destroy(&old->GetObject());
  }
  skinMesh = WearMesh("SkinMesh", look.mesh, look);
  skinBack = WearMesh("SkinBack", look.back, look);
  // The new back mesh has to be hidden at once if something is already worn there.
  FitBack();
}

SkinnedMeshRenderer* Athlete::WearMesh(const char* name, const Ref<Mesh>& mesh,
                                       const AthleteSkin& look) {
  if (!mesh || joints.empty()) return nullptr;
  SceneObject& object = MakeNode(name, {}, nullptr, GetObject().GetLayer());
  auto& renderer = object.AddComponent<SkinnedMeshRenderer>();
  renderer.mesh = mesh;
  // The parts that a skin adds are baked as the first athlete part, so they take the material of
  // that part.
  renderer.materials = {look.materials[0]};
  renderer.BindBones(joints[0]->GetObject());
  object.SetParent(&GetObject(), false);
  return &renderer;
}

// Attaches the item without removing what the joint already carries. Hair and back are refitted
// right away, so that the result is correct even before the next late update.
SceneObject* Athlete::Wear(std::string_view item) {
  const ModelEntry* entry = FindModel(item);
  if (!entry || joints.empty()) return nullptr;
  Transform* bone = FindJoint(entry->bone);
  if (!bone) {
    LogError(fmt::format("{} can't wear {}: it has no bone \"{}\"", species, item, entry->bone));
    return nullptr;
  }
  SceneObject& object = MakeNode(entry->name, {}, nullptr, GetObject().GetLayer());
  object.AddComponent<Model>().Show(item);
  object.SetParent(&bone->GetObject(), false);
  FitHat();
  FitBack();
  return &object;
}

// Hides the hair and the athlete's own headwear if they would stick out through its hat. Hats can
// come from anywhere, such as a pool of objects, so this looks for one in each frame.
void Athlete::FitHat() {
  if (!hatBone) return;
  const std::vector<SceneObject*>& hats = hatBone->GetObject().GetChildren();
  // If the joint carries several hats, the last one decides.
  const SceneObject* hat = hats.empty() ? nullptr : hats.back();
  const int id = hat ? hat->GetInstanceId() : 0;
  // Stores the new id and stops if it is the same as before, so the searches below run only when
  // the hat changes.
  if (std::exchange(fittedHat, id) == id) return;
  const Model* model = hat ? hat->GetComponentInChildren<Model>() : nullptr;
  const ModelEntry* entry = model ? FindModel(model->name) : nullptr;
  for (const char* name : {"hair", "headwear"}) {
    // Without a hat, or with one that is no known model, `entry` is null and both joints go back
    // to scale 1. The hidden scale is tiny but not 0, because a matrix with scale 0 has no
    // inverse.
    const bool isHidden = entry && std::ranges::count(entry->hides, name) > 0;
    if (Transform* joint = FindJoint(name)) joint->SetLocalScale(isHidden ? 1e-4f : 1);
  }
}

// Hides what the skin has on the back while the athlete wears something else there.
void Athlete::FitBack() {
  if (skinBack) skinBack->SetEnabled(!backBone || backBone->GetObject().GetChildren().empty());
}

Transform* Athlete::FindJoint(std::string_view name) const {
  const auto found = std::ranges::find_if(
      joints, [&](const auto& joint) { return joint && joint->GetName() == name; });
  return found == joints.end() ? nullptr : found->Get();
}

SkinnedMeshRenderer* Athlete::GetMesh(AthletePart part) const {
  return meshes.empty() ? nullptr : meshes[static_cast<std::size_t>(part)].Get();
}

std::vector<SkinnedMeshRenderer*> Athlete::GetMeshes() const {
  std::vector<SkinnedMeshRenderer*> all;
  for (const auto& mesh : meshes) {
    if (mesh) all.push_back(mesh.Get());
  }
  for (const auto& mesh : {skinMesh, skinBack}) {
    if (mesh) all.push_back(mesh.Get());
  }
  return all;
}

// Returns the height in pixels on the camera that shows the athlete largest, or 0 if no camera
// draws its layer. The athlete counts as 1.6 units tall, and the distance is measured to the
// middle of that height.
float Athlete::GetHeightOnScreen() const {
  constexpr float Height = 1.6f;
  const Vector3 center = GetTransform().ToWorld({0, Height / 2, 0});
  float largest = 0;
  for (const Camera* camera : Camera::GetAll()) {
    // The shift binds tighter than the &, so this tests one bit: for layer 5, bit 5 of the
    // camera's mask.
    if (!(camera->layers >> GetObject().GetLayer() & 1)) continue;
    const float distance = glm::distance(camera->GetTransform().GetPosition(), center);
    largest = std::max(largest, camera->GetPixelsPerMeter(distance));
  }
  return largest * Height * GetTransform().GetWorldScale().y;
}

AthleteDetail Athlete::ChooseDetail() const {
  // Each limit has two values, so that an athlete near it does not keep switching between meshes.
  constexpr float LowBelow = 75, FullAbove = 80, FullBelow = 280, FineAbove = 300;
  const float height = GetHeightOnScreen();
  if (height == 0) return detail;  // no camera shows it
  // The current detail selects the limit. At 78 pixels a Low athlete stays Low, since 78 < 80, and
  // a Full one stays Full, since 78 is not below 75. Likewise at 290 both Fine and Full stay as
  // they are.
  if (height < (detail == AthleteDetail::Low ? FullAbove : LowBelow)) return AthleteDetail::Low;
  return height < (detail == AthleteDetail::Fine ? FullBelow : FineAbove) ? AthleteDetail::Full
                                                                          : AthleteDetail::Fine;
}

void Athlete::ShowDetail(AthleteDetail wanted) {
  auto* kind = FindAsset<AthleteSpecies>(species);
  if (!kind) return;
  detail = wanted;
  for (std::size_t i = 0; i < meshes.size(); ++i) {
    if (meshes[i]) meshes[i]->mesh = kind->GetMesh(static_cast<AthletePart>(i), detail);
  }
}

// The fine meshes may have been freed while the athlete was inactive.
void Athlete::OnEnabled() {
  // The three meshes of a detail are made and freed together, so the first one stands for all.
  // Full is the fallback because it is built when the species is loaded and is not freed while the
  // species lives.
  if (!meshes.empty() && meshes[0] && !meshes[0]->mesh) ShowDetail(AthleteDetail::Full);
}

void Athlete::OnLateUpdate() {
  FitHat();
  FitBack();
  if (meshes.empty()) return;
  AthleteDetail wanted = ChooseDetail();
  if (wanted == detail) return;
  auto* kind = FindAsset<AthleteSpecies>(species);
  if (!kind) return;
  // HasMeshes also starts building what is missing. `detail` stays different from the wanted one,
  // so the question is asked again in the next frame.
  if (!kind->HasMeshes(wanted)) wanted = AthleteDetail::Full;  // until the wanted meshes are built
  if (wanted != detail) ShowDetail(wanted);
}

}  // namespace racer::engine
