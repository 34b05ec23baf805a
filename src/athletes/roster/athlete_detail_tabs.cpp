/*
 * Implements the tabs of the athlete details: stats and training, career, and wardrobe. The dialog
 * calls Setup on each tab, which stores the callbacks, hides the tab and passes it the athlete.
 * OnTabShow, ReadyTabHide and OnTabHide then accompany the slides. Tabs ask vm.AthInfo for the
 * athlete whenever they need it, and it can be null once the athlete has left. The first tab also
 * scrolls sideways between two pages and snaps to one of them.
 */
#include "athletes/roster/athlete_detail_tabs.h"

#include "athletes/badges/athlete_badge_panel.h"
#include "athletes/dress_up/dress_up_panel.h"
#include "athletes/roster/athlete_career_mgr.h"
#include "athletes/roster/athlete_skill_panel.h"
#include "athletes/training/athlete_training.h"
#include "athletes/training/training_screens.h"
#include "athletes/widgets/athlete_power_panel.h"
#include "core/dialog/tips_dialog.h"
#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/input/input.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/widgets/scroll_view.h"
#include "net/analytics/page_open_report.h"
#include "net/config/boot_config_manager.h"
#include "progression/guide/guide_manager.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"
#include "ui/widgets/animated_button.h"
#include "ui/widgets/canvas_group_fade.h"

