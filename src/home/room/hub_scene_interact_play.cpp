/*
 * Keeps two records of who plays where in step. The home's AthletePlayDict holds furniture and
 * place index by athlete, and the shared PlayingElementDic holds the athletes by furniture. On
 * set-up InitInteractPlayData rebuilds the second from the first, and HandleApplyPlay then puts
 * the athletes on the furniture. Dropping or picking up an athlete changes both records, tells the
 * writer and switches the athlete's AI. InitInteractPlayData does not clear old entries, so
 * HandleReset has to run before another home's data arrives, or places would seem taken.
 */
#include "home/room/hub_scene_interact_play.h"

#include <algorithm>

#include "engine/base/find_value.h"
#include "engine/navigation/walk_surface.h"
#include "home/room/hub_interact_athlete.h"
#include "home/room/hub_playable.h"

namespace racer::home {

namespace {

using Places = std::vector<std::int32_t>;

// Returns null if no athlete plays there.
const Places* FindPlaces(const HubSceneShareData& shareData, HubElementType type) {
  return engine::FindValue(shareData.PlayingElementDic, HubDataUtil::ToElementId(type));
}

// Null for a kind that has no HubPlayable, and also if the room lacks the furniture, because a
// cast of null gives null.
HubElementPlayable* FindPlayable(const HubSceneShareData& shareData, HubElementType type) {
  return HubPlayable::Find(type) ? dynamic_cast<HubElementPlayable*>(shareData.FindElement(type))
                                 : nullptr;
}

// Removes the athlete from its place.
void ClearInvalidData(HubSceneShareData& shareData, const HubAthletePlayState& playState) {
  auto& playing = shareData.PlayingElementDic;
  const auto places = playing.find(playState.InteractId);
  if (places == playing.end()) return;
  // Writes 0 instead of shortening the list, because the other athletes' PlayIndex must stay
  // valid. With {103, 203}, removing 103 leaves {0, 203}. Removing 203 too leaves only zeros, and
  // the entry goes, because IsPlaying takes its mere presence as use.
  std::replace(places->second.begin(), places->second.end(), playState.AthleteId, 0);
  if (std::ranges::count(places->second, 0) == std::ssize(places->second)) playing.erase(places);
}

// Returns the nearest point where an athlete can walk.
engine::Vector3 GetPointBeside(engine::Vector3 place) {
  constexpr float Reach = 2;
  place.y = 0;
  const auto* const surface = engine::WalkSurface::Current();
  // Without a surface, or if no point is found within reach, the place itself is used at height 0.
  return surface ? surface->FindNearest(place, Reach).value_or(place) : place;
}

}  // namespace

bool HubSceneInteractPlay::IsPlaying(const HubSceneShareData& shareData,
                                     const HubElement& element) {
  return FindPlaces(shareData, element.GetElementType()) != nullptr;
}

bool HubSceneInteractPlay::IsReachMaxPlaying(const HubSceneShareData& shareData,
                                             HubElementType elementType) {
  if (!HubPlayable::Find(elementType)) return true;
  const Places* const places = FindPlaces(shareData, elementType);
  // No entry means that every place is free. With two places, {103, 0} still has room and {103,
  // 203} is full.
  return places && std::ranges::count(*places, 0) == 0;
}

// Drops invalid assignments, such as two athletes at one place or locked furniture.
void HubSceneInteractPlay::InitInteractPlayData(HubSceneShareData& shareData) {
  auto& plays = shareData.GetHubData().AthletePlayDict;
  for (auto play = plays.begin(); play != plays.end();) {
    const HubAthletePlayState& state = play->second;
    const HubPlayable* const kind = HubPlayable::Find(state.GetElementType());
    // Looked up again for each athlete, because earlier rounds fill places. If two athletes claim
    // the same place, the first in the dictionary keeps it.
    const Places* const taken = FindPlaces(shareData, state.GetElementType());
    // The order of these tests matters: `kind` is checked before it is read, and PlayIndex before
    // it is used as an index into `taken`, which has MaxPlayerCount entries.
    const bool fits = kind && shareData.DataFetcher->InteractUnlocked(state.InteractId) &&
                      state.PlayIndex >= 0 && state.PlayIndex < kind->MaxPlayerCount &&
                      (!taken || (*taken)[state.PlayIndex] == 0);
    if (fits) {
      Places& places = shareData.PlayingElementDic[state.InteractId];
      places.resize(kind->MaxPlayerCount);
      places[state.PlayIndex] = play->first;
    }
    // Erasing returns the next entry, so the loop stays valid. `state` refers to the erased entry
    // and must not be read after this.
    play = fits ? std::next(play) : plays.erase(play);
  }
}

void HubSceneInteractPlay::HandleApplyPlay(HubSceneShareData& shareData) {
  for (const auto& [id, state] : shareData.GetHubData().AthletePlayDict) {
    HubElementPlayable* const element = FindPlayable(shareData, state.GetElementType());
    const auto athlete = shareData.AthleteDict.find(id);
    if (!element || athlete == shareData.AthleteDict.end()) continue;
    HubAthleteAI::EnterPlay(athlete->second->AIData);
    // The callback may run later, so it holds copies, not references into the record, and checks
    // that the furniture still exists.
    athlete->second->CallOnCreateComplete(
        [player = athlete->second, place = engine::Ref(element), index = state.PlayIndex] {
          if (place) HubPlayable::Apply(*player, *place, index);
        });
  }
}

void HubSceneInteractPlay::HandleReset(HubSceneShareData& shareData) {
  // Empties the shared record before the furniture is told to rest. The old entries live on in the
  // loop's temporary until it ends.
  for (const auto& [id, places] : std::exchange(shareData.PlayingElementDic, {})) {
    if (auto* const element = FindPlayable(shareData, HubDataUtil::ToElementType(id))) {
      element->Rest();
    }
  }
}

// Expects HandleExitPlay to have freed the athlete's former place when it was picked up. Here only
// its entry in AthletePlayDict is overwritten.
void HubSceneInteractPlay::HandleEnterPlay(HubSceneShareData& shareData,
                                           engine::Vector3 dragEndPos) {
  auto* const athlete = shareData.Interact.As<HubInteractAthlete>();
  HubElement* const target = shareData.Interact.OverlappingInteract.Get();
  if (!athlete || !target) return;
  const HubElementType type = target->GetElementType();
  HubElementPlayable* const element = FindPlayable(shareData, type);
  // Leaves both records untouched if there is no room. After this check a kind with at least one
  // place has a free one, so the search below finds a 0.
  if (!element || IsReachMaxPlaying(shareData, type)) return;

  const std::int32_t athleteId = athlete->AIData.AthleteId, elementId = element->GetElementId();
  Places& places = shareData.PlayingElementDic[elementId];
  places.resize(HubPlayable::Find(type)->MaxPlayerCount);
  // Takes the lowest free index: 1 for {103, 0}, but 0 for {0, 203}.
  const auto place = std::ranges::find(places, 0);
  *place = athleteId;
  const auto index = static_cast<std::int32_t>(place - places.begin());
  shareData.GetHubData().AthletePlayDict[athleteId] = {athleteId, index, elementId};
  athlete->GetTransform().SetPosition(dragEndPos);
  shareData.DataWriter->RecordAthletePlayState(athleteId);
  HubAthleteAI::EnterPlay(athlete->AIData);
  athlete->CallOnCreateComplete([athlete, place = engine::Ref(element), index] {
    if (place) HubPlayable::Enter(*athlete, *place, index);
  });
}

void HubSceneInteractPlay::HandleExitPlay(HubSceneShareData& shareData) {
  auto* const athlete = shareData.Interact.As<HubInteractAthlete>();
  if (!athlete) return;
  auto& plays = shareData.GetHubData().AthletePlayDict;
  const auto play = plays.find(athlete->AIData.AthleteId);
  // An athlete that was not playing has nothing to undo, and its start position stays as it is.
  if (play == plays.end()) return;
  // A copy, because the entry is erased next and its IDs are still needed below.
  const HubAthletePlayState state = play->second;
  plays.erase(play);
  ClearInvalidData(shareData, state);
  shareData.DataWriter->RecordAthletePlayState(state.AthleteId);
  HubAthleteAI::ExitPlay(athlete->AIData);
  if (auto* const element = FindPlayable(shareData, state.GetElementType())) {
    HubPlayable::Exit(*athlete, *element);
  }
  // If it can't be put down, it returns to the floor, not into the air above the furniture.
  engine::Vector3& start = shareData.Interact.InteractStartPos;
  start = GetPointBeside(start);
}

}  // namespace racer::home
