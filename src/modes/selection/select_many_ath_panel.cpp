/*
 * Lets the player fill a lineup by clicking list entries, and keeps podium models, labels, counter
 * and track marks in step with it. The caller's SelectAth list is the shared state: slots[i]
 * mirrors its place i. A click changes one place, and UpdateIndex then rebuilds that slot. Models
 * arrive through callbacks, which are matched to their slot by a load number. Setup must run
 * before the other methods that use the scene, and roster changes pass through FollowRoster.
 */
#include "modes/selection/select_many_ath_panel.h"

#include "athletes/widgets/athlete_select_info.h"
#include "core/audio/audio_controller.h"
#include "core/kits/collection_kit.h"
#include "core/services/context.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "modes/selection/select_many_scene.h"
#include "modes/selection/track_view.h"
#include "progression/unlock/unlock_check.h"
#include "roster/athletes/athlete.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/soldier_run_base.h"
#include "roster/model/soldier_util.h"

namespace racer::modes {

using athletes::SelectAthleteControl;
using core::AudioConstant;
using core::AudioController;
using roster::AthleteUtils;

RACER_COMPONENT(SelectManyAthPanel);

namespace {

constexpr std::int32_t Nobody = -1;

roster::Athlete& GetRoster() { return core::Context::Services<roster::Athlete>(); }

}  // namespace

void SelectManyAthPanel::OnDestroyed() {
  ClearAnimals();
  // The panel instantiated the scene itself in Setup, so it also destroys it.
  if (scene) engine::Destroy(&scene->GetObject());
}

void SelectManyAthPanel::Setup(SelectManyAthPanelCtx ctx) {
  // A repeated Setup keeps the scene and the roster subscriptions, and only undoes camera changes.
  if (scene) {
    scene->ResetCamera();
  } else {
    scene = &engine::Instantiate(*scenePreb);
    auto& roster = GetRoster().Listener;
    refresh.Follow(*this, [this] { FollowRoster(); });
    refresh.Follow(roster.AthleteAdded);
    refresh.Follow(roster.AthleteDeleted);
    refresh.Follow(roster.AthleteInfoChange);
  }
  data = std::move(ctx);
  panelOSA->ItemCLick = [this](SelectAthleteControl& entry) { ItemClick(entry); };
  titleText->SetText(data.Title);
  trackView->Setup(data.MapId, scene->GetSceneType());
  // Must come first: it empties places whose athlete is gone, and the counter and the models read
  // the list afterwards.
  ShowAthList();
  UpdateSelectCount();
  CreateAnimals();
  UpdatePathMark();
  if (!goldWhistle) return;
  goldWhistle->GetObject().SetActive(
      progression::UnlockCheck::ModelUnlock(net::ModuleType::OutBattleItem));
  goldWhistle->Setup(data.SelectItems, data.OnUseGoldWhistle);
}

void SelectManyAthPanel::ShowTrack(std::int32_t mapId) {
  data.MapId = mapId;
  trackView->Setup(mapId, scene->GetSceneType());
  UpdatePathMark();
}

void SelectManyAthPanel::SetCovered(bool isCovered) {
  if (!scene) return;
  trackView->SetActive(!isCovered);
  const auto subScenes = core::SubSceneManager::Instance();
  if (!subScenes) return;
  isCovered ? subScenes->DeactivateScene(*scene) : subScenes->ActivateScene(*scene);
}

void SelectManyAthPanel::HideMapPreview() { trackView->Clear(); }

void SelectManyAthPanel::UpdateSelectCount() {
  const auto& line = *data.SelectAth;
  // Empty places count only towards the total: {12, -1, 7} gives "2/3".
  selectNum->SetText(
      fmt::format("{}/{}", std::ssize(line) - std::ranges::count(line, Nobody), line.size()));
}

void SelectManyAthPanel::UpdatePathMark() {
  AthleteUtils::List chosen;
  for (const Slot& slot : slots) {
    if (slot.athlete) chosen.push_back(slot.athlete);
  }
  trackView->SetMarkSegment(std::move(chosen));
}

// Lists the lineup first, then all other athletes by power.
void SelectManyAthPanel::ShowAthList(bool keepsPlace) {
  athletes::AthleteSelectPanelOsa::Items entries;
  // A reference, because an id that the roster no longer has is overwritten with Nobody in the
  // caller's list.
  for (std::int32_t& id : *data.SelectAth) {
    if (GetRoster().Find(id)) {
      entries.push_back(std::make_shared<SelectAthleteControl>(id, true, true));
    } else {
      id = Nobody;
    }
  }
  AthleteUtils::List others;
  for (const auto& [id, athlete] : GetRoster().AthleteInfoDict) {
    if (std::ranges::count(*data.SelectAth, id) == 0) others.push_back(athlete);
  }
  for (const auto& athlete :
       AthleteUtils::GetSortedAth(std::move(others), roster::AthleteSortType::CombatPower)) {
    entries.push_back(std::make_shared<SelectAthleteControl>(athlete->Id, false, false));
  }
  panelOSA->SetItems(std::move(entries), keepsPlace);
}

// Clears the places of athletes that the player no longer has, and updates the other athletes.
void SelectManyAthPanel::FollowRoster() {
  // A copy, because ShowAthList may empty places. Comparing both lists shows which slots lost
  // their athlete and need UpdateIndex. The others keep their model and only refresh its look and
  // label.
  const std::vector<std::int32_t> before = *data.SelectAth;
  ShowAthList(true);
  UpdateSelectCount();
  for (int i = 0; i < std::ssize(slots); ++i) {
    before[i] == data.SelectAth->at(i) ? ShowChange(slots[i]) : UpdateIndex(i);
  }
  UpdatePathMark();
  if (data.SelectChange) data.SelectChange();
}

void SelectManyAthPanel::ShowChange(Slot& slot) {
  if (!slot.athlete) return;
  // Find succeeds here, since FollowRoster sends slots of departed athletes to UpdateIndex
  // instead.
  slot.athlete = GetRoster().Find(slot.athlete->Id);
  slot.label->SetAthleteInfo(*slot.athlete);
  // The model is null while it is still loading.
  if (slot.model) slot.model->DressAs(*slot.athlete);
}

void SelectManyAthPanel::CreateAnimals() {
  ClearAnimals();
  for (int i = 0; i < std::ssize(*data.SelectAth); ++i) {
    // Empty places get a slot and a hidden label too, so that slot and lineup indices agree and a
    // later click can fill them.
    Slot& slot = slots.emplace_back();
    slot.label = &engine::Instantiate(*athSelectInfoPreb, AthInfoContent.Get());
    slot.label->SetActive(false);
    slot.athlete = GetRoster().Find(data.SelectAth->at(i));
    if (slot.athlete) CreateAnimal(i);
  }
}

void SelectManyAthPanel::CreateAnimal(int index) {
  Slot& slot = slots[index];
  const auto place = core::CollectionKit::GetElementSafe(scene->AthContent, index);
  roster::SoldierUtil::CreateAnimal(
      *slot.athlete, {0, 0, 0}, place.Get(), *modelTicket,
      [this, index, load = slot.load = ++modelLoads](roster::SoldierRunBase& model) {
        const bool isWanted = index < std::ssize(slots) && slots[index].load == load;
        isWanted ? CreateAnimalComplete(slots[index], model) : model.ResetSoldier();
      });
}

void SelectManyAthPanel::CreateAnimalComplete(Slot& slot, roster::SoldierRunBase& model) {
  slot.model = &model;
  model.anim->Idle();
  slot.label->SetAthleteInfo(*slot.athlete);
  // The label is placed by the model, so it stays hidden until the model is there.
  slot.label->UpdateInfoPos(model, *scene->Camera);
  slot.label->SetActive(true);
}

void SelectManyAthPanel::RemoveAnimal(Slot& slot) {
  // Load numbers start at 1, so 0 matches no pending request and a late model is turned away.
  slot.load = 0;
  if (const auto model = std::exchange(slot.model, {})) model->ResetSoldier();
  if (slot.label) slot.label->SetActive(false);
}

void SelectManyAthPanel::ClearAnimals() {
  for (Slot& slot : slots) {
    RemoveAnimal(slot);
    if (slot.label) engine::Destroy(&slot.label->GetObject());
  }
  slots.clear();
}

// Returns the athlete's place in the lineup, or else the first empty place, or -1 if the lineup is
// full.
int SelectManyAthPanel::GetAtIndex(std::int32_t athleteId) const {
  const auto& line = *data.SelectAth;
  // Searches for the athlete before any empty place, so that a second click finds the place to
  // clear. In {7, -1, 12}, athlete 12 gives 2 and athlete 5 gives 1.
  for (const std::int32_t wanted : {athleteId, Nobody}) {
    const auto found = std::ranges::find(line, wanted);
    if (found != line.end()) return static_cast<int>(found - line.begin());
  }
  return -1;
}

void SelectManyAthPanel::ItemClick(SelectAthleteControl& entry) {
  GetRoster().RemoveNewAthlete(entry.Id);
  const int index = GetAtIndex(entry.Id);
  // The lineup is full and doesn't include this athlete, so it stays as it is.
  if (index < 0) {
    panelOSA->Refresh(entry);
    return AudioController::PlayShotWithLoad(AudioConstant::SfxFail);
  }
  std::int32_t& place = data.SelectAth->at(index);
  // GetAtIndex returned either the athlete's own place or an empty one, so a different id means
  // that the athlete is being added. This must be read before place is overwritten.
  const bool isChosen = place != entry.Id;
  AudioController::PlayShotWithLoad(isChosen ? AudioConstant::SfxConfirm : AudioConstant::SfxBack);
  entry.SelectWithMask(isChosen);
  place = isChosen ? entry.Id : Nobody;
  UpdateSelectCount();
  UpdateIndex(index);
  panelOSA->Refresh(entry);
  if (data.SelectChange) data.SelectChange();
}

void SelectManyAthPanel::UpdateIndex(int index) {
  Slot& slot = slots.at(index);
  // Also cancels a pending load, so a quick change of athlete can't bring back the previous model.
  RemoveAnimal(slot);
  slot.athlete = GetRoster().Find(data.SelectAth->at(index));
  if (slot.athlete) CreateAnimal(index);
  UpdatePathMark();
}

}  // namespace racer::modes
