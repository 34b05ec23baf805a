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

// What the finger is on.
struct HubSceneInteractData {
  engine::Ref<engine::SceneObject> InteractObject;
  engine::Vector3 InteractStartPos{0};          // where it goes back to when it cannot stay
  engine::Ref<HubElement> OverlappingInteract;  // the furniture over which it is carried

  // The object as something that can be tapped, chosen, carried; null when it cannot.
  template <class T>
  T* As() const {
    return InteractObject ? InteractObject->GetComponent<T>() : nullptr;
  }
};

struct HubSceneSelectedData {
  int SelectedTimes = 0;  // taps in a row on the same thing
  engine::Ref<ui::IHubInteractSelect> InteractSelect;
};

// What the parts of the living room know together.
struct HubSceneShareData {
  std::unique_ptr<HubSceneDataFetcher> DataFetcher;
  std::unique_ptr<HubSceneDataWriter> DataWriter;
  engine::Ref<engine::Camera> SceneCamera;
  engine::Ref<MonoSpaceArea> SceneSpaceArea, FirstRoomArea;  // to walk in, and to appear in
  engine::OrderedMap<std::int32_t, engine::Ref<HubInteractAthlete>> AthleteDict;
  std::vector<engine::Ref<HubElement>> InteractElements;
  engine::OrderedMap<HubElementType, engine::Vector3> ElementDefaultPosDic;
  // By element id: who plays at each place, 0 for nobody. Only furniture with players has an entry.
  engine::OrderedMap<std::int32_t, std::vector<std::int32_t>> PlayingElementDic;
  bool LockInteract = false;  // fingers are ignored
  HubSceneInteractData Interact;
  HubSceneSelectedData Selected;
  std::deque<HubElementType> NewElement;  // unlocked, and not shown yet
  engine::Tween UnLockSequence;

  const home::HubData& GetHubData() const { return *DataFetcher->HubData; }
  home::HubData& GetHubData() { return *DataFetcher->HubData; }
  HubElement* FindElement(HubElementType type) const;  // null when the room has none
};

}  // namespace racer::home
