/*
 * Runs three parts of the living room that work on one HubSceneShareData. HubSceneNavmesh
 * publishes the room's areas and rebuilds the walkable surface when furniture positions change.
 * HubSceneAthlete matches the figures in AthleteDict to the athletes who live in the home and
 * advances them on each update. HubSceneLight reacts to an event on the bus. Creating an athlete
 * reads FirstRoomArea, so the navmesh part must get its data before the athlete part.
 */
#include "home/room/hub_scene_modules.h"

#include "core/events/event_bus.h"
#include "engine/loop/time.h"
#include "engine/navigation/walk_surface.h"
#include "engine/render/light.h"
#include "engine/scene/copy.h"
#include "roster/athletes/athlete_info.h"

namespace racer::home {

RACER_COMPONENT(HubSceneNavmesh);
RACER_COMPONENT(HubSceneAthlete);
RACER_COMPONENT(HubSceneLight);

void HubSceneModuleBase::InitData(HubSceneShareData& shareData) {
  // Set before the part's own InitData runs, because the overrides read it.
  Data = &shareData;
  InitData();
}

void HubSceneNavmesh::InitData() {
  Data->SceneSpaceArea = spaceArea;
  Data->FirstRoomArea = firstRoomArea;
}

void HubSceneNavmesh::FindFurniture() {
  furniture.clear();
  for (const auto& element : Data->InteractElements) {
    // Inactive furniture is left out, so showing or hiding a piece changes the list and leads to a
    // new build.
    if (element->GetObject().IsActive()) furniture.push_back(element->GetTransform().GetPosition());
  }
}

// Waits while furniture is dragged or pops up, because it is not in place yet.
void HubSceneNavmesh::ModuleUpdate() {
  if (Data->Interact.As<HubElementDraggable>() || Data->UnLockSequence) return;
  // While a build runs, `furniture` keeps the positions from its start, and these become `built`.
  // A move made meanwhile is therefore noticed on the first update afterwards.
  if (engine::IsTaskRunning(building)) return;
  FindFurniture();
  if (furniture != built) building = engine::StartTask(*this, BuildWalkSurface());
}

// Stops if another screen hides the room, and then starts again when the room is shown.
engine::Task<> HubSceneNavmesh::BuildWalkSurface() {
  // Has to be read before the build, which changes the answer.
  const bool isFirst = !navMeshSurface->IsBuilt();
  co_await navMeshSurface->Build();
  built = furniture;
  if (!isFirst) co_return;
  // Moves athletes that appeared earlier, because they may be inside furniture.
  for (const auto& [id, athlete] : Data->AthleteDict) {
    const HubAthleteAIState state = athlete->AIData.AIState;
    // An athlete that plays or is being handled by the player must not be pulled away to the
    // floor.
    if (state == HubAthleteAIState::Playing || state == HubAthleteAIState::PlayerInteract) continue;
    engine::Transform& place = athlete->GetTransform();
    place.SetPosition(HubAthleteAI::GetRandomPointOnNavMesh(place.GetPosition(), 1));
  }
}

void HubSceneAthlete::OnEnabled() {
  // The component can be enabled before it has data. InitData then does the first refresh.
  if (IsInitialized()) RefreshAthletes();
}

void HubSceneAthlete::RefreshAthletes() {
  const auto& living = Data->GetHubData().AthleteLayout;
  auto& shown = Data->AthleteDict;
  for (auto athlete = shown.begin(); athlete != shown.end();) {
    if (living.contains(athlete->first)) {
      ++athlete;
    } else {
      engine::Destroy(&athlete->second->GetObject());
      athlete = shown.erase(athlete);
    }
  }
  for (const std::int32_t id : living) {
    const auto info = Data->DataFetcher->GetAthleteInfo(id);
    // Without info no figure is created, and one that is already shown stays unchanged.
    if (!info) continue;
    if (shown.contains(id)) {
      shown.at(id)->UpdateAnimal(*info);
    } else {
      shown[id] = &CreateAthlete(*info);
    }
  }
}

HubInteractAthlete& HubSceneAthlete::CreateAthlete(const roster::AthleteInfo& info) {
  const engine::Vector3 place = HubAthleteAI::GetRandomPointOnSpace(*Data->FirstRoomArea);
  HubInteractAthlete& athlete = engine::Instantiate(*interactAthPre, athleteRoot.Get());
  athlete.Init(info);
  athlete.GetTransform().SetPosition(HubAthleteAI::GetRandomPointOnNavMesh(place, 1));
  return athlete;
}

void HubSceneAthlete::ModuleUpdate() {
  for (const auto& [id, athlete] : Data->AthleteDict) {
    HubAthleteAI::AutoCheck(*Data, athlete->AIData);
    // Comes after AutoCheck, which therefore sees the time that the last update left.
    athlete->AIData.StateTime -= engine::Time::Delta();
    athlete->OnFrame();
  }
}

void HubSceneAthlete::ModuleReset() {
  // Empties the shared dictionary first, so that no one finds a destroyed athlete through it.
  for (const auto& [id, athlete] : std::exchange(Data->AthleteDict, {})) {
    engine::Destroy(&athlete->GetObject());
  }
}

void HubSceneLight::OnCreated() {
  // Done on creation and not in InitData, which runs again for each home and would subscribe again
  // each time.
  core::Bus().Subscribe<EventHubLight>(engine::Bind<&HubSceneLight::OnLight>(this));
}

void HubSceneLight::OnLight(const EventHubLight& event) {
  sceneLight->intensity = event.DarkMode ? darkIntensity : lightIntensity;
  nightAir->SetActive(event.DarkMode);
}

}  // namespace racer::home
