#pragma once

#include "home/room/hub_scene_modules.h"

namespace racer::home {

// Handles touches in the living room. Taps select and use objects, and drags move them.
class HubSceneInteract : public HubSceneModuleBase {
 public:
  void ModuleReset() override;
  void ModuleInit() override;
  void ModuleUpdate() override;
  void ModuleHide() override { DropObject(); }

  // Whether the player is dragging an object, or may start to.
  static bool ExistsDragObject(const HubSceneShareData& shareData);

 protected:
  void InitData() override;

 private:
  // Puts a dragged object down where it is.
  void DropObject();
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

  engine::Ref<engine::SceneObject> interactRoot;  // parent of the furniture
  float dragThreshold = 5;                        // pixels
  float dragTimeThreshold = 0.25f;                // seconds
  engine::Vector2 dragStartPos{0};
  double dragStartTime = 0;
  bool isDragging = false;
  engine::Vector3 lastFloor{0};
  engine::Ref<HubElement> enlarged;  // the dragged athlete can play on it

  BOOST_DESCRIBE_CLASS(HubSceneInteract, (HubSceneModuleBase), (), (),
                       (interactRoot, dragThreshold, dragTimeThreshold))
};

}  // namespace racer::home
