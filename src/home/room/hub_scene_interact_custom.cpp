/*
 * Carries out what a tap does beyond selecting, and shows the saved state of the lamps when the
 * room appears. HandleCustomInteract tries the athlete first, then the lamp, then other furniture,
 * and stops at the first that fits. The state of a lamp lives in the shared hub data, from which
 * both switching and showing read it.
 */
#include "home/room/hub_scene_interact_custom.h"

#include "athletes/roster/athlete_screens.h"
#include "core/events/event_bus.h"
#include "engine/base/find_value.h"
#include "home/games/games_screens.h"
#include "home/room/hub_interact_athlete.h"
#include "home/visits/visits_screens.h"

namespace racer::home {

namespace {

constexpr int LampOn = 1;

void OpenLocker(const HubSceneShareData& shareData) {
  auto living = std::make_shared<std::vector<std::shared_ptr<roster::AthleteInfo>>>(
      shareData.DataFetcher->GetAllAthleteInfo());
  // Without athletes there is nothing to show, so the dialog stays closed. Otherwise it opens on
  // the first athlete in the layout.
  if (living->empty()) return;
  athletes::AthleteDetailDialogCtx context;
  context.AthleteId = *shareData.GetHubData().AthleteLayout.begin();
  context.AthleteList = std::move(living);
  context.TabType = athletes::AthDetailTabType::AthSkin;
  core::Open<athletes::AthleteDetailDialog>(std::move(context));
}

void OpenVisits(const HubSceneShareData&) { core::Open<VisitHomeListDialog>(); }

// Uses a random athlete of the home.
template <class TDialog>
void OpenGame(const HubSceneShareData& shareData) {
  core::Open<TDialog>(GameAthlete{{}, shareData.DataFetcher->GetRandomAthlete()});
}

using UserClick = void (*)(const HubSceneShareData& shareData);

// Returns null if the furniture has no action of its own.
UserClick FindUserClick(HubElementType type) {
  using Type = HubElementType;
  switch (type) {
    case Type::Barbell:
      return &OpenGame<GameWeightLiftDialog>;
    case Type::BasketBall:
      return &OpenGame<GameBasketballDialog>;
    case Type::PickBoard:
      return &OpenGame<GamePickBoardDialog>;
    case Type::Sandbag:
      return &OpenGame<GameBoxingDialog>;
    case Type::Treadmill:
      return &OpenGame<GameTreadmillDialog>;
    case Type::Locker:
      return &OpenLocker;
    case Type::Motorcycle:
      return &OpenVisits;
    default:
      return nullptr;
  }
}

void ShowLamp(HubInteractParlourLamp& lamp, bool isOn) {
  lamp.SetLight(isOn);
  // Published for lamps that are off as well, so that listeners also learn the state when the room
  // appears.
  core::Bus().Publish(EventHubLight{isOn});
}

bool IsLampOn(const HubSceneShareData& shareData, const HubInteractParlourLamp& lamp) {
  const auto& states = shareData.GetHubData().InteractStateDict;
  const auto* const state = engine::FindValue(states, lamp.GetElementId());
  // A lamp without a saved state counts as off, so the first tap on it turns it on.
  return state && *state == LampOn;
}

void SwitchLamp(HubSceneShareData& shareData, HubInteractParlourLamp& lamp) {
  const bool isOn = !IsLampOn(shareData, lamp);
  // Stored before RecordInteractState, which is given the id but not the new value.
  shareData.GetHubData().InteractStateDict[lamp.GetElementId()] = isOn ? LampOn : 0;
  ShowLamp(lamp, isOn);
  shareData.DataWriter->RecordInteractState(lamp.GetElementId());
}

}  // namespace

void HubSceneInteractCustom::HandleCustomInteract(HubSceneShareData& shareData) {
  const bool isAtHome = shareData.GetHubData().ModeType == HubModeType::UserMode;
  if (auto* athlete = shareData.Interact.As<HubInteractAthlete>()) {
    return HubAthleteAI::ClickInteract(athlete->AIData, !isAtHome);
  }
  if (auto* lamp = shareData.Interact.As<HubInteractParlourLamp>()) {
    return SwitchLamp(shareData, *lamp);
  }
  const auto* const element = shareData.Interact.As<HubElement>();
  // Athletes and lamps have been handled above, so they also respond outside UserMode, while other
  // furniture does not.
  if (!element || !isAtHome) return;
  // A control inside the furniture takes precedence over the action for its type. Types without an
  // action, such as Sofa, ignore the tap.
  if (auto* control = element->GetComponentInChildren<ui::IHubControl>()) return control->OnClick();
  if (const UserClick click = FindUserClick(element->GetElementType())) click(shareData);
}

void HubSceneInteractCustom::HandleApplyState(HubSceneShareData& shareData) {
  for (const auto& element : shareData.InteractElements) {
    auto* const lamp = dynamic_cast<HubInteractParlourLamp*>(element.Get());
    if (lamp) ShowLamp(*lamp, IsLampOn(shareData, *lamp));
  }
}

}  // namespace racer::home
