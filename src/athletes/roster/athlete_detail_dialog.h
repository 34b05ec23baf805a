/*
 * Declares the dialog that shows one athlete on the stage, steps to others and changes tabs by
 * button or swipe. LoseFocus and RestoreFocus enclose the time in which another screen is on top
 * and may take over the stage. The fields up to tabChangeDistance are described for reflection,
 * while those from curIndex on hold the state of the open dialog.
 */
#pragma once

#include "athletes/roster/athlete_detail_tabs.h"
#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "roster/model/big_animal_data.h"

namespace racer::engine {
class ParticleSystem;
}

namespace racer::athletes {

class AthleteInfoPanel;
class DressUpRedDot;
class TraitViewUGUI;

// Shows all details of an athlete, with its 3D model.
class AthleteDetailDialog : public core::Dialog<AthleteDetailDialogCtx> {
 public:
  void Show() override;

  void LeftNextCLick() { Step(-1); }
  void RightNextCLick() { Step(1); }
  void OnTabClick(AthDetailTabType tabType);
  // Called when the touch scrolls something else, so it is not a swipe.
  void BreakHoverDrag(engine::Vector2) { couldHoverDrag = false; }

  // Without focus, OnUpdate starts no swipe and DelResp leaves the closing to ReturnToStage.
  void LoseFocus() override { hasFocus = false; }
  void RestoreFocus() override;
  void OnCreated() override;
  void OnUpdate() override;
  void OnDestroyed() override { tabChangeAnim.Kill(); }

 private:
  void OnClosed() override;
  std::shared_ptr<roster::AthleteInfo> GetAthlete() const;
  void PanelHide(bool hide);
  void EnterStage();
  void ShowAnimal(std::int32_t athleteId);
  void ShowHeader(const roster::AthleteInfo& athlete);
  void ShowChanges();
  void ShowSwitch();
  void RestoreOwnClothes();
  void OnModel(roster::SoldierRunBase& model);
  // Static and given a Ref, so that it can notice after its wait that the dialog has gone.
  static engine::Task<> ReturnToStage(engine::Ref<AthleteDetailDialog> dialog);
  void InitTab();
  AthDetailTab* FindTab(AthDetailTabType tabType) const;
  AthDetailTabBtn* FindTabBtn(AthDetailTabType tabType) const;
  void TabChangeAnim(AthDetailTab& toShow, AthDetailTab* toHide);
  void Step(int direction);
  void DelResp(std::int32_t athleteId);

  engine::Ref<engine::SceneObject> frameContent, animalSwitch, lockMask;
  engine::Ref<AthleteInfoPanel> infoPanel;
  engine::Ref<TraitViewUGUI> traitViewUGUI;
  std::vector<engine::Ref<AthDetailTabBtn>> tabBtnList;
  std::vector<engine::Ref<AthDetailTab>> tabList;
  engine::Ref<DressUpRedDot> skinRedDot;
  engine::Ref<engine::ParticleSystem> levelUp;  // effect around an athlete
  float tabChangeDistance = 160;                // pixels

  // Position in dialogContext.AthleteList, or -1 if the athlete is not in it.
  int curIndex = -1;
  AthDetailTabVm tabVm;
  AthDetailTabType selectTab = AthDetailTabType::None;
  float hoverDragPosY = 0;
  bool couldHoverDrag = false, hasFocus = true;
  // Set by OnModel and reset by ShowAnimal, so it is null while a model loads.
  engine::Ref<roster::SoldierRunBase> runBase;
  bool isOnStage = false;  // false while the model is loading
  // What the model wears, which differs from the athlete's own clothes while the player tries
  // something on.
  roster::BigAnimalData animalData;
  // Number of the latest load. Models from earlier loads are discarded.
  std::uint32_t modelLoads = 0;
  engine::Tween tabChangeAnim;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(AthleteDetailDialog, (Dialog<AthleteDetailDialogCtx>),
                       (LeftNextCLick, RightNextCLick, OnTabClick, BreakHoverDrag), (),
                       (frameContent, animalSwitch, lockMask, infoPanel, traitViewUGUI, tabBtnList,
                        tabList, skinRedDot, levelUp, tabChangeDistance))
};

}  // namespace racer::athletes
