#pragma once

#include "home/room/hub_interact_athlete.h"
#include "home/room/hub_scene_share_data.h"

namespace racer::engine {
class BoxCollider;
class Light;
class WalkSurface;
}  // namespace racer::engine

namespace racer::home {

// A part of the living room's work. When another home is shown, each puts away the old one, then
// each takes over the data, then each begins.
class HubSceneModuleBase : public engine::Component {
 public:
  void InitData(HubSceneShareData& shareData);
  bool IsInitialized() const { return Data != nullptr; }
  virtual void ModuleReset() {}
  virtual void ModuleInit() {}
  virtual void ModuleUpdate() {}
  // The room is about to be hidden.
  virtual void ModuleHide() {}

 protected:
  virtual void InitData() {}

  HubSceneShareData* Data = nullptr;  // of the sub-scene that holds this

 private:
  BOOST_DESCRIBE_CLASS(HubSceneModuleBase, (Component), (), (), ())
};

// Where athletes walk. Follows the furniture.
class HubSceneNavmesh : public HubSceneModuleBase {
 public:
  void ModuleUpdate() override;

 protected:
  void InitData() override;

 private:
  void FindFurniture();
  engine::Task<> FindWays();

  engine::Ref<engine::WalkSurface> navMeshSurface;
  engine::Ref<MonoSpaceArea> spaceArea, firstRoomArea;
  std::vector<engine::Vector3> furniture;  // where it stands
  std::vector<engine::Vector3> built;      // … when the ways around it were found

  BOOST_DESCRIBE_CLASS(HubSceneNavmesh, (HubSceneModuleBase), (), (),
                       (navMeshSurface, spaceArea, firstRoomArea))
};

// Who lives there.
class HubSceneAthlete : public HubSceneModuleBase {
 public:
  void ModuleReset() override;
  void ModuleUpdate() override;
  void OnEnabled() override;

 protected:
  void InitData() override { RefreshAthletes(); }

 private:
  void RefreshAthletes();
  HubInteractAthlete& CreateAthlete(const roster::AthleteInfo& info);

  engine::Ref<HubInteractAthlete> interactAthPre;  // a template
  engine::Ref<engine::SceneObject> athleteRoot;

  BOOST_DESCRIBE_CLASS(HubSceneAthlete, (HubSceneModuleBase), (), (), (interactAthPre, athleteRoot))
};

// The lamp makes the room dark around itself.
class HubSceneLight : public HubSceneModuleBase {
 public:
  void ModuleReset() override { OnLight({}); }
  void OnCreated() override;

 private:
  void OnLight(const EventHubLight& event);

  engine::Ref<engine::Light> sceneLight;
  engine::Ref<engine::SceneObject> nightAir;
  float darkIntensity = 0.32f, lightIntensity = 1.1f;

  BOOST_DESCRIBE_CLASS(HubSceneLight, (HubSceneModuleBase), (), (),
                       (sceneLight, nightAir, darkIntensity, lightIntensity))
};

}  // namespace racer::home
