/*
 * Fills the room from a hub data object and drives its modules through one shared struct. Show
 * rebuilds the data fetcher and writer, then resets, feeds and initializes the modules. Data comes
 * from HubManager on the first frame and from EventHubReload later; a reload that arrives while
 * the room is inactive waits until it is enabled. Newly unlocked elements queue in
 * shareData.NewElement until EventHubNewElement starts an animation that shows them one after
 * another.
 */
#include "home/room/sub_scene_home_hub.h"

#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/ui/pointer_events.h"
#include "home/hub/hub_manager.h"
#include "home/room/furniture_placement.h"
#include "progression/unlock/unlock_events.h"

namespace racer::home {

using engine::Bind;

RACER_COMPONENT(SubSceneHomeHub);

// Returns a borrowed pointer to the first element of this type, or null if the room has none, so
// callers must check the result.
HubElement* HubSceneShareData::FindElement(HubElementType type) const {
  for (const auto& element : InteractElements) {
    if (element->GetElementType() == type) return element.Get();
  }
  return nullptr;
}

void SubSceneHomeHub::OnFirstFrame() {
  core::EventBus& bus = core::Bus();
  bus.Subscribe<EventHubReload>(Bind<&SubSceneHomeHub::OnReload>(this));
  bus.Subscribe<progression::EventUnlockModule>(Bind<&SubSceneHomeHub::OnUnlockModule>(this));
  bus.Subscribe<ui::EventHubNewElement>(Bind<&SubSceneHomeHub::OnNewElement>(this));
  Show(core::Context::Services<HubManager>().HubData);
}

void SubSceneHomeHub::OnEnabled() {
  // Emptying the field keeps the same reload from being shown again the next time the room is
  // enabled.
  if (reloadHubData) Show(std::exchange(reloadHubData, nullptr));
}

// Hides the modules here, because the room's other objects are still enabled: a parent is disabled
// before its children.
void SubSceneHomeHub::OnDisabled() {
  for (const auto& module : sceneModuleList) {
    if (module && module->IsInitialized()) module->ModuleHide();
  }
}

void SubSceneHomeHub::OnUpdate() {
  if (!shareData.DataFetcher) return;
  for (const auto& module : sceneModuleOrder) {
    if (module->IsInitialized()) module->ModuleUpdate();
  }
}

void SubSceneHomeHub::OnReload(const EventHubReload& event) {
  if (GetObject().IsActiveInHierarchy()) {
    Show(event.HubData);
  } else {
    reloadHubData = event.HubData;
  }
}

void SubSceneHomeHub::Show(std::shared_ptr<HubData> hubData) {
  InitData(std::move(hubData));
  InitModule();
}

void SubSceneHomeHub::InitData(std::shared_ptr<HubData> hubData) {
  if (hubData->ModeType == HubModeType::UserMode) {
    // Only the player's own home gets a writer that is bound to the data. In another player's home
    // the base writer is created without it.
    shareData.DataFetcher = std::make_unique<HubSceneDataFetcherUser>(hubData);
    shareData.DataWriter = std::make_unique<HubSceneDataWriterUser>(hubData);
  } else {
    shareData.DataFetcher = std::make_unique<HubSceneDataFetcherGuest>(hubData);
    shareData.DataWriter = std::make_unique<HubSceneDataWriter>();
  }
  shareData.DataFetcher->ClearInvalidData();
}

void SubSceneHomeHub::InitModule() {
  // The order matters: animations stop before modules are reset, every module has the new data
  // before the first one initializes, and modules that were never initialized skip the reset.
  HubReset();
  for (const auto& module : sceneModuleList) {
    if (module->IsInitialized()) module->ModuleReset();
  }
  for (const auto& module : sceneModuleList) module->InitData(shareData);
  for (const auto& module : sceneModuleList) module->ModuleInit();
}

void SubSceneHomeHub::HubReset() {
  shareData.NewElement.clear();
  shareData.UnLockSequence.Kill();
  // Killing the sequence can skip its unlocking callback, so input is switched on again here.
  SetLockInteract(false);
}

// Locks touches during an animation. Call it with false if the animation is interrupted, because
// touches must never stay locked.
void SubSceneHomeHub::SetLockInteract(bool isLocked) {
  // Touches the global input switch only on a change: a reset while nothing is locked goes from
  // false to false and does nothing.
  if (std::exchange(shareData.LockInteract, isLocked) != isLocked) {
    engine::SetIsInterfaceInputOn(!isLocked);
  }
}

void SubSceneHomeHub::OnUnlockModule(const progression::EventUnlockModule& event) {
  if (shareData.GetHubData().ModeType != HubModeType::UserMode) return;
  const auto type = HubDataUtil::ToElementType(static_cast<std::int32_t>(event.ModuleType));
  // Only queues the type. Types without an element in this room are dropped.
  if (shareData.FindElement(type)) shareData.NewElement.push_back(type);
}

void SubSceneHomeHub::ShowNextElement() {
  // Entries whose element is gone are skipped. The first one found starts an animation and ends
  // the loop; its completion calls this method again until the queue is empty.
  while (!shareData.NewElement.empty()) {
    HubElement* const element = shareData.FindElement(shareData.NewElement.front());
    shareData.NewElement.pop_front();
    if (element) return UnlockElement(*element);
  }
}

// Moves the camera to the furniture, which then pops up. If this is interrupted, the furniture
// still gets its full size.
void SubSceneHomeHub::UnlockElement(HubElement& element) {
  constexpr float LockTime = 0.5f;
  element.SetUnlock(true);
  FurniturePlacement::ResolveOverlaps(shareData);
  // The position is read while the sequence is built, after ResolveOverlaps, so the camera target
  // takes any shift into account. Input is locked only for the 0.5 interval and is back on when
  // the pop-up animation starts.
  shareData.UnLockSequence =
      engine::Sequence(*this)
          .AppendCallback([this, x = element.GetTransform().GetPosition().x] {
            SetLockInteract(true);
            sceneCamera->ShowPosition(x);
          })
          .AppendInterval(LockTime)
          .AppendCallback([this] { SetLockInteract(false); })
          .Append(element.PlayUnlockAnim())
          .AppendCallback([shown = engine::Ref(&element)] {
            if (shown) shown->ShowStars();
          })
          .OnComplete([this] { ShowNextElement(); })
          .OnKill([shown = engine::Ref(&element)] {
            if (shown) shown->GetTransform().SetLocalScale(1);
          });
}

}  // namespace racer::home
