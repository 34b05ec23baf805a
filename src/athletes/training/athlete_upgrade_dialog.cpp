/*
 * Lets the player sacrifice other athletes for a chance of another star. The panel keeps the
 * chosen ids in `selectList` and the rows in `sortList`; a change of the selection ends in
 * AfterSelectedChange(), which updates the chance. ToUpgradeClick() opens a question, and its
 * confirmation leads to RequestUpgrade(), which locks the panel. The answer reaches the dialog in
 * OnUpgradeStar(), which resets the panel and opens the result. The dialog also prepares the
 * athlete scene and closes itself when its athlete is deleted.
 */
#include "athletes/training/athlete_upgrade_dialog.h"

#include <map>

#include "athletes/training/athlete_upgrade_detail_panel.h"
#include "athletes/training/athlete_upgrade_tip_dialog.h"
#include "athletes/traits/trait_view.h"
#include "athletes/widgets/select_athlete_item.h"
#include "core/audio/audio_controller.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/widgets/button.h"
#include "net/analytics/page_open_report.h"
#include "progression/guide/guide_manager.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"
#include "roster/athletes/training_rules.h"
#include "roster/athletes/trait_util.h"
#include "roster/model/sub_scene_athlete.h"
#include "ui/items/res_display_handler.h"
#include "ui/items/reward_data_ext.h"
#include "ui/widgets/animated_button.h"

