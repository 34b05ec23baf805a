/*
 * Lets the player choose an athlete for a race and shows it as a model with its power, training
 * and track. SetUp stores the context and calls Show, which builds the list, settles the selection
 * and then fills the details. Most methods share selectedAthleteId, which is -1 while nothing is
 * selected, and listAni, which must be rebuilt before the selection is looked up in it. A newer
 * context that arrives while the panel is hidden or covered is only marked as outdated until it is
 * shown again. ContinueButtonClick checks rest and power before DoConfirm runs the context's
 * OnConfirm.
 */
#include "modes/selection/athlete_select_panel.h"

#include <set>

#include "athletes/capture/capture_screens.h"
#include "athletes/dress_up/dress_up_red_dot.h"
#include "athletes/roster/athlete_screens.h"
#include "athletes/roster/athlete_skill_panel.h"
#include "athletes/training/athlete_training.h"
#include "athletes/training/athlete_upgrade_btn.h"
#include "athletes/widgets/athlete_power_panel.h"
#include "athletes/widgets/athlete_select_info.h"
#include "core/audio/audio_controller.h"
#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/effects/particle_system.h"
#include "engine/render/camera.h"
#include "engine/text/text.h"
#include "engine/ui/screen_change.h"
#include "modes/selection/select_hard.h"
#include "modes/selection/track_view.h"
#include "net/analytics/page_open_report.h"
#include "net/config/boot_config_manager.h"
#include "progression/guide/guide_screens.h"
#include "progression/unlock/unlock_check.h"
#include "roster/athletes/athlete.h"
#include "roster/model/anim_hero_anim.h"
#include "roster/model/soldier_run_base.h"
#include "roster/model/sub_scene_athlete.h"
#include "ui/widgets/animated_button.h"

