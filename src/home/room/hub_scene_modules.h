#pragma once

#include "home/room/hub_interact_athlete.h"
#include "home/room/hub_scene_share_data.h"

namespace racer::engine {
class BoxCollider;
class Light;
class WalkSurface;
}  // namespace racer::engine

namespace racer::home {

// A part of the living room. When another home is shown, all parts are reset, then all get the new
// data, and then all are initialized.
class HubSceneModuleBase : public engine::Component {
 public:
  void InitData(HubSceneShareData& shareData);
  bool IsInitialized() const { return Data != nullptr; }
  virtual void ModuleReset() {}
  virtual void ModuleInit() {}
  virtual void ModuleUpdate() {}
  // Called before the room is hidden.
  virtual void ModuleHide() {}

 protected:
  virtual void InitData() {}

  HubSceneShareData* Data = nullptr;  // owned by the sub-scene

 private:
  BOOST_DESCRIBE_CLASS(HubSceneModuleBase, (Component), (), (), ())
};

// Defines where athletes can walk. Updated when furniture has moved.
class HubSceneNavmesh : public HubSceneModuleBase {
 public:
  void ModuleUpdate() override;

 protected:
  void InitData() override;

 private:
  void FindFurniture();
  engine::Task<> BuildWalkSurface();

  engine::Ref<engine::WalkSurface> navMeshSurface;
  engine::Ref<MonoSpaceArea> spaceArea, firstRoomArea;
  std::vector<engine::Vector3> furniture;  // positions of the furniture
  std::vector<engine::Vector3> built;      // `furniture` when the paths were last built
  engine::TaskId building = 0;

  BOOST_DESCRIBE_CLASS(HubSceneNavmesh, (HubSceneModuleBase), (), (),
                       (navMeshSurface, spaceArea, firstRoomArea))
};

// Shows the athletes who live in the home.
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

// Darkens the room while the lamp is on.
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
