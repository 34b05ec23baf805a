/*
 * Shows one athlete out of a list, with its model and tabs. Show fills in the callbacks for the
 * tabs, then PanelHide(false) prepares the stage, the tabs and the list. The model comes later
 * through a callback, so runBase is null until OnModel. Roster and career events reach ShowChanges
 * through refresh, which updates the panels in place. Other screens use the same stage, so the
 * dialog checks whether its model is still there when it regains focus.
 */
#include "athletes/roster/athlete_detail_dialog.h"

#include "athletes/dress_up/dress_up_red_dot.h"
#include "athletes/roster/athlete_career_mgr.h"
#include "athletes/training/athlete_training.h"
#include "athletes/traits/trait_view.h"
#include "athletes/widgets/athlete_info_panel.h"
#include "core/services/context.h"
#include "engine/effects/particle_system.h"
#include "engine/input/input.h"
#include "engine/task/waits.h"
#include "engine/ui/canvas_group.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/trait_util.h"
#include "roster/model/dress_up_handler.h"
#include "roster/model/sub_scene_athlete.h"

namespace racer::athletes {

using core::SubSceneManager;
using core::SubSceneType;
using engine::Input;
using engine::Tween;
using roster::SubSceneAthlete;

RACER_COMPONENT(AthleteDetailDialog);

namespace {

constexpr float MouseClickDragYLimit = 200;  // pixels; lower touches are meant for buttons
// Where a tab starts before it slides in and ends after it has slid out.
constexpr float TabAwayY = -1400;

roster::Athlete& GetRoster() { return core::Context::Services<roster::Athlete>(); }

}  // namespace

void AthleteDetailDialog::OnCreated() {
  auto& listener = GetRoster().Listener;
  // Bound directly as well as through refresh, so that a deletion is handled without waiting for
  // busy tabs.
  listener.AthleteDeleted += engine::Bind<&AthleteDetailDialog::DelResp>(this);
  refresh.Follow(*this, [this] { ShowChanges(); });
  refresh.WaitWhile([this] {
    return std::ranges::any_of(tabList, [](const auto& tab) { return tab->IsBusy(); });
  });
  refresh.Follow(listener.AthleteInfoChange);
  refresh.Follow(listener.AthleteDeleted);
  refresh.Follow(core::Context::Services<AthleteCareerMgr>().CareerChange);
}

std::shared_ptr<roster::AthleteInfo> AthleteDetailDialog::GetAthlete() const {
  return GetRoster().Find(dialogContext.AthleteId);
}

void AthleteDetailDialog::Show() {
  ShowBase();
  // The caller may leave the list out. ShowSwitch and Step dereference it without a check, so an
  // empty one takes its place.
  if (!dialogContext.AthleteList) {
    dialogContext.AthleteList =
        std::make_shared<std::vector<std::shared_ptr<roster::AthleteInfo>>>();
  }
  tabVm.AthInfo = [this] { return GetAthlete(); };
  tabVm.RunBase = [this] { return runBase.Get(); };
  tabVm.AnimalData = [this]() -> roster::BigAnimalData& { return animalData; };
  tabVm.RestoreOwnClothes = [this] { RestoreOwnClothes(); };
  tabVm.PanelLock = [this](bool lock) { lockMask->SetActive(lock); };
  // Holds a Ref instead of a plain this, because the callback is also handed to another screen as
  // its close action and may run after the dialog has gone.
  tabVm.PanelHide = [dialog = engine::Ref(this)](bool hide) {
    if (dialog) dialog->PanelHide(hide);
  };
  // Without a model there is nothing to play the effect around, for example while it is still
  // loading.
  tabVm.OnAthLvUp = [this] {
    if (runBase) AthleteTraining::PlayLevelUp(*levelUp, *runBase);
  };
  PanelHide(false);
}

// Hiding only switches off the content. Showing it again rebuilds the stage, the tabs and the
// list, since the screen in between may have changed any of them.
void AthleteDetailDialog::PanelHide(bool hide) {
  frameContent->SetActive(!hide);
  if (hide) return;
  EnterStage();
  InitTab();
  lockMask->SetActive(false);
  ShowSwitch();
}

void AthleteDetailDialog::EnterStage() {
  if (const auto subScenes = SubSceneManager::Instance()) {
    subScenes->ActivateScene(SubSceneType::Athlete);
  }
  if (const auto stage = SubSceneAthlete::Instance()) {
    stage->ChangeCameraPos(roster::HomeCameraPos::BigCentorUp2, 1, {});
  }
  ShowAnimal(dialogContext.AthleteId);
}

// Updates the list that the player can step through. Athletes that have left are removed.
void AthleteDetailDialog::ShowSwitch() {
  // The list is shared with whoever opened the dialog, so athletes removed here disappear from the
  // caller's list too.
  auto& list = *dialogContext.AthleteList;
  std::erase_if(list, [](const auto& athlete) { return !GetRoster().Find(athlete->Id); });
  animalSwitch->SetActive(list.size() > 1);
  const auto shown = std::ranges::find_if(
      list, [this](const auto& athlete) { return athlete->Id == dialogContext.AthleteId; });
  // Looked up after the removal, which shifts the entries behind it. An athlete that is not in the
  // list gives -1, from which a step to the right leads to the first entry.
  curIndex = shown == list.end() ? -1 : static_cast<int>(shown - list.begin());
}

void AthleteDetailDialog::ShowHeader(const roster::AthleteInfo& athlete) {
  skinRedDot->SetFashionRedDot(athlete.Id);
  infoPanel->Setup(athlete.Id);
  traitViewUGUI->SetTrait(roster::TraitUtil::GetTrait(athlete));
}

// Does nothing while another screen covers this one, because everything is updated when it
// reappears.
void AthleteDetailDialog::ShowChanges() {
  const auto athlete = GetAthlete();
  if (!athlete || !frameContent->IsActive()) return;
  ShowHeader(*athlete);
  for (const auto& tab : tabList) tab->ShowAthlete(*athlete);
  ShowSwitch();
  // Keeps the model's clothes in the wardrobe, where the player may be trying something on.
  if (selectTab != AthDetailTabType::AthSkin) RestoreOwnClothes();
}

void AthleteDetailDialog::RestoreOwnClothes() {
  const auto athlete = GetAthlete();
  if (!athlete) return;
  animalData.SkinId = athlete->SkinId;
  animalData.FashionDict = athlete->GetFashionDict();
  // animalData is put right even while the model is loading. The model itself can be dressed only
  // once OnModel has set runBase.
  if (!runBase) return;
  runBase->BigAnimalData = animalData;
  runBase->DressUpHandler->RefreshDressUp();
}

void AthleteDetailDialog::ShowAnimal(std::int32_t athleteId) {
  const auto stage = SubSceneAthlete::Instance();
  if (stage) stage->ClearAnimals();
  runBase = nullptr;
  isOnStage = false;
  // Makes loads that are still under way outdated. If the player steps twice quickly, the loads
  // are numbered 5 and 6, say. When the model of load 5 arrives, modelLoads is already 6, so the
  // callback clears that model away instead of showing it.
  ++modelLoads;
  GetRoster().RemoveNewAthlete(athleteId);
  const auto athlete = GetAthlete();
  if (!athlete) return;
  ShowHeader(*athlete);
  // Keeps what is being tried on while another screen is open.
  if (animalData.AthleteId != athleteId) {
    animalData = {athleteId, athlete->BasicInfo.ModelId, athlete->SkinId, athlete->GetFashionDict(),
                  athlete->BasicInfo.TraitDict};
  }
  if (!stage) return;
  stage->CreateAnimal(
      animalData, {0, 0, 0}, SubSceneAthlete::AnimalContentLocalPos,
      [dialog = engine::Ref(this), load = modelLoads](roster::SoldierRunBase& model) {
        if (dialog && dialog->modelLoads == load) {
          dialog->OnModel(model);
        } else if (const auto owner = SubSceneAthlete::Instance()) {
          // A model that arrives too late is taken off the stage again, or it would stand there
          // beside the current one.
          owner->ClearAthlete(model);
        }
      });
}

// Drops in the model, which squashes slightly on landing.
void AthleteDetailDialog::OnModel(roster::SoldierRunBase& model) {
  constexpr float Size = 0.86f;  // leaves room for ears and hats below the counters
  // Set before the tab is told below, because tabs reach the model through vm.RunBase.
  runBase = &model;
  isOnStage = true;
  model.GetTransform().SetLocalScale(Size);
  engine::Transform& body = model.body->GetTransform();
  model.GetTransform().SetLocalPosition({0, 0.3f, 0});
  // The model falls from 0.3 to 0 in 0.16 seconds, gaining speed, and then the punch flattens and
  // widens it briefly. The punch works on the body, so it leaves the scale set on the model itself
  // alone.
  engine::Sequence(model)
      .Append(Tween::LocalMoveY(model, 0, 0.16f).SetEase(engine::Ease::InQuad))
      .Append(Tween::PunchScale(body.GetObject(), {0.06f, -0.1f, 0.06f}, 0.35f, 6, 0.5f));
  // The first Show enters the stage before it selects a tab, so there may be none to tell yet.
  if (AthDetailTab* const tab = FindTab(selectTab)) tab->OnModel();
}

void AthleteDetailDialog::RestoreFocus() {
  hasFocus = true;
  // Has no owner, because rewards hide this dialog until they have returned the focus.
  engine::StartTask(ReturnToStage(this));
}

// Shows the athlete again if another screen has used the stage, or closes if the athlete has left.
// For example, the wardrobe leads to races in which clothes can be won. Waits a frame, because that
// screen clears the stage when it is destroyed.
engine::Task<> AthleteDetailDialog::ReturnToStage(engine::Ref<AthleteDetailDialog> dialog) {
  co_await engine::NextFrame();
  // The focus may be lost again during that frame. The next RestoreFocus then starts a new check.
  if (!dialog || !dialog->hasFocus) co_return;
  if (!dialog->GetAthlete()) co_return dialog->Close();
  const auto stage = SubSceneAthlete::Instance();
  // While the model is loading, runBase is null and so not among RunBases either. isOnStage keeps
  // that from being taken for a model that has gone.
  const bool isGone =
      dialog->isOnStage && stage && std::ranges::count(stage->RunBases, dialog->runBase) == 0;
  // With the content hidden, PanelHide(false) enters the stage later anyway.
  if (isGone && dialog->frameContent->IsActive()) dialog->EnterStage();
}

void AthleteDetailDialog::InitTab() {
  for (const auto& tab : tabList) tab->Setup(tabVm);
  for (const auto& button : tabBtnList) button->SetSelected(false);
  // Setup has hidden all tabs, so one has to be opened again. The caller's TabType counts only
  // until a tab has been shown; after that the player stays on his tab while he steps through the
  // athletes.
  OnTabClick(selectTab == AthDetailTabType::None ? dialogContext.TabType : selectTab);
}

AthDetailTab* AthleteDetailDialog::FindTab(AthDetailTabType tabType) const {
  const auto found =
      std::ranges::find_if(tabList, [&](const auto& tab) { return tab->TabType() == tabType; });
  return found == tabList.end() ? nullptr : found->Get();
}

AthDetailTabBtn* AthleteDetailDialog::FindTabBtn(AthDetailTabType tabType) const {
  const auto found = std::ranges::find_if(
      tabBtnList, [&](const auto& button) { return button->tabType == tabType; });
  return found == tabBtnList.end() ? nullptr : found->Get();
}

void AthleteDetailDialog::OnTabClick(AthDetailTabType tabType) {
  AthDetailTab* toShow = FindTab(tabType);
  if (!toShow) return;
  TabChangeAnim(*toShow, FindTab(selectTab));
  // Deselects before selecting, because both are the same button when InitTab reopens the current
  // tab, and it has to end up selected.
  if (AthDetailTabBtn* button = FindTabBtn(selectTab)) button->SetSelected(false);
  if (AthDetailTabBtn* button = FindTabBtn(tabType)) button->SetSelected(true);
  selectTab = tabType;
}

void AthleteDetailDialog::TabChangeAnim(AthDetailTab& toShow, AthDetailTab* toHide) {
  constexpr float MoveTime = 0.3f;
  // Must come before OnTabShow. The end of the previous change calls OnTabHide, possibly on the
  // very tab that is wanted now, and would switch it off again.
  tabChangeAnim.Kill(true);
  toShow.OnTabShow();
  // The current tab is already in place when InitTab reopens it, so it is switched on without
  // sliding.
  if (&toShow == toHide) return;
  toShow.content->SetAnchoredY(TabAwayY);
  toShow.canvasGroup->SetAlpha(0);
  tabChangeAnim = engine::Sequence(*this);
  if (toHide) {
    toHide->ReadyTabHide();
    tabChangeAnim.Append(Tween::AnchoredMoveY(*toHide->content, TabAwayY, MoveTime))
        .Join(Tween::Fade(*toHide->canvasGroup, 0, MoveTime))
        .OnComplete([tab = engine::Ref(toHide)] { tab->OnTabHide(); });
  }
  // Runs alongside the slide of the old tab. The fade takes 0.1 seconds longer than the movement.
  tabChangeAnim.Join(Tween::AnchoredMoveY(*toShow.content, 0, MoveTime))
      .Join(Tween::Fade(*toShow.canvasGroup, 1, 0.4f));
}

void AthleteDetailDialog::OnUpdate() {
  if (Input::WasPressed() && hasFocus) {
    hoverDragPosY = Input::GetPosition().y;
    const AthDetailTab* const tab = FindTab(selectTab);
    couldHoverDrag = hoverDragPosY > MouseClickDragYLimit && !(tab && tab->HoldsFinger());
  }
  // The exchange uses up the press, so each press gives at most one swipe, and none after
  // BreakHoverDrag.
  if (!Input::WasReleased() || !std::exchange(couldHoverDrag, false)) return;
  const float way = Input::GetPosition().y - hoverDragPosY;
  if (std::abs(way) <= tabChangeDistance) return;
  const int count = static_cast<int>(tabList.size());
  const auto now = std::ranges::find(tabList, FindTab(selectTab));
  // Swiping up leads to the tab before, swiping down to the one after, and both wrap around. With
  // three tabs, 200 pixels up from index 0 give next = -1, and (-1 + 3) % 3 = 2 is the last tab.
  const int next = static_cast<int>(now - tabList.begin()) + (way > 0 ? -1 : 1);
  OnTabClick(tabList.at((next + count) % count)->TabType());
}

void AthleteDetailDialog::Step(int direction) {
  const auto& list = *dialogContext.AthleteList;
  if (list.empty()) return;
  const int count = static_cast<int>(list.size());
  // Adding count keeps the sum from going negative: with four athletes, a step left from 0 gives
  // (0 - 1 + 4) % 4 = 3.
  curIndex = (curIndex + direction + count) % count;
  // Set before ShowAnimal, which clears the stage for the id it is given but looks the athlete up
  // through this one.
  dialogContext.AthleteId = list[curIndex]->Id;
  ShowAnimal(dialogContext.AthleteId);
  InitTab();
}

void AthleteDetailDialog::OnClosed() {
  if (const auto stage = SubSceneAthlete::Instance()) stage->ClearAnimals();
  if (const auto subScenes = SubSceneManager::Instance()) {
    subScenes->DeactivateScene(SubSceneType::Athlete);
  }
}

void AthleteDetailDialog::DelResp(std::int32_t athleteId) {
  if (athleteId != dialogContext.AthleteId) return;
  std::erase_if(*dialogContext.AthleteList,
                [&](const auto& athlete) { return athlete->Id == athleteId; });
  // Another screen above may be using the stage. ReturnToStage closes this one later.
  if (hasFocus) Close();
}

}  // namespace racer::athletes