namespace racer::modes {

using athletes::SelectAthleteControl;
using core::AudioConstant;
using core::AudioController;
using core::SubSceneManager;
using core::SubSceneType;
using net::GuidePipelineType;
using roster::Athlete;
using roster::AthleteSelected;
using roster::AthleteUtils;
using roster::SubSceneAthlete;

RACER_COMPONENT(AthleteSelectPanel);

namespace {

constexpr engine::Vector3 RunBaseLocalRotation{0, -20, 0}, CameraLocalPos{-0.7f, 3, 17.1f};
constexpr float CameraSize = 2.7f;

Athlete& GetRoster() { return core::Context::Services<Athlete>(); }

// Drops the remainder, so athletes with slightly different CombatPower can count as equally strong
// here, although the list still sorts them by the full value. SuggestPower is compared on this
// reduced scale.
std::int32_t GetAthPower(const roster::AthleteInfo& athlete) {
  return athlete.BasicInfo.CombatPower / core::GameConfig::INT_HUNDRED;
}

}  // namespace

void AthleteSelectPanel::OnCreated() {
  engine::ScreenChange() += engine::Bind<&AthleteSelectPanel::ShowChosen>(this);
  athleteGuide.Register();
  refresh.Follow(*this, [this] { FollowRoster(); });
  // FollowRoster calls training->Show through ShowAthlete, so a refresh has to wait until the
  // training is no longer busy.
  refresh.WaitWhile([this] { return training->IsBusy(); });
  refresh.Follow(GetRoster().Listener.AthleteAdded);
  refresh.Follow(GetRoster().Listener.AthleteDeleted);
  training->Setup({.Lock = [this](bool lock) { lockMask->SetActive(lock); },
                   .Celebrate =
                       [this] {
                         powerPanel->PlayLevelUp();
                         // There is no model while one is still loading. The power panel then
                         // plays its animation without the effect on the athlete.
                         if (runBase) athletes::AthleteTraining::PlayLevelUp(*levelUp, *runBase);
                       },
                   .ShowPower = [this](float speed, bool complete) { ShowPower(speed, complete); },
                   .LongClick = [this] { upgradeBtnAnim->AnimKill(); }});
}

void AthleteSelectPanel::OnDestroyed() {
  // Stops the tween on the confirm panel, and then empties and switches off the shared athlete
  // scene. Both instances are checked because they can be null.
  confirmPanelAni.Kill();
  if (const auto stage = SubSceneAthlete::Instance()) stage->ClearAnimals();
  if (const auto subScenes = SubSceneManager::Instance()) {
    subScenes->DeactivateScene(SubSceneType::Athlete);
  }
}

void AthleteSelectPanel::SetUp(AthleteSelectCtx ctx) {
  net::PageOpenReport::Report(net::PageOpenEvent::RacePreparation);
  data = std::move(ctx);
  // Forgets the choice of an earlier race, so that SelectNewId falls back to FindFirstChoice.
  selectedAthleteId = -1;
  AthleteSelected::MainSelectAthletes.clear();
  panelOSA->ItemCLick = [this](SelectAthleteControl& entry) { ItemClick(entry); };
  ShowRace();
  goldWhistle->GetObject().SetActive(
      progression::UnlockCheck::ModelUnlock(net::ModuleType::OutBattleItem));
  goldWhistle->Setup(data.SelectItems, [this](bool use) { OnUseGoldWhistle(use); });
  Show();
}

void AthleteSelectPanel::ShowRace() {
  isOutdated = false;
  titleText->SetText(data.Title);
  suggestText->SetText(fmt::format("{} {}", engine::Localise("ui_rivals"), data.SuggestPower));
}

// Takes over a newer context for the open panel. If the map, title, suggested power and resting
// athletes are unchanged, just the data is replaced, including OnConfirm, and the list and model
// stay as they are.
void AthleteSelectPanel::Follow(AthleteSelectCtx ctx) {
  const bool isOther = ctx.MapId != data.MapId || ctx.Title != data.Title ||
                       ctx.SuggestPower != data.SuggestPower ||
                       ctx.SleepAthlete != data.SleepAthlete;
  // Keeps the items that goldWhistle received in SetUp, because GetSelectItems must read the same
  // ones.
  ctx.SelectItems = data.SelectItems;
  data = std::move(ctx);
  if (!isOther) return;
  // SelectNewId keeps any athlete that is still in the roster, even a resting one, so the
  // selection has to be dropped here for another to be chosen.
  if (data.SleepAthlete.contains(selectedAthleteId)) selectedAthleteId = -1;
  isOutdated = true;
  // Otherwise isOutdated stays set, and OnPanelShow or the next Show brings the panel up to date.
  if (!isCovered && GetObject().IsActive()) Show();
}

void AthleteSelectPanel::Hide() {
  trackView->Clear();
  GetObject().SetActive(false);
}

// Makes the panel visible and rebuilds it from data. With a positive cameraTime the camera travels
// to its place over that time, otherwise it is placed at once.
void AthleteSelectPanel::Show(float cameraTime) {
  if (isOutdated) ShowRace();
  if (const auto subScenes = SubSceneManager::Instance()) {
    subScenes->ActivateScene(SubSceneType::Athlete);
  }
  if (const auto stage = SubSceneAthlete::Instance()) {
    constexpr engine::Vector3 Rotation = SubSceneAthlete::DefCameraLocalRotation;
    // Set before ShowDetail starts loading the model. The camera and the model may finish in
    // either order, and each calls PlaceInfo when done, so the later one makes the information
    // appear.
    isCameraMoving = cameraTime > 0;
    if (isCameraMoving) {
      stage->CameraAnimationChangePos(CameraLocalPos, Rotation, CameraSize, cameraTime,
                                      [panel = engine::Ref(this)] {
                                        if (!panel) return;
                                        panel->isCameraMoving = false;
                                        panel->PlaceInfo();
                                      });
    } else {
      stage->SetCameraPos(CameraLocalPos, Rotation, CameraSize);
    }
  }
  // Must run before ShowPigList, which lists the recommended models first. The callback reads
  // selectedAthleteId when it is called, so it shows the athlete selected at that moment.
  recommendAnimals = trackView->Setup(data.MapId, SubSceneType::Athlete, [this] {
    ShowConfirm(std::make_shared<SelectAthleteControl>(selectedAthleteId, false, false));
  });
  HideConfirm();
  GetObject().SetActive(true);
  // ShowPigList settles selectedAthleteId, which the calls below read. ShowChosen comes after
  // TriggerGuide because it must not scroll the list away from an open guide.
  ShowPigList();
  ShowDetail();
  athleteGuide.TriggerGuide(IsFirstStrongEnough());
  ShowChosen();
}

void AthleteSelectPanel::OnPanelShow() {
  isCovered = false;
  // A panel closed by Hide stays closed here, with its scene untouched. The dialogs opened by
  // FashionClick and ToCaptureClick bring it back through their own callbacks.
  if (!GetObject().IsActive()) return;
  if (isOutdated) return Show();
  trackView->SetActive(true);
  if (const auto subScenes = SubSceneManager::Instance()) {
    subScenes->ActivateScene(SubSceneType::Athlete);
  }
}

void AthleteSelectPanel::OnPanelHide() {
  // Recorded even for an inactive panel, because Follow uses it to decide whether it may call
  // Show.
  isCovered = true;
  if (!GetObject().IsActive()) return;
  trackView->SetActive(false);
  if (const auto subScenes = SubSceneManager::Instance()) {
    subScenes->DeactivateScene(SubSceneType::Athlete);
  }
}

std::vector<core::RewardData> AthleteSelectPanel::GetSelectItems() const {
  std::vector<core::RewardData> items;
  for (const auto& [id, item] : *data.SelectItems) items.push_back(item);
  return items;
}

bool AthleteSelectPanel::Recommends(net::CompetitionType type) {
  const auto& modes = net::BootConfigManager::Battle->BattleModeCfg;
  const auto* const mode = engine::FindValue(modes, type);
  // A competition type without an entry in the configuration recommends nothing.
  return mode && mode->AthleteRecommond == 1;
}

// Lists the recommended species first, each with its strongest athlete, then all other athletes by
// power. Of athletes with equal power, the main athlete comes first.
void AthleteSelectPanel::ShowPigList(bool keepsPlace) {
  const Athlete& roster = GetRoster();
  AthleteUtils::List athletes;
  for (const auto& [id, athlete] : roster.AthleteInfoDict) athletes.push_back(athlete);
  const auto getPower = [&](const roster::AthleteInfo& athlete) {
    // The extra 1 decides ties for the main athlete: at 5000 it sorts as 5001, ahead of others at
    // 5000. Against an athlete at 5001 it is a tie, and the stable sort keeps their order from the
    // roster.
    return athlete.BasicInfo.CombatPower + (athlete.Id == roster.MainAthleteId ? 1 : 0);
  };
  std::ranges::stable_sort(
      athletes, [&](const auto& a, const auto& b) { return getPower(*a) > getPower(*b); });

  listAni.clear();
  std::set<std::int32_t> recommended;  // athlete ids
  const auto add = [&](std::int32_t id) -> SelectAthleteControl& {
    auto entry = std::make_shared<SelectAthleteControl>(id, false, false);
    entry->Sleep = data.SleepAthlete.contains(id);
    return *listAni.emplace_back(std::move(entry));
  };
  // Points into an entry owned by a shared_ptr, so it stays valid while listAni grows.
  SelectAthleteControl* best = nullptr;
  for (const std::int32_t model : recommendAnimals) {
    if (!data.AthleteRecommend) break;
    // The athletes are sorted by power, so the first match is the strongest of its species.
    const auto found = std::ranges::find_if(
        athletes, [&](const auto& athlete) { return athlete->BasicInfo.ModelId == model; });
    if (found == athletes.end()) {
      // The player has no athlete of this species, so the entry carries the model id instead of an
      // athlete id. IsAthleteId tells the two apart, and FindEntry and ItemClick depend on it.
      SelectAthleteControl& entry = add(model);
      entry.IsAthleteId = entry.Sleep = false;
      entry.SelectMask = entry.RecommendTip = true;
      entry.SelectType = SelectAthleteControl::NotOwned;
      continue;
    }
    SelectAthleteControl& entry = add((*found)->Id);
    entry.RecommendTip = true;
    entry.Power = (*found)->BasicInfo.CombatPower;
    recommended.insert(entry.Id);
    // Of equally strong recommended athletes, the one whose species comes first keeps the
    // animation.
    if (!best || entry.Power > best->Power) best = &entry;
  }
  if (best) best->RecommendRotateAnim = true;
  for (const auto& athlete : athletes) {
    // Skips just the athletes added above. Weaker athletes of a recommended species still appear
    // here.
    if (!recommended.contains(athlete->Id)) add(athlete->Id);
  }
  // Searches listAni, so it needs the finished list. It also runs before SetItems, so that the
  // entries are handed over with their selection and guide marks.
  SelectNewId();
  if (showGuide) SetGuideData();
  panelOSA->SetItems(listAni, keepsPlace);
}

// Updates the panel when the player's athletes change. Keeps the scroll position, unless the
// selected athlete is gone.
void AthleteSelectPanel::FollowRoster() {
  const std::int32_t before = selectedAthleteId;
  ShowPigList(true);
  const auto athlete = GetRoster().Find(selectedAthleteId);
  // A different or missing selection needs a new model and a new scroll position. If the same
  // athlete is still selected, the code below updates its details and clothes and keeps the loaded
  // model.
  if (!athlete || selectedAthleteId != before) {
    ShowChosen();
    return ShowDetail();
  }
  ShowAthlete(athlete);
  if (runBase) runBase->DressAs(*athlete);
}

// Returns the main athlete or, if it is resting, the first athlete in the list that is not.
std::int32_t AthleteSelectPanel::FindFirstChoice() const {
  // Needs a filled listAni. If all athletes are resting, the main one is returned anyway, and
  // ContinueButtonClick then answers with the rest tip.
  const std::int32_t main = GetRoster().MainAthleteId;
  if (!data.SleepAthlete.contains(main)) return main;
  const auto rested = std::ranges::find_if(
      listAni, [](const auto& entry) { return entry->IsAthleteId && !entry->Sleep; });
  return rested == listAni.end() ? main : (*rested)->Id;
}

// Keeps the selected athlete while it is in the roster and otherwise takes the first choice. If
// that has no entry either, as with an empty roster, the selection becomes -1.
void AthleteSelectPanel::SelectNewId() {
  if (!GetRoster().Find(selectedAthleteId)) selectedAthleteId = FindFirstChoice();
  SelectAthleteControl* const entry = FindEntry(selectedAthleteId);
  if (!entry) selectedAthleteId = -1;
  // Emptied even if nothing gets selected, so that no earlier athlete remains in the shared list.
  AthleteSelected::MainSelectAthletes.clear();
  if (!entry) return;
  AthleteSelected::MainSelectAthletes.push_back(selectedAthleteId);
  entry->SelectWithMask(true);
}

// Scrolls to the selected athlete, unless a guide points at the start of the list.
void AthleteSelectPanel::ShowChosen() {
  const SelectAthleteControl* const chosen = FindEntry(selectedAthleteId);
  if (chosen && !core::IsOpen<progression::CommonGuideDialog>()) panelOSA->Reveal(*chosen);
}

// Marks the first owned athlete for the selection guide and the first species not owned for the
// recommendation guide. If the list has no such entry, that guide gets no mark.
void AthleteSelectPanel::SetGuideData() {
  const auto mark = [&](bool isOwned, GuidePipelineType type) {
    const auto first = std::ranges::find_if(
        listAni, [&](const auto& entry) { return entry->IsAthleteId == isOwned; });
    if (first == listAni.end()) return;
    (*first)->GuideType = type;
    (*first)->GuideStep = 1;
  };
  mark(true, GuidePipelineType::AthleteSelect);
  mark(false, GuidePipelineType::AthleteRec);
}

// Whether the first athlete in the list is at least as strong as the selected athlete.
bool AthleteSelectPanel::IsFirstStrongEnough() const {
  // Species that are not owned can stand at the top of the list and are skipped. The result is
  // true if the first athlete is itself the selected one, and false if nothing is selected.
  const auto first =
      std::ranges::find_if(listAni, [](const auto& entry) { return entry->IsAthleteId; });
  const auto chosen = GetRoster().Find(selectedAthleteId);
  return first != listAni.end() && chosen &&
         GetAthPower(*GetRoster().Find((*first)->Id)) >= GetAthPower(*chosen);
}

SelectAthleteControl* AthleteSelectPanel::FindEntry(std::int32_t athleteId) const {
  // Compares IsAthleteId as well, because a model id could equal the id of an athlete.
  const auto found = std::ranges::find_if(
      listAni, [&](const auto& entry) { return entry->IsAthleteId && entry->Id == athleteId; });
  return found == listAni.end() ? nullptr : found->get();
}

void AthleteSelectPanel::ItemClick(SelectAthleteControl& entry) {
  GetRoster().RemoveNewAthlete(entry.Id);
  // A species that is not owned cannot be selected. The tap opens its confirm panel and leaves the
  // selection unchanged.
  if (!entry.IsAthleteId) {
    auto shown = std::make_shared<SelectAthleteControl>(entry.Id, false, false);
    shown->IsAthleteId = false;
    ShowConfirm(std::move(shown));
    // Has to follow ShowConfirm, which replaces confirmPanelAni. The guide continues once the
    // panel has reached full size.
    confirmPanelAni.OnComplete([this] { athleteGuide.GoCaptureAthleteGuide(); });
    return;
  }
  // Another tap on the selected athlete just redraws its entry and does not reload the model.
  if (entry.Id != selectedAthleteId) {
    if (SelectAthleteControl* const old = FindEntry(selectedAthleteId)) {
      old->SelectWithMask(false);
      panelOSA->Refresh(*old);
    }
    entry.SelectWithMask(true);
    selectedAthleteId = entry.Id;
    AthleteSelected::MainSelectAthletes = {entry.Id};
    ShowDetail();
  }
  panelOSA->Refresh(entry);
}

void AthleteSelectPanel::ShowConfirm(std::shared_ptr<SelectAthleteControl> entry) {
  athletePanelConfirm->SetActive(true);
  // Reads the id before the entry is moved away on the next line.
  athletePanelMini->ShowDetail(entry->Id);
  athletePanelMiniAth->Setup(std::move(entry));
  // A tween still running from an earlier opening would keep changing the scale, so it is stopped
  // before the panel restarts from zero.
  confirmPanelAni.Kill();
  athletePanelMini->GetTransform().SetLocalScale({0, 0, 1});
  confirmPanelAni =
      engine::Tween::Scale(*athletePanelMini, 1, 0.2f).SetEase(engine::Ease::OutBack, 0.5f);
}

void AthleteSelectPanel::HideConfirm() {
  confirmPanelAni.Kill();
  athletePanelConfirm->SetActive(false);
}

// Fills the details of the selected athlete and replaces its model. Without an athlete, it
// disables the continue button and leaves the rest as it is. FollowRoster calls ShowAthlete alone
// if the model can stay.
void AthleteSelectPanel::ShowDetail() {
  const auto athlete = GetRoster().Find(selectedAthleteId);
  continueBtn->SetInteractable(athlete != nullptr);
  if (!athlete) return;
  lockMask->SetActive(false);
  ShowAthlete(athlete);
  // Hidden until PlaceInfo can put it over the head of the new model.
  athleteSelectInfo->SetActive(false);

  // Cleared before ClearAnimals removes the model it refers to. ShowPower and the level-up effect
  // can then run without a model while the new one loads.
  runBase = nullptr;
  const auto stage = SubSceneAthlete::Instance();
  if (!stage) return;
  stage->ClearAnimals();
  // Loads may finish late or out of order. If one athlete is tapped as load 1 and another as load
  // 2, the first model arrives with 1 while modelLoads is 2 and is removed from the stage again.
  // The same happens if the panel is gone.
  stage->CreateAthlete(
      athlete->Id, {0, 0, 0}, SubSceneAthlete::AnimalContentLocalPos,
      [panel = engine::Ref(this), load = ++modelLoads](roster::SoldierRunBase& model) {
        if (panel && panel->modelLoads == load) {
          panel->CreateAnimalComplete(model);
        } else if (const auto owner = SubSceneAthlete::Instance()) {
          owner->ClearAthlete(model);
        }
      });
}

void AthleteSelectPanel::ShowAthlete(const std::shared_ptr<roster::AthleteInfo>& athlete) {
  // The button of a resting athlete changes its look but can still be tapped, so that
  // ContinueButtonClick can explain why it may not race.
  continueBtn->SetFace(data.SleepAthlete.contains(athlete->Id) ? "stone" : "sun");
  fashionRedDot->SetFashionRedDot(athlete->Id);
  training->Show(athlete->Id);
  ShowPower(1, true);
  athleteSelectInfo->SetAthleteInfo(*athlete);
  trackView->SetMarkSegment({athlete});
}

void AthleteSelectPanel::CreateAnimalComplete(roster::SoldierRunBase& model) {
  runBase = &model;
  model.anim->Idle();
  model.GetTransform().SetLocalEuler(RunBaseLocalRotation);
  PlaceInfo();
}

// Shows the athlete's information over its head once the camera has stopped.
void AthleteSelectPanel::PlaceInfo() {
  const auto subScenes = SubSceneManager::Instance();
  const engine::Camera* const camera =
      subScenes ? subScenes->GetCamera(SubSceneType::Athlete) : nullptr;
  // Any of these can be missing on a call, because the method runs after the camera move as well
  // as after the model load.
  if (!camera || !runBase || isCameraMoving) return;
  athleteSelectInfo->UpdateInfoPos(*runBase, *camera);
  athleteSelectInfo->SetActive(true);
}

// Shows the power of the selected athlete, with the look for the gold whistle if it is in use. The
// training calls it with complete false for steps in between, which leave the upgrade button
// alone.
void AthleteSelectPanel::ShowPower(float animScale, bool complete) {
  const auto athlete = GetRoster().Find(selectedAthleteId);
  if (!athlete) return;
  powerPanel->ShowAthlete(athlete->Id,
                          useGoldWhistle ? athletes::AthletePowerPanel::GoldWhistle
                                         : athletes::AthletePowerPanel::Plain,
                          false, animScale, complete);
  suggestObj->SetActive(AreRivalsStronger(*athlete));
  if (const SelectAthleteControl* const entry = FindEntry(athlete->Id)) panelOSA->Refresh(*entry);
  if (!complete) return;
  upgradeBtnAnim->BtnAni(*athlete);
  // While a guide points at another button, taps on this one have no effect, so it must not pulse.
  if (core::IsOpen<progression::CommonGuideDialog>()) upgradeBtnAnim->AnimKill();
}

bool AthleteSelectPanel::AreRivalsStronger(const roster::AthleteInfo& athlete) const {
  // Equal power is enough: with SuggestPower 80, an athlete at 80 passes and one at 79 does not.
  // With the gold whistle in use, rivals never count as stronger, which also skips the warning
  // before the race.
  return !useGoldWhistle && GetAthPower(athlete) < data.SuggestPower;
}

void AthleteSelectPanel::OnUseGoldWhistle(bool use) {
  useGoldWhistle = use;
  // Redraws the power and the suggestion, since both depend on the whistle.
  ShowPower(1, true);
}

// Returns the name of the strongest athlete that could race instead, or nothing if no athlete is
// stronger. Adds the power, because names may repeat.
std::string AthleteSelectPanel::FindStronger(const roster::AthleteInfo& athlete) const {
  // Starts with the given athlete, so an unchanged pointer at the end means that nobody is
  // stronger. Since GetAthPower drops the remainder, a smaller lead than it can show does not
  // count.
  const roster::AthleteInfo* best = &athlete;
  for (const auto& [id, other] : GetRoster().AthleteInfoDict) {
    if (!data.SleepAthlete.contains(id) && GetAthPower(*other) > GetAthPower(*best))
      best = other.get();
  }
  if (best == &athlete) return "";
  return fmt::format("{} ({})", best->GetDisplayName(), GetAthPower(*best));
}

void AthleteSelectPanel::ContinueButtonClick() {
  const auto athlete = GetRoster().Find(selectedAthleteId);
  if (!athlete) return;
  const bool sleeps = data.SleepAthlete.contains(athlete->Id);
  // Checks the athlete's power instead of the displayed number, which may still be animated.
  // HadThisMapId must come last, because it records that the player was warned about this map.
  if (!sleeps &&
      (!AreRivalsStronger(*athlete) || SelectHardCheck::Instance().HadThisMapId(data.MapId))) {
    return DoConfirm();
  }
  AudioController::PlayShotWithLoad(AudioConstant::SfxFail);
  // A resting athlete cannot be confirmed at all, whereas the power warning below lets the player
  // go on.
  if (sleeps) return core::TipsDialog::ShowDialog(engine::Localise("tip_event_relay_rest"));
  SelectHardCtx warning{{}, GetAthPower(*athlete), athlete->BasicInfo.PowerLv};
  warning.Stronger = FindStronger(*athlete);
  // The warning can outlive the panel, so the callback checks the Ref before it confirms.
  warning.Confirm = [panel = engine::Ref(this)] {
    if (panel) panel->DoConfirm();
  };
  core::OpenOnce<SelectHardDialog>(std::move(warning));
}

// Makes the athlete the default for the next race, unless a guide told the player to select it.
void AthleteSelectPanel::DoConfirm() {
  const SelectAthleteControl* const entry = FindEntry(selectedAthleteId);
  const bool isGuided =
      athleteGuide.HasChosen() && entry && entry->GuideType == GuidePipelineType::AthleteSelect;
  // Comes before OnConfirm, so the new main athlete is already set when the context's callback
  // runs.
  if (!isGuided) GetRoster().ChangeMainAthlete(selectedAthleteId);
  if (data.OnConfirm) data.OnConfirm();
}

void AthleteSelectPanel::FashionClick() {
  constexpr float CameraTime = 1;
  const auto athlete = GetRoster().Find(selectedAthleteId);
  if (!athlete) return;
  // Hides the panel before the detail dialog opens. Closing the dialog calls Show, which rebuilds
  // the list and model and moves the camera back over CameraTime.
  Hide();
  athletes::AthleteDetailDialogCtx context;
  context.AthleteId = athlete->Id;
  // The dialog receives a list with just this athlete.
  context.AthleteList = std::make_shared<AthleteUtils::List>(AthleteUtils::List{athlete});
  context.TabType = athletes::AthDetailTabType::AthSkin;
  context.onCloseAction = [panel = engine::Ref(this)] {
    if (panel) panel->Show(CameraTime);
  };
  core::Open<athletes::AthleteDetailDialog>(std::move(context));
}

void AthleteSelectPanel::ToCaptureClick() {
  // Checked before Hide, so the panel stays open if the player may not enter.
  if (!progression::UnlockCheck::MayEnter(net::ModuleType::Claw)) return;
  Hide();
  core::Open<athletes::CaptureGachaDialog>(athletes::CaptureGachaCtx{{[panel = engine::Ref(this)] {
    if (panel) panel->Show();
  }}});
}

}  // namespace racer::modes
