/*
 * Turns a touch into a tap or a drag. Press stores the object that was hit in the shared data,
 * Hold decides when a drag begins, Release handles a tap, and DropObject ends the touch and clears
 * the object. A drag moves just the selected object, so furniture has to be tapped first, while an
 * athlete is selected as soon as it is pressed. InitData has to fill the list of furniture before
 * ModuleInit and ModuleReset go through it.
 */
#include "home/room/hub_scene_interact.h"

#include "engine/base/find_value.h"
#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "engine/render/camera.h"
#include "engine/ui/pointer_events.h"
#include "home/room/furniture_placement.h"
#include "home/room/hub_playable.h"
#include "home/room/hub_scene_interact_custom.h"
#include "home/room/hub_scene_interact_play.h"
#include "home/room/mono_anim.h"

namespace racer::home {

using engine::Input;
using engine::SceneObject;
using engine::Vector3;
using ui::IHubInteractDrag;

RACER_COMPONENT(HubSceneInteract);

namespace {

// Returns the first piece of furniture among them, or null.
HubElement* GetOverlapHubElement(std::span<engine::Collider* const> overlaps) {
  for (const engine::Collider* collider : overlaps) {
    if (auto* element = collider->GetObject().GetComponent<HubElement>()) return element;
  }
  return nullptr;
}

}  // namespace

void HubSceneInteract::InitData() {
  Data->InteractElements.clear();
  for (const SceneObject* child : interactRoot->GetChildren()) {
    if (auto* element = child->GetComponent<HubElement>()) {
      Data->InteractElements.push_back(element);
      // Recorded before ModuleInit applies the saved positions, so that ModuleReset can put the
      // furniture back for the next home.
      Data->ElementDefaultPosDic[element->GetElementType()] = element->GetTransform().GetPosition();
    }
  }
  HubSceneInteractPlay::InitInteractPlayData(*Data);
}

void HubSceneInteract::ModuleInit() {
  const auto& places = Data->GetHubData().InteractPosDict;
  for (const auto& element : Data->InteractElements) {
    element->SetUnlock(Data->DataFetcher->InteractUnlocked(element->GetElementId()));
    if (const auto* const place = engine::FindValue(places, element->GetElementId()))
      element->GetTransform().SetPosition(*place);
  }
  // Comes after the saved positions, which may overlap, and before the athletes start to play,
  // because their places are points on the furniture.
  FurniturePlacement::ResolveOverlaps(*Data);
  HubSceneInteractCustom::HandleApplyState(*Data);
  HubSceneInteractPlay::HandleApplyPlay(*Data);
}

void HubSceneInteract::ModuleReset() {
  Data->LockInteract = false;
  HubSceneInteractPlay::HandleReset(*Data);
  HandleAthletePlayableReset();  // the athletes of the previous home are already gone
  // Calls the object's own OnDragEnd, not the one of this class, which would also save a position
  // and might start to play.
  if (isDragging && ExistsDragObject(*Data)) Data->Interact.As<IHubInteractDrag>()->OnDragEnd();
  Data->Interact = {};
  isDragging = false;
  // The touched object is empty by now, so this cancels the selection.
  OnSelected();
  for (const auto& element : Data->InteractElements) {
    element->GetTransform().SetPosition(Data->ElementDefaultPosDic[element->GetElementType()]);
  }
}

void HubSceneInteract::ModuleUpdate() {
  if (Data->LockInteract) return DropObject();
  if (Input::WasPressed() && !engine::IsTouchOverInterface()) Press();
  // Returns while the finger is down, so DropObject below runs only without a touch. Release comes
  // before it, because a tap still needs the touched object.
  if (Input::IsHeld()) return Hold();
  if (Input::WasReleased()) Release();
  DropObject();  // also needed if the touch was canceled, not released
}

void HubSceneInteract::Press() {
  isDragging = false;
  dragStartPos = Input::GetPosition();
  dragStartTime = engine::Time::SinceStart();
  Data->Interact = {};
  SceneObject* const hit = GetNearestHitObject();
  if (!hit) return;
  Data->Interact.InteractObject = hit;
  // The object's own position serves as the last floor point until the finger meets the floor, so
  // the object does not jump elsewhere.
  Data->Interact.InteractStartPos = lastFloor = hit->GetTransform().GetPosition();
  // Lets the same touch drag the athlete. Release leaves athletes out, because a second call would
  // count one tap twice.
  if (Data->Interact.As<HubInteractAthlete>()) OnSelected();
}

// Either condition is enough: a finger that rests for 0.3 seconds starts a drag without moving, so
// a long press does not count as a tap.
bool HubSceneInteract::SatisfiesDragStart() const {
  return glm::length(Input::GetPosition() - dragStartPos) > dragThreshold ||
         engine::Time::SinceStart() - dragStartTime > dragTimeThreshold;
}

void HubSceneInteract::Hold() {
  if (!isDragging && SatisfiesDragStart()) {
    // Set even if there is nothing to drag. A swipe across the floor, which moves the camera, thus
    // does not end as a tap.
    isDragging = true;
    if (ExistsDragObject(*Data)) OnDragStart();
  }
  if (isDragging && ExistsDragObject(*Data)) OnDragging(GetGroundHitPoint());
}

void HubSceneInteract::Release() {
  if (isDragging) {
    // Called to update lastFloor, which DropObject uses next to put the object down.
    GetGroundHitPoint();
    return;
  }
  if (!Data->Interact.As<HubInteractAthlete>()) OnSelected();
  OnClick();
}

void HubSceneInteract::DropObject() {
  if (!isDragging && !Data->Interact.InteractObject) return;
  if (isDragging && ExistsDragObject(*Data)) OnDragEnd(lastFloor);
  isDragging = false;
  Data->Interact = {};
}

void HubSceneInteract::OnSelected() {
  const auto* const element = Data->Interact.As<HubElement>();
  // Furniture in use keeps the selection as it is, so a tap on it neither selects it nor adds to
  // the count.
  if (element && HubSceneInteractPlay::IsPlaying(*Data, *element)) return;
  auto* const next = Data->Interact.As<ui::IHubInteractSelect>();
  HubSceneSelectedData& selected = Data->Selected;
  // A first tap sets the count to 1 and the next one on the same object raises it to 2, which is
  // what OnClick waits for.
  if (selected.InteractSelect == next) {
    ++selected.SelectedTimes;
    return;
  }
  selected.SelectedTimes = 1;
  if (selected.InteractSelect) selected.InteractSelect->ExitSelect();
  selected.InteractSelect = next;
  if (next) next->EnterSelect();
}

// Selectable objects respond from the second tap on, all others at once.
void HubSceneInteract::OnClick() {
  auto* const interact = Data->Interact.As<ui::IHubInteract>();
  if (!interact) return;
  const auto* const select = Data->Interact.As<ui::IHubInteractSelect>();
  const bool isChosen = Data->Selected.SelectedTimes > 1 && Data->Selected.InteractSelect == select;
  if (select && !isChosen) return;
  interact->OnClickInteract();
  HubSceneInteractCustom::HandleCustomInteract(*Data);
}

bool HubSceneInteract::ExistsDragObject(const HubSceneShareData& shareData) {
  const auto* const drag = shareData.Interact.As<IHubInteractDrag>();
  // The camera asks this too, to choose between moving at the screen's edge and following the
  // finger.
  if (!drag || shareData.Selected.InteractSelect != drag) return false;
  const auto* const element = shareData.Interact.As<HubElement>();
  return !element || !HubSceneInteractPlay::IsPlaying(shareData, *element);
}

void HubSceneInteract::OnDragStart() {
  // The athlete has to leave its furniture before the drag starts to move it.
  HubSceneInteractPlay::HandleExitPlay(*Data);
  Data->Interact.As<IHubInteractDrag>()->OnDragStart();
}

void HubSceneInteract::OnDragging(Vector3 floor) {
  auto& drag = *Data->Interact.As<IHubInteractDrag>();
  HubElement* const over = GetOverlapHubElement(drag.OverlappingObjects());
  // Acts only when the furniture below changes, so the enlarging starts once and not on each
  // frame. The old piece is reset before the new one is looked at.
  if (Data->Interact.OverlappingInteract != over) {
    HandleAthletePlayableReset();
    Data->Interact.OverlappingInteract = over;
    HandleAthletePlayable();
  }
  FurniturePlacement::Put(*Data, *Data->Interact.InteractObject, floor);
  drag.OnDragging();
}

// If something is in the way, the object returns to its old position. An athlete that is dropped on
// furniture may start to play on it.
void HubSceneInteract::OnDragEnd(Vector3 floor) {
  HubSceneInteractData& interact = Data->Interact;
  auto& drag = *interact.As<IHubInteractDrag>();
  // This position and the overlaps must be read before Put, which may move the object back to
  // where the drag began. HandleEnterPlay still needs to know where the athlete was let go.
  const Vector3 dragEndPos = interact.InteractObject->GetTransform().GetPosition();
  const auto overlaps = drag.OverlappingObjects();
  HubElement* const over = GetOverlapHubElement(overlaps);
  FurniturePlacement::Put(*Data, *interact.InteractObject,
                          overlaps.empty() ? floor : interact.InteractStartPos);
  HandleAthletePlayableReset();
  interact.OverlappingInteract = over;
  if (const auto* element = interact.As<HubElement>()) {
    const std::int32_t id = element->GetElementId();
    // Stored after Put, so a piece that was sent back keeps its old position in the data too.
    Data->GetHubData().InteractPosDict[id] = element->GetTransform().GetPosition();
    Data->DataWriter->RecordInteractPos(id);
  }
  drag.OnDragEnd();
  HubSceneInteractPlay::HandleEnterPlay(*Data, dragEndPos);
}

// Shows whether the dragged athlete can play on the furniture below it.
void HubSceneInteract::HandleAthletePlayable() {
  auto* const athlete = Data->Interact.As<HubInteractAthlete>();
  auto* const element = dynamic_cast<HubElementPlayable*>(Data->Interact.OverlappingInteract.Get());
  if (!athlete || !element) return;
  element->CloseUnlockAnim();
  const bool isFull = HubSceneInteractPlay::IsReachMaxPlaying(*Data, element->GetElementType());
  athlete->AIData.PositiveSelection = !isFull;
  if (isFull) return;
  // Remembered only if there is room for the athlete, so that the reset shrinks just what was
  // enlarged.
  enlarged = element;
  MonoAnim::PlayableAnim(element->GetContent());
}

void HubSceneInteract::HandleAthletePlayableReset() {
  auto* const athlete = Data->Interact.As<HubInteractAthlete>();
  if (athlete) athlete->AIData.PositiveSelection = true;
  if (enlarged) MonoAnim::ResetPlayableAnim(enlarged->GetContent());
  enlarged = nullptr;
}

SceneObject* HubSceneInteract::GetNearestHitObject() const {
  engine::RayHit hit;
  const engine::Ray ray = Data->SceneCamera->ScreenToRay(Input::GetPosition());
  if (!engine::Raycast(ray, hit, engine::Unlimited, HubLayers::Interact)) return nullptr;
  SceneObject& object = hit.collider->GetObject();
  // A part that was hit stands for the furniture it belongs to. A part without furniture above it
  // counts as no hit.
  if (!object.GetComponent<ui::IHubInteractSub>()) return &object;
  const auto* const element = object.GetComponentInParent<HubElement>();
  return element ? &element->GetObject() : nullptr;
}

// Returns the point on the floor below the finger, or the last one if the finger is beside the
// floor.
Vector3 HubSceneInteract::GetGroundHitPoint() {
  engine::RayHit hit;
  const engine::Ray ray = Data->SceneCamera->ScreenToRay(Input::GetPosition());
  if (engine::Raycast(ray, hit, engine::Unlimited, HubLayers::Ground)) {
    // Drops the height of the hit, so objects are put down at y 0.
    lastFloor = {hit.point.x, 0, hit.point.z};
  }
  return lastFloor;
}

}  // namespace racer::home
