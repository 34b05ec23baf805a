/*
 * Declares the dialog that lists won rewards, with a trait panel on top of it that acts as its
 * popup. The dialog and the panel close separately: Close() ends the dialog, while ClosePopup()
 * hides just the panel.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "economy/resources/resources_screens.h"
#include "engine/ui/popup.h"

namespace racer::engine {
class Text;
}

namespace racer::economy {

class RewardDisplayItem;

class RewardListDialog : public core::Dialog<RewardListCtx>, public engine::Popup {
 public:
  void OnClosed() override;
  void Show() override;
  void OnConfirmClick() { Close(); }
  void OnCloseTrait();
  // There is no separate flag: the state of traitBg decides, so whatever shows or hides the panel
  // must switch traitBg too.
  bool IsPopupOpen() const override { return traitBg->IsActive(); }
  void ClosePopup() override { OnCloseTrait(); }

 private:
  // The index sets only the delay of the pop-up, counted from 0 in the order of the rewards.
  void AddCell(const core::RewardData& reward, int index);
  // Shows an athlete's trait, or the name of any other item.
  void OnCellClick(RewardDisplayItem& cell, const core::RewardData& reward);

  engine::Ref<engine::SceneObject> rewardPrefab;  // a RewardDisplayItem
  engine::Ref<engine::SceneObject> rewardParent, confirmBtn;
  engine::Ref<engine::Text> title;
  // Switched on and off together.
  engine::Ref<engine::SceneObject> traitBg, traitTipsPanel;
  engine::Ref<engine::Text> traitName, traitDesc;

  BOOST_DESCRIBE_CLASS(RewardListDialog, (Dialog<RewardListCtx>), (OnConfirmClick, OnCloseTrait),
                       (),
                       (rewardPrefab, rewardParent, confirmBtn, title, traitBg, traitTipsPanel,
                        traitName, traitDesc))
};

}  // namespace racer::economy
