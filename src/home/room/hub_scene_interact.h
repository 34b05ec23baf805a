#pragma once

#include "home/room/hub_scene_modules.h"

namespace racer::home {

// The finger in the living room: taps choose and use things, drags carry them about.
class HubSceneInteract : public HubSceneModuleBase {
 public:
  void ModuleReset() override;
  void ModuleInit() override;
  void ModuleUpdate() override;
  void ModuleHide() override { LetGo(); }

  // Whether the finger carries something, or is about to.
  static bool ExistsDragObject(const HubSceneShareData& shareData);

 protected:
  void InitData() override;

 private:
  // Whatever is carried is put down where it is.
  void LetGo();
  void Press();
  void Hold();
  void Release();
  bool SatisfiesDragStart() const;
  void OnSelected();
  void OnClick();
  void OnDragStart();
  void OnDragging(engine::Vector3 floor);
  void OnDragEnd(engine::Vector3 floor);
  void HandleAthletePlayable();
  void HandleAthletePlayableReset();
  engine::SceneObject* GetNearestHitObject() const;
  engine::Vector3 GetGroundHitPoint();

  engine::Ref<engine::SceneObject> interactRoot;  // of the furniture
  float dragThreshold = 5;                        // pixels
  float dragTimeThreshold = 0.25f;                // seconds
  engine::Vector2 dragStartPos{0};
  double dragStartTime = 0;
  bool isDragging = false;
  engine::Vector3 lastFloor{0};

  BOOST_DESCRIBE_CLASS(HubSceneInteract, (HubSceneModuleBase), (), (),
                       (interactRoot, dragThreshold, dragTimeThreshold))
};

}  // namespace racer::home