namespace racer::athletes {

using core::Context;
using core::TipsDialog;
using engine::Ease;
using engine::Localise;
using engine::Tween;
using net::GuidePipelineType;
using net::PageOpenEvent;
using net::PageOpenReport;

RACER_COMPONENT(AthDetailTabBtn);
RACER_COMPONENT(AthDetailAttrTab);
RACER_COMPONENT(AthDetailCareerItem);
RACER_COMPONENT(AthDetailCareerTab);
RACER_COMPONENT(AthDetailSkinTab);

void AthDetailTab::Setup(const AthDetailTabVm& value) {
  vm = value;
  ReadyTabHide();
  GetObject().SetActive(false);
  // The tab is filled in while it is still hidden, so its content is ready when it slides in.
  if (const auto athlete = vm.AthInfo()) ShowAthlete(*athlete);
}

void AthDetailTab::OnTabShow() {
  if (headPanel) headPanel->SetActive(true);
  GetObject().SetActive(true);
}

void AthDetailTab::ReadyTabHide() {
  if (headPanel) headPanel->SetActive(false);
}

void AthDetailTabBtn::SetSelected(bool isSelected) {
  constexpr float FadeTime = 0.2f;
  ui::SetCanvasGroupActiveAnim(*selectedGroup, isSelected, FadeTime, Ease::Linear);
  ui::SetCanvasGroupActiveAnim(*unSelectedGroup, !isSelected, FadeTime, Ease::Linear);
}

// The layout places the first page, and all scroll positions are measured from there. It is
// therefore read once, before anything has scrolled.
void AthDetailAttrTab::OnCreated() { firstPageX = scrollContent->GetAnchoredPosition().x; }

void AthDetailAttrTab::Setup(const AthDetailTabVm& value) {
  // Comes before the base class's Setup, because that calls ShowAthlete, which already uses
  // training. The callbacks read vm only when they run, after it has been stored.
  training->Setup(
      {.Lock = value.PanelLock,
       .Celebrate =
           [this] {
             powerPanel->PlayLevelUp();
             vm.OnAthLvUp();
           },
       .ShowPower = [this](float speed, bool complete) { ShowPower(speed, complete); }});
  AthDetailTab::Setup(value);
  // A movement left over from the previous athlete would pull the content away from the first page
  // again.
  scrollAim.Kill();
  scrollContent->SetAnchoredX(firstPageX);
  ShowPage(0);
}

void AthDetailAttrTab::ShowAthlete(const roster::AthleteInfo& athlete) {
  training->Show(athlete.Id);
  powerPanel->ShowAthlete(athlete.Id, AthletePowerPanel::Plain, true, 1, true);
  skillPanel->Setup(athlete);
  skillCard->Setup(athlete);
  badgePanel->Setup(athlete.Id);
  // At the highest star, ToStarUpgrade answers with a tip instead of opening the upgrade.
  starUpgradeBtn->SetFace(roster::AthleteUtils::ReachMaxStar(athlete) ? "stone" : "grape");
  ShowLevel(athlete);
}

bool AthDetailAttrTab::IsBusy() const { return training->IsBusy(); }
bool AthDetailAttrTab::HoldsFinger() const { return training->IsPressed(); }

void AthDetailAttrTab::OnTabShow() {
  AthDetailTab::OnTabShow();
  PageOpenReport::Report(PageOpenEvent::AnimalDetailAttr);
  // The guide is about two of a kind, so it waits for an athlete that has such a partner.
  auto* const guide = Context::FindService<progression::GuideManager>();
  const auto athlete = vm.AthInfo();
  if (guide && athlete &&
      Context::Services<roster::Athlete>().UpgradableBySameAnimal(athlete->Id)) {
    guide->Trigger(GuidePipelineType::AthleteStar, 1);
  }
}

void AthDetailAttrTab::ShowLevel(const roster::AthleteInfo& athlete) {
  levelText->SetText(Localise("ui_level_of", athlete.Lv, net::BootConfigManager::Animal->MaxLevel));
}

// Lets training update the level and the power itself, since the dialog's own updates wait while
// training is busy.
void AthDetailAttrTab::ShowPower(float speed, bool complete) {
  const auto athlete = vm.AthInfo();
  if (!athlete) return;
  ShowLevel(*athlete);
  powerPanel->ShowAthlete(athlete->Id, AthletePowerPanel::Plain, false, speed, complete);
}

void AthDetailAttrTab::ToStarUpgrade() {
  const auto athlete = vm.AthInfo();
  if (!athlete) return;
  if (roster::AthleteUtils::ReachMaxStar(*athlete)) {
    return TipsDialog::ShowDialog(Localise("tip_guide_upgrade_max"));
  }
  AthUpgradeCtx context;
  context.ShowId = athlete->Id;
  vm.PanelHide(true);
  // Takes its own copy of the callback, so it does not depend on this tab still existing. Showing
  // the dialog again also sets up the stage and the tabs anew.
  context.onCloseAction = [show = vm.PanelHide] { show(false); };
  context.CameraPos = {-0.5f, 2, 21};
  context.CameraRotation = {8.9f, 180, 0};
  core::Open<AthleteUpgradeDialog>(std::move(context));
}

// The content holds two pages side by side.
float AthDetailAttrTab::GetPageWidth() const { return scrollContent->GetWidth() / 2; }

// The scroll position from the first page (0) to the second (1), without overscrolling.
float AthDetailAttrTab::GetPlace() const {
  // The content moves left towards the second page, so its x falls while way grows. With pages
  // 1000 wide, moving it 250 to the left gives 0.25, and pulling it 50 too far to the right gives
  // -0.05, which is clamped to 0.
  const float way = firstPageX - scrollContent->GetAnchoredPosition().x;
  return std::clamp(way / GetPageWidth(), 0.0f, 1.0f);
}

void AthDetailAttrTab::OnUpdate() {
  if (engine::Input::WasPressed()) {
    // A new touch takes over from a running or waiting snap.
    scrollAim.Kill();
    pressedPlace = GetPlace();
  }
  if (!engine::Input::WasReleased()) return;
  // The content may coast for a moment before it snaps. Unscaled time keeps this going while the
  // game is slowed or paused.
  scrollAim =
      engine::Sequence(*this).SetUnscaled().AppendInterval(0.1f).OnComplete([this] { SnapPage(); });
}

// Swiping a fifth of the way is enough to turn the page.
void AthDetailAttrTab::SnapPage() {
  const bool wasOnFirst = pressedPlace <= 0.5f;
  const float moved = GetPlace() - pressedPlace;
  const bool hasTurned = (wasOnFirst ? moved : -moved) > 0.2f;
  // Turning flips the page. From the first page, a move from 0 to 0.25 exceeds 0.2, so both values
  // are true and page 1 follows. From the second, a move from 1 to 0.9 is too short, so both are
  // false and it stays on page 1.
  ScrollTo(wasOnFirst != hasTurned ? 0 : 1);
}

void AthDetailAttrTab::ScrollTo(int page) {
  // Ends the coasting, which would compete with the tween for the content's position.
  scrollRect->StopMovement();
  ShowPage(page);
  scrollAim = Tween::AnchoredMoveX(*scrollContent,
                                   firstPageX - static_cast<float>(page) * GetPageWidth(), 0.2f)
                  .SetEase(Ease::OutCubic);
}

// Changes only the bottom part and the points. The callers move the content.
void AthDetailAttrTab::ShowPage(int page) {
  attrBottom->SetActive(page == 0);
  for (int i = 0; i < std::ssize(selectPoints); ++i) {
    const std::size_t look = i == page ? 0 : 1;
    selectPoints[i]->GetTransform().SetLocalScale(selectPointSize.at(look));
    selectPoints[i]->SetColor(selectPointColor.at(look));
  }
}

void AthDetailCareerItem::SetTitle(const std::string& inTitle) { title->SetText(inTitle); }

void AthDetailCareerItem::SetUp(float inInfo, ShowType showType) {
  // Indexed by ShowType, so the order has to match that enum.
  constexpr std::array units{"", "m/s", "%"};
  info->SetText(inInfo == 0 ? "--" : engine::Format("{0}{1}", inInfo, units.at(showType)));
}

void AthDetailCareerItem::SetTimeShow(std::int64_t seconds) {
  info->SetText(core::TimeKit::TimeFormationInYearMonthDay(static_cast<std::int32_t>(seconds)));
}

void AthDetailCareerTab::ShowAthlete(const roster::AthleteInfo& athlete) {
  // Has to come first, because the rows do not exist before the first call. The indices below
  // follow the order of the titles in MakeItems.
  MakeItems();
  const auto career = Context::Services<AthleteCareerMgr>().GetAthCareer(athlete.Id);
  using Item = AthDetailCareerItem;
  const auto toFloat = [](std::int32_t number) { return static_cast<float>(number); };
  // The pace arrives in hundredths: 1234 is shown as 12.34 m/s.
  items[0]->SetUp(toFloat(career.bestpace()) / 100, Item::Pace);
  items[1]->SetUp(toFloat(career.championcnt()), Item::Number);
  items[2]->SetUp(toFloat(career.winningrate()), Item::Percent);
  items[3]->SetTimeShow(athlete.BasicInfo.RegisterTime);
  items[4]->SetUp(toFloat(career.averagepace()) / 100, Item::Pace);
  // Counts the levels gained since the first: level 23 gives 22, and level 1 gives 0, shown as
  // "--".
  items[5]->SetUp(toFloat(athlete.Lv - 1), Item::Number);
  items[6]->SetUp(toFloat(career.totalbattlecnt()), Item::Number);
}

// Creates the rows, of which the first three are highlighted.
void AthDetailCareerTab::MakeItems() {
  constexpr std::array titles{"label_career_bestpace", "label_career_champ",
                              "label_career_winrate",  "label_career_owntime",
                              "label_career_avgpace",  "label_career_train",
                              "label_career_totalgame"};
  // Every update of the tab passes through here, but the rows are made only once and then reused.
  if (!items.empty()) return;
  for (const char* title : titles) {
    // The size is read before the new row is added, so rows 0 to 2 go to scoreParent and the rest
    // to careerParent.
    engine::SceneObject& parent = items.size() < 3 ? *scoreParent : *careerParent;
    items.emplace_back(&engine::Instantiate(*item, &parent));
    items.back()->GetObject().SetActive(true);
    items.back()->SetTitle(Localise(title));
  }
}

void AthDetailCareerTab::OnTabShow() {
  AthDetailTab::OnTabShow();
  PageOpenReport::Report(PageOpenEvent::AnimalDetailCareer);
}

void AthDetailSkinTab::OnTabShow() {
  AthDetailTab::OnTabShow();
  // Done at each showing, also after a step to another athlete, because ShowAthlete does nothing
  // on this tab.
  dressUpPanel->Setup({vm});
  PageOpenReport::Report(PageOpenEvent::AnimalDetailCustomization);
}

void AthDetailSkinTab::OnModel() { dressUpPanel->TurnModel(); }

void AthDetailSkinTab::OnTabHide() {
  // Called once the tab has slid out, so the wardrobe stays complete while it is still visible.
  dressUpPanel->Close();
  AthDetailTab::OnTabHide();
}

}  // namespace racer::athletes