namespace racer::athletes {

using core::AudioConstant;
using core::AudioController;
using core::Context;
using core::SubSceneManager;
using core::SubSceneType;
using core::TipsDialog;
using engine::Localise;
using net::GuidePipelineType;
using roster::Athlete;
using roster::AthleteDuty;
using roster::SubSceneAthlete;

RACER_COMPONENT(AthleteUpgradePanel);
RACER_COMPONENT(AthleteUpgradeDialog);

namespace {

constexpr float CameraSize = 2.4f, MoveTime = 0.8f;
constexpr engine::Vector3 ModelRotation{0, -15, 0};

}  // namespace

void AthleteUpgradePanel::SetUp(const AthUpgradeCtx& ctx) {
  athId = ctx.ShowId;
  auto& roster = Context::Services<Athlete>();
  if (!roster.Find(athId)) return;
  list->ItemCLick = [this](SelectAthleteControl& entry) { ItemClick(entry); };
  // The order matters: ShowAthlete() sets the points needed, which Reset() uses for the chance,
  // and TriggerTipGuide() needs the rows that Reset() creates.
  ShowAthlete();
  Reset();
  TriggerTipGuide();
  ShowModel();
  refresh.Follow(*this, [this] {
    ShowAthlete();
    ShowPartners();
  });
  // While a result is pending, the partners stay in the list until it arrives.
  refresh.WaitWhile(&AthleteUpgradePanel::IsAwaiting);
  refresh.Follow(roster.Listener.AthleteAdded);
  refresh.Follow(roster.Listener.AthleteDeleted);
  refresh.Follow(roster.Listener.AthleteInfoChange);
  if (const auto stage = SubSceneAthlete::Instance()) {
    stage->CameraAnimationChangePos(ctx.CameraPos, ctx.CameraRotation, CameraSize, MoveTime, {});
  }
}

void AthleteUpgradePanel::ShowAthlete() {
  const auto athlete = Context::Services<Athlete>().Find(athId);
  if (!athlete) return;
  nameText->SetText(athlete->GetDisplayName());
  traitView->SetTrait(roster::TraitUtil::GetTrait(*athlete));
  detailPanel->Setup(athlete->BasicInfo);
}

void AthleteUpgradePanel::Reset() {
  Lock(false);
  selectList.clear();
  // Changes the toggle silently, because AutoToggleClick() would play a sound and choose partners
  // again.
  autoToggle->SetIsOnWithoutNotify(false);
  ShowPartners();
}

// Keeps the selected partners that are still available.
void AthleteUpgradePanel::ShowPartners() {
  const Athlete& roster = Context::Services<Athlete>();
  if (!roster.Find(athId)) return;
  std::erase_if(selectList, [&](std::int32_t id) { return !roster.Find(id) || !CanSelect(id); });
  SetAthleteList();
  // SetAthleteList() has just created new entries without marks, so the remaining selection is
  // marked again.
  for (const Entry& entry : sortList) {
    if (std::ranges::count(selectList, entry->Id) > 0) entry->SelectWithMask(true);
  }
  list->SetItems(sortList, true);
  noPartners->SetActive(sortList.empty());
  AfterSelectedChange();
}

void AthleteUpgradePanel::Lock(bool isLocked) {
  lockMask->SetActive(isLocked);
  upgradeBtn->SetInteractable(!isLocked);
}

bool AthleteUpgradePanel::IsAwaiting() { return Context::Services<Athlete>().StarUp.IsExpected(); }

// Athletes on duty at home or in the arena defence cannot be given away. They are still listed,
// and a tap on one explains this.
bool AthleteUpgradePanel::CanSelect(std::int32_t athleteId) {
  const Athlete& roster = Context::Services<Athlete>();
  return !roster.IsOnDuty(AthleteDuty::Home, athleteId) &&
         !roster.IsOnDuty(AthleteDuty::ArenaDefence, athleteId);
}

void AthleteUpgradePanel::ShowModel() {
  const auto stage = SubSceneAthlete::Instance();
  if (!stage) return;
  // An existing model is reused and turned into place during the camera's move, which takes the
  // same time. A new one gets its rotation immediately.
  if (stage->RunBases.empty()) {
    stage->CreateAthlete(
        athId, {0, 0, 0}, SubSceneAthlete::AnimalContentLocalPos,
        [](roster::SoldierRunBase& model) { model.GetTransform().SetLocalEuler(ModelRotation); });
  } else if (const auto model = stage->RunBases.front()) {
    model->GetTransform().SetLocalPosition({0, 0, 0});
    moveAnim = engine::Sequence(*this)
                   .Append(engine::Tween::LocalRotate(*model, ModelRotation, MoveTime))
                   .Join(engine::Tween::Scale(*model, 1, MoveTime));  // smaller in the details
  }
}

// Lists athletes of the same species first, because they contribute the most, and then the most
// common and weakest athletes.
void AthleteUpgradePanel::SetAthleteList() {
  struct Partner {
    // Compared from left to right: another species (0 or 1), rarity, number of the species, power.
    // So {0, 3, 1, 900} comes before {1, 1, 0, 300}, although the second is more common and
    // weaker.
    std::array<std::int32_t, 4> key;
    Entry entry;
  };
  const Athlete& roster = Context::Services<Athlete>();
  const auto own = roster.Find(athId);
  std::vector<Partner> partners;
  std::vector<Entry> busy;
  std::map<std::int32_t, std::int32_t> firstOfModel;
  for (const auto& [id, athlete] : roster.AthleteInfoDict) {
    if (id == athId) continue;
    const bool isBusy = !CanSelect(id);
    auto entry = std::make_shared<SelectAthleteControl>(id, isBusy, false);
    entry->Power = athlete->BasicInfo.CombatPower;
    if (isBusy) {
      entry->SelectType = SelectAthleteControl::NoIcon;
      entry->Home = roster.IsOnDuty(AthleteDuty::Home, id);
      busy.push_back(std::move(entry));
      continue;
    }
    const std::int32_t model = athlete->BasicInfo.ModelId;
    // Numbers the species in the order in which they are met, so that athletes of one species stay
    // together within a rarity. Species 7, 3, 7 get 0, 1, 0, because emplace() keeps an existing
    // number.
    const std::int32_t order =
        firstOfModel.emplace(model, static_cast<std::int32_t>(firstOfModel.size())).first->second;
    partners.push_back(
        {{!own || model != own->BasicInfo.ModelId,
          static_cast<std::int32_t>(ui::ResDisplayHandler::GetRarity(model)), order, entry->Power},
         std::move(entry)});
  }
  // The sort is stable, so athletes with equal keys keep the order of the dictionary.
  std::ranges::stable_sort(partners,
                           [](const Partner& a, const Partner& b) { return a.key < b.key; });
  sortList.clear();
  for (Partner& partner : partners) sortList.push_back(std::move(partner.entry));
  // Athletes on duty come last, whatever their species or power.
  sortList.insert(sortList.end(), busy.begin(), busy.end());
}

void AthleteUpgradePanel::TriggerTipGuide() {
  constexpr GuidePipelineType Guide = GuidePipelineType::AthleteStarUpgrade;
  auto* guide = Context::FindService<progression::GuideManager>();
  if (!guide || sortList.empty() || !guide->IsConditionMet(Guide, 1)) return;
  // The first row gets its guide marks and is redrawn before step 1 starts, because step 2 follows
  // directly from the callback.
  sortList.front()->GuideType = Guide;
  sortList.front()->GuideStep = 2;
  list->Refresh(*sortList.front());
  guide->Trigger(Guide, 1, [] {
    // Looks the service up again, because the callback runs later and the earlier pointer may no
    // longer be valid.
    if (auto* next = Context::FindService<progression::GuideManager>()) next->Trigger(Guide, 2);
  });
}

void AthleteUpgradePanel::ItemClick(SelectAthleteControl& entry) {
  if (!CanSelect(entry.Id)) {
    return TipsDialog::ShowDialog(Localise("tip_home_upstar_selected"));
  }
  Context::Services<Athlete>().RemoveNewAthlete(entry.Id);
  const auto chosen = std::ranges::find(selectList, entry.Id);
  if (chosen != selectList.end()) {
    selectList.erase(chosen);
    // Deselecting is possible at any chance, but nothing can be added at 100. Rate is the final
    // chance, not the animated number, so quick taps are judged correctly.
    entry.SelectWithMask(false);
  } else if (detailPanel->Rate < 100) {
    selectList.push_back(entry.Id);
    entry.SelectWithMask(true);
  }
  list->Refresh(entry);
  AfterSelectedChange();
}

void AthleteUpgradePanel::AfterSelectedChange() {
  upgradeBtn->SetFace(selectList.empty() ? "stone" : "sun");
  detailPanel->UpdateRate(selectList);
}

void AthleteUpgradePanel::AutoToggleClick(bool isOn) {
  AudioController::PlayShotWithLoad(AudioConstant::SfxConfirm);
  const Athlete& roster = Context::Services<Athlete>();
  selectList.clear();
  // Starts at 1 or more when switched on, so that a partner is chosen even if no points are
  // required. When switched off it is 0, and the loop only removes marks.
  std::int32_t missing = isOn ? std::max(detailPanel->RequirePoints, 1) : 0;
  for (const Entry& entry : sortList) {
    if (!CanSelect(entry->Id)) continue;
    const auto partner = roster.Find(entry->Id);
    // Takes partners in list order until the points are covered. With 100 required and partners
    // worth 60, 30, 30 and 30, the missing points go 100, 40, 10, -20, and the fourth stays
    // unselected.
    const bool isChosen = missing >= 1 && partner;
    if (isChosen) {
      missing -= detailPanel->GetPoints(*partner);
      selectList.push_back(entry->Id);
    }
    // Only rows whose mark changes are redrawn.
    if (entry->SelectMask == isChosen) continue;
    entry->SelectWithMask(isChosen);
    list->Refresh(*entry);
  }
  AfterSelectedChange();
}

void AthleteUpgradePanel::ToUpgradeClick() {
  if (Context::Services<Athlete>().StarUp.WarnIfUnderWay()) return;
  if (selectList.empty()) {
    AudioController::PlayShotWithLoad(AudioConstant::SfxFail);
    return TipsDialog::ShowDialog(Localise("tip_upgrade_select_animal"));
  }
  UpgradeTipCtx question;
  question.AthleteId = athId;
  question.Ratio = detailPanel->Rate;
  question.InHighRate = detailPanel->InHighRate;
  // At 100 percent the attempt cannot fail, so the question mentions no compensation.
  if (detailPanel->Rate < 100) question.Compensation = CalCompensationReward();
  question.PartnerCount = static_cast<int>(selectList.size());
  // The question may still be open when the panel is gone, so the callback holds a reference that
  // it can check.
  question.OnConfirm = [panel = engine::Ref(this)] {
    if (panel) panel->RequestUpgrade();
  };
  core::Open<AthleteUpgradeTipDialog>(std::move(question));
}

void AthleteUpgradePanel::RequestUpgrade() {
  Athlete& roster = Context::Services<Athlete>();
  const auto athlete = roster.Find(athId);
  if (!athlete || selectList.empty()) return;  // the athletes have left in the meantime
  const roster::AthleteBasicInfo& basic = athlete->BasicInfo;
  const bool isGiven = roster.StarUp.Give(
      *this,
      {athId, selectList, basic.Star, basic.CombatPower, basic.PowerLv, CalCompensationReward()},
      [&] { return roster.UpgradeAthleteStar(athId, selectList); }, [this] { Lock(false); });
  // Locks only if the request went out. A later failure unlocks through the callback above, and an
  // answer through Reset().
  if (isGiven) Lock(true);
}

// Only counts the first type of item, because there is only room for one.
core::RewardData AthleteUpgradePanel::CalCompensationReward() const {
  core::RewardData total;
  for (const std::int32_t id : selectList) {
    const auto partner = Context::Services<Athlete>().Find(id);
    if (!partner) continue;
    for (const core::RewardData& part : roster::AthleteUtils::GetCompensation(*partner)) {
      // An id of 0 means that no type has been chosen yet. Parts of 5 of item 11, 2 of item 12 and
      // 3 of item 11 give 8 of item 11.
      if (total.ItemId == 0) total.ItemId = part.ItemId;
      if (total.ItemId == part.ItemId) total.ItemCnt += part.ItemCnt;
    }
  }
  return total;
}

void AthleteUpgradeDialog::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&AthleteUpgradeDialog::OnUpgradeStar>(this));
  Context::Services<Athlete>().Listener.AthleteDeleted +=
      engine::Bind<&AthleteUpgradeDialog::OnDeleted>(this);
}

