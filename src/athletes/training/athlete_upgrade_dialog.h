/*
 * Declares the screen where partner athletes are picked and spent on a star, split into a dialog
 * and the panel inside it. AthleteUpgradeDialog takes the AthUpgradeCtx and has the handlers for
 * the server's answer and for deleted athletes, while AthleteUpgradePanel keeps the selection and
 * has the method that sends the request. The two meet in IsAwaiting, which the dialog asks before
 * it lets itself be closed.
 */
#pragma once

#include <memory>
#include <vector>

#include "athletes/training/training_screens.h"
#include "athletes/widgets/select_athlete_control.h"
#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"

namespace racer::roster {
class SoldierRunBase;
}  // namespace racer::roster
namespace racer::engine {
class Text;
class Toggle;
}  // namespace racer::engine
namespace racer::ui {
class AnimatedButton;
}

namespace racer::athletes {

class AthleteSelectPanelOsa;
class AthleteUpgradeDetailPanel;
class TraitViewUGUI;

// Lets the player select partners, and shows the resulting chance.
class AthleteUpgradePanel : public engine::Component {
 public:
  void SetUp(const AthUpgradeCtx& ctx);
  // Clears the selection after an attempt.
  void Reset();
  // Static, so the answer is the same whichever panel is asked.
  static bool IsAwaiting();

  void AutoToggleClick(bool isOn);
  void ToUpgradeClick();
  void ItemClick(SelectAthleteControl& entry);
  // A tween still running must not go on moving objects after the panel is gone.
  void OnDestroyed() override { moveAnim.Kill(); }

 private:
  using Entry = std::shared_ptr<SelectAthleteControl>;
  static bool CanSelect(std::int32_t athleteId);

  void ShowModel();
  void SetAthleteList();
  void TriggerTipGuide();
  void AfterSelectedChange();
  void ShowAthlete();
  void ShowPartners();
  void Lock(bool isLocked);
  void RequestUpgrade();
  core::RewardData CalCompensationReward() const;

  engine::Ref<engine::Toggle> autoToggle;
  engine::Ref<engine::Text> nameText;
  engine::Ref<TraitViewUGUI> traitView;
  engine::Ref<AthleteUpgradeDetailPanel> detailPanel;
  engine::Ref<ui::AnimatedButton> upgradeBtn;
  engine::Ref<AthleteSelectPanelOsa> list;  // of the partners
  engine::Ref<engine::SceneObject> lockMask, noPartners;

  std::int32_t athId = 0;
  std::vector<std::int32_t> selectList;  // in order of selection
  // Shared pointers keep an entry alive for as long as another holder still uses it.
  std::vector<Entry> sortList;
  engine::Tween moveAnim;
  core::AutoRefresh refresh;

  // Boost.Describe takes the bases, then the public, protected and private members, so renaming a
  // listed member or changing its access means editing this list too. Working state such as athId
  // and selectList is left out.
  BOOST_DESCRIBE_CLASS(AthleteUpgradePanel, (Component), (AutoToggleClick, ToUpgradeClick), (),
                       (autoToggle, nameText, traitView, detailPanel, upgradeBtn, list, lockMask,
                        noPartners))
};

class AthleteUpgradeDialog : public core::Dialog<AthUpgradeCtx> {
 public:
  void Show() override;
  // False during an attempt, because the dialog must be open when the result arrives.
  bool Closable() const override { return !panel->IsAwaiting(); }
  void OnCreated() override;

 private:
  void OnClosed() override;
  void OnUpgradeStar(const pb::AthleteUpgradeStarResp& resp);
  void OnDeleted(std::int32_t athleteId);

  engine::Ref<AthleteUpgradePanel> panel;

  BOOST_DESCRIBE_CLASS(AthleteUpgradeDialog, (Dialog<AthUpgradeCtx>), (), (), (panel))
};

}  // namespace racer::athletes
