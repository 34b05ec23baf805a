#pragma once

#include <array>
#include <string>

#include "engine/data/templates.h"
#include "engine/model/athlete_species.h"
#include "engine/render/mesh_renderer.h"

namespace racer::engine {

// Shows an animal athlete: <Athlete species="Vivi" skin="21020132"/>. It stands on the object's
// origin and faces forward. Its joints are objects below, under their own names, so that other
// components of the template can name them; its Animator stands beside this component.
class Athlete : public Component, public ContentMaker {
 public:
  std::string species;
  std::string skin;                // empty: the plain look
  std::vector<std::string> wears;  // fashion items, besides those of the skin
  // Made when it first appears, for screens that may never show it. Nothing in the template can
  // name its joints then.
  bool isLate = false;

  // Puts another athlete in place of what is shown.
  void Show(std::string_view newSpecies, std::string_view newSkin = {});
  // Null when there is no joint of that name.
  Transform* FindJoint(std::string_view name) const;
  // Null while no athlete is shown.
  SkinnedMeshRenderer* GetMesh(AthletePart part) const;
  // Hangs a fashion item on the bone that it is made for; null when there is none of that name.
  SceneObject* Wear(std::string_view item);
  // Shows what a skin adds to the body, in place of what another one has added.
  void WearMesh(const AthleteSkin& look);

  void OnCreated() override;
  void OnLateUpdate() override;
  void MakeContent() override;

 private:
  void Make();
  void MakeJoints(const AthleteSpecies& kind);
  void MakeMeshes(AthleteSpecies& kind);
  void MakeDynamicBones(const AthleteSpecies& kind);
  void PutOnSkin();
  float GetSeenHeight() const;

  std::vector<Ref<Transform>> joints;
  std::vector<Ref<SkinnedMeshRenderer>> meshes;  // by AthletePart
  Ref<SkinnedMeshRenderer> skinMesh;
  bool isLow = false;

  BOOST_DESCRIBE_CLASS(Athlete, (Component), (species, skin, wears, isLate), (),
                       (joints, meshes, skinMesh, isLow))
};

}  // namespace racer::engine
