/*
 * Answers the room's questions about the home it shows and passes the player's changes on to
 * HubManager. The shared checks in the base fetcher rely on the virtual GetAthleteInfo, so they
 * work on the player's own athletes or on those sent with a visited home. The writer receives just
 * an ID and looks up the value in HubData, so the room must change HubData before it calls a
 * Record method. That HubData has to be HubManager's own object, because HubManager stores and
 * notes its own copy.
 */
#include "home/hub/hub_scene_data.h"

#include "core/kits/collection_kit.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "home/hub/hub_manager.h"
#include "progression/player/player_level_updater.h"
#include "progression/unlock/unlock_check.h"
#include "roster/athletes/athlete.h"
#include "ui/items/res_display_handler.h"

namespace racer::home {

using core::Context;

bool HubSceneDataFetcher::AthleteValid(std::int32_t athId) const {
  const auto info = GetAthleteInfo(athId);
  return info && ui::ResDisplayHandler::Supports3D(info->BasicInfo.ModelId);
}

// Leaves out athletes without information, so the result can be shorter than AthleteLayout.
std::vector<std::shared_ptr<roster::AthleteInfo>> HubSceneDataFetcher::GetAllAthleteInfo() const {
  std::vector<std::shared_ptr<roster::AthleteInfo>> all;
  for (const std::int32_t id : HubData->AthleteLayout) {
    if (auto info = GetAthleteInfo(id)) all.push_back(std::move(info));
  }
  return all;
}

// Draws from AthleteLayout as it stands. Call ClearInvalidData first if the athlete must be one
// that can be shown.
std::int32_t HubSceneDataFetcher::GetRandomAthlete() const {
  const auto& living = HubData->AthleteLayout;
  return core::CollectionKit::GetRandomValue(
      std::vector<std::int32_t>(living.begin(), living.end()));
}

void HubSceneDataFetcher::ClearInvalidData() {
  // Loops over a copy, because erasing from the set being iterated would invalidate the loop's
  // position.
  const engine::OrderedSet<std::int32_t> living = HubData->AthleteLayout;
  for (const std::int32_t id : living) {
    if (!AthleteValid(id)) HubData->AthleteLayout.erase(id);
  }
  // Runs after the athletes are removed and checks against who is left, so it also drops plays of
  // athletes who were not living there before.
  auto& plays = HubData->AthletePlayDict;
  for (auto play = plays.begin(); play != plays.end();) {
    play = HubData->AthleteLayout.contains(play->first) ? std::next(play) : plays.erase(play);
  }
}

std::shared_ptr<roster::AthleteInfo> HubSceneDataFetcherUser::GetAthleteInfo(
    std::int32_t athId) const {
  return Context::Services<roster::Athlete>().Find(athId);
}

// New furniture is hidden until the player's new level has been celebrated, and then pops up.
bool HubSceneDataFetcherUser::InteractUnlocked(std::int32_t interactId) const {
  // Furniture IDs double as module numbers, so the unlock check can use the ID directly.
  const auto module = static_cast<net::ModuleType>(interactId);
  return progression::UnlockCheck::ModelUnlock(module) &&
         !progression::PlayerLevelUpdater::IsSurprise(module);
}

std::shared_ptr<roster::AthleteInfo> HubSceneDataFetcherGuest::GetAthleteInfo(
    std::int32_t athId) const {
  // Null if the fetcher was given a home that is not a HubDataGuest, since the constructor's cast
  // then fails.
  if (!HubDataGuest) return nullptr;
  return engine::GetValue(HubDataGuest->AthleteInfoDict, athId);
}

bool HubSceneDataFetcherGuest::InteractUnlocked(std::int32_t interactId) const {
  // The offline reward stays hidden even if the owner has unlocked it.
  return HubDataGuest && HubDataGuest->UnlockedInteract.contains(interactId) &&
         interactId != HubDataUtil::ToElementId(HubElementType::OfflineReward);
}

void HubSceneDataWriterUser::RecordAthletePlayState(std::int32_t athId) {
  const auto* const play = engine::FindValue(HubData->AthletePlayDict, athId);
  // A missing entry means that the athlete has stopped playing. That still has to be sent, as a
  // state with InteractId 0, or the server would keep the athlete on the furniture.
  Context::Services<HubManager>().SaveAthletePlay(play ? *play : HubAthletePlayState{athId, 0, 0});
}

void HubSceneDataWriterUser::RecordInteractState(std::int32_t interactId) {
  const auto* const state = engine::FindValue(HubData->InteractStateDict, interactId);
  if (!state) return;
  Context::Services<HubManager>().SaveInteractState(interactId, *state);
}

void HubSceneDataWriterUser::RecordInteractPos(std::int32_t interactId) {
  const auto* const position = engine::FindValue(HubData->InteractPosDict, interactId);
  // Without an entry there is no position to send, so nothing is saved.
  if (!position) return;
  Context::Services<HubManager>().SaveInteractPos(interactId, *position);
}

}  // namespace racer::home
