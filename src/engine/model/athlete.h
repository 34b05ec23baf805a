#pragma once

#include <array>
#include <string>

#include "engine/data/templates.h"
#include "engine/model/athlete_species.h"
#include "engine/render/mesh_renderer.h"

namespace racer::engine {

// An animal athlete: <Athlete species="Vivi" skin="21020132"/>. It stands at the object's origin
// and faces forward. Its joints become objects below this object, so that other components of the
// template can refer to them by name. The same object gets an Animator.
class Athlete : public Component, public ChildBuilder {
 public:
  std::string species;
  std::string skin;                // empty for the default look
  std::vector<std::string> wears;  // fashion items, in addition to those of the skin
  // If true, the athlete is built when its object is first activated, not with the template. Use it
  // on screens that may never show the athlete. The template cannot refer to the joints then.
  bool isLate = false;

  // Replaces the athlete that is shown.
  void Show(std::string_view newSpecies, std::string_view newSkin = {});
  // Returns null if there is no joint of that name.
  Transform* FindJoint(std::string_view name) const;
  // Returns null while no athlete is shown.
  SkinnedMeshRenderer* GetMesh(AthletePart part) const;
  // Returns the meshes of all parts, in their order, and then those that the skin adds.
  std::vector<SkinnedMeshRenderer*> GetMeshes() const;
  // Athletes choose their detail in each frame by their size on the screen. Call this only for an
  // athlete that is drawn before its first frame. Builds the meshes if necessary, which is slow.
  void ShowDetail(AthleteDetail wanted);
  // Attaches a fashion item to its joint. Returns null if the item or the joint does not exist.
  SceneObject* Wear(std::string_view item);
  // Shows the colors and the extra meshes of a skin of this species, without its accessories.
  void WearSkin(const AthleteSkin& look);

  void OnCreated() override;
  void OnEnabled() override;
  void OnLateUpdate() override;
  void MakeContent() override;

 private:
  void Make();
  void MakeJoints(const AthleteSpecies& kind);
  void MakeMeshes(AthleteSpecies& kind);
  void MakeDynamicBones(const AthleteSpecies& kind);
  void PutOnSkin();
  float GetHeightOnScreen() const;
  AthleteDetail ChooseDetail() const;
  SkinnedMeshRenderer* WearMesh(const char* name, const Ref<Mesh>& mesh, const AthleteSkin& look);
  void FitHat();
  void FitBack();

  std::vector<Ref<Transform>> joints;
  std::vector<Ref<SkinnedMeshRenderer>> meshes;  // indexed by AthletePart
  Ref<SkinnedMeshRenderer> skinMesh, skinBack;
  AthleteDetail detail = AthleteDetail::Full;
  Ref<Transform> hatBone, backBone;
  int fittedHat = 0;  // instance id of the hat; 0 for none

  BOOST_DESCRIBE_CLASS(Athlete, (Component), (species, skin, wears, isLate), (),
                       (joints, meshes, skinMesh, skinBack, detail, hatBone, backBone))
};

}  // namespace racer::engine
