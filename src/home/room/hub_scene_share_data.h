#pragma once

#include <deque>

#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "home/hub/hub_scene_data.h"

namespace racer::ui {
class IHubInteractSelect;
}  // namespace racer::ui
namespace racer::engine {
class Camera;
}

namespace racer::home {

class HubElement;
class HubInteractAthlete;
class MonoSpaceArea;

// The object that the player is touching.
struct HubSceneInteractData {
  engine::Ref<engine::SceneObject> InteractObject;
  engine::Vector3 InteractStartPos{0};          // where it returns to if it cannot stay
  engine::Ref<HubElement> OverlappingInteract;  // the furniture below it while it is dragged

  // Returns the object's component of that type, or null. IHubInteractDrag, for example, means that
  // the object can be dragged.
  template <class T>
  T* As() const {
    return InteractObject ? InteractObject->GetComponent<T>() : nullptr;
  }
};

struct HubSceneSelectedData {
  int SelectedTimes = 0;  // taps in a row on the same object
  engine::Ref<ui::IHubInteractSelect> InteractSelect;
};

// The data that all parts of the living room share.
struct HubSceneShareData {
  std::unique_ptr<HubSceneDataFetcher> DataFetcher;
  std::unique_ptr<HubSceneDataWriter> DataWriter;
  engine::Ref<engine::Camera> SceneCamera;
  // The areas in which athletes walk, and in which they first appear.
  engine::Ref<MonoSpaceArea> SceneSpaceArea, FirstRoomArea;
  engine::OrderedMap<std::int32_t, engine::Ref<HubInteractAthlete>> AthleteDict;
  std::vector<engine::Ref<HubElement>> InteractElements;
  engine::OrderedMap<HubElementType, engine::Vector3> ElementDefaultPosDic;
  // The athlete at each place, or 0, by element ID. Only furniture in use has an entry.
  engine::OrderedMap<std::int32_t, std::vector<std::int32_t>> PlayingElementDic;
  bool LockInteract = false;  // ignores touches
  HubSceneInteractData Interact;
  HubSceneSelectedData Selected;
  std::deque<HubElementType> NewElement;  // unlocked, but not shown yet
  engine::Tween UnLockSequence;

  const home::HubData& GetHubData() const { return *DataFetcher->HubData; }
  home::HubData& GetHubData() { return *DataFetcher->HubData; }
  HubElement* FindElement(HubElementType type) const;  // null if the room has none
};

}  // namespace racer::home