void AthleteUpgradeDialog::OnDeleted(std::int32_t athleteId) {
  if (athleteId != dialogContext.ShowId) return;
  // Closes the question first, because its confirmation would concern an athlete that no longer
  // exists.
  if (auto* const question = core::FindOpen<AthleteUpgradeTipDialog>()) question->Close();
  Close();
}

void AthleteUpgradeDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::AnimalUpgradeStar);
  if (const auto subScenes = SubSceneManager::Instance())
    subScenes->ActivateScene(SubSceneType::Athlete);
  // Comes after the scene is activated, because SetUp() skips the model and the camera move if
  // there is no athlete stage.
  panel->SetUp(dialogContext);
}

void AthleteUpgradeDialog::OnUpgradeStar(const pb::AthleteUpgradeStarResp& resp) {
  AthleteUpgradeResCtx result;
  result.AthleteId = resp.athleteid();
  result.Resp = resp;
  const bool isLate = resp.athleteid() != dialogContext.ShowId;  // for an athlete shown earlier
  // An answer for an earlier athlete must not clear the selection made for the current one, but
  // its result is still shown.
  if (!isLate) panel->Reset();
  // After a success, closing the result also closes this dialog. After a failure it stays open, so
  // that the player can choose partners again.
  if (resp.upgradestarres() && !isLate) {
    result.OnClose = [dialog = engine::Ref(this)] {
      if (dialog) dialog->Close();
    };
  }
  core::Open<AthleteUpgradeResDialog>(std::move(result), core::DialogShowOption::kStack);
}

void AthleteUpgradeDialog::OnClosed() {
  if (const auto stage = SubSceneAthlete::Instance()) {
    const engine::Vector3& place = dialogContext.CameraPos;
    // Returns the camera to the height of 2.5 above the place from the context, before the scene
    // is deactivated.
    stage->SetCameraPos({place.x, 2.5f, place.z}, dialogContext.CameraRotation, CameraSize);
  }
  if (const auto subScenes = SubSceneManager::Instance()) {
    subScenes->DeactivateScene(SubSceneType::Athlete);
  }
}

}  // namespace racer::athletes
