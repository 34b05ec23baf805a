/*
 * Fills the list of won rewards and lets its cells pop up one after another, followed by the
 * confirm button. Show() creates a cell per reward, and each cell's click leads to OnCellClick(),
 * which opens the trait panel or falls back to the cell's own tip. Opening and closing are
 * announced on the event bus, and closing also triggers the rewards still queued.
 */
#include "economy/resources/reward_list_dialog.h"

#include "core/events/event_bus.h"
#include "economy/resources/res_anim_handler.h"
#include "economy/resources/reward_widgets.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "roster/athletes/athlete_info.h"
#include "roster/athletes/trait_util.h"

namespace racer::economy {

using core::RewardData;
using engine::Tween;

RACER_COMPONENT(RewardListDialog);

namespace {

constexpr float PopSeconds = 0.2f;

void PopUp(engine::SceneObject& object, float delay) {
  // Hidden at scale 0 right away; otherwise the object would stand there in full size until its
  // delay is over.
  object.GetTransform().SetLocalScale(0);
  Tween::Scale(object, 1, PopSeconds).SetDelay(delay);
}

}  // namespace

void RewardListDialog::Show() {
  Dialog::Show();
  title->SetText(dialogContext.Title);
  OnCloseTrait();
  int index = 0;
  for (const RewardData& reward : dialogContext.RewardDataList) AddCell(reward, index++);
  // The index is now the number of rewards. Three rewards let the button start at 0.6 seconds,
  // when the last cell is done; from nine on it starts at 1.8 seconds and no longer waits for all
  // cells.
  PopUp(*confirmBtn, PopSeconds * static_cast<float>(std::min(index, 9)));
  core::Bus().Publish(EventShowRewardList{false});
}

void RewardListDialog::AddCell(const RewardData& reward, int index) {
  engine::SceneObject& object = engine::Instantiate(*rewardPrefab, rewardParent.Get());
  const auto athlete = roster::AthleteInfoExt::ToAthlete(reward);
  const bool isAthlete = reward.GetMainType() == core::ResMainType::Athlete;
  RewardData shown = reward;
  // The cell pictures an athlete by the item id of its model, not by the id in the reward.
  if (isAthlete) shown.ItemId = athlete->BasicInfo.ModelId;
  object.Require<ResCardTraitRarity>().Setup(isAthlete ? roster::TraitUtil::GetTrait(*athlete).first
                                                       : 0);
  auto& cell = object.Require<RewardDisplayItem>();
  cell.Setup(shown);
  // Captures the original reward by value, not `shown`, because the trait is looked up from the
  // athlete's own id.
  cell.OnClickAction = [this, &cell, reward] { OnCellClick(cell, reward); };
  constexpr int Visible = 16;  // later cells are below the visible part
  // Cell 3 starts at 0.6 seconds. Cells from 16 on all start at 3.2 seconds, so a long list
  // doesn't add to the wait.
  PopUp(object, PopSeconds * static_cast<float>(std::min(index, Visible)));
}

void RewardListDialog::OnCellClick(RewardDisplayItem& cell, const RewardData& reward) {
  const auto [trait, lv] = roster::TraitUtil::GetTrait(*roster::AthleteInfoExt::ToAthlete(reward));
  if (trait == 0) return cell.ShowBubbleTip();
  traitBg->SetActive(true);
  traitTipsPanel->SetActive(true);
  traitName->SetText(ui::ResDisplayHandler::GetNameText(trait));
  traitDesc->SetText(
      roster::TraitUtil::GetTraitRarityDesc(ui::ResDisplayHandler::GetRarity(trait)) + "\n" +
      roster::TraitUtil::GetTraitDesc(trait, lv));
}

void RewardListDialog::OnCloseTrait() {
  traitBg->SetActive(false);
  traitTipsPanel->SetActive(false);
}

void RewardListDialog::OnClosed() {
  // Published before the queue goes on: if that opens another list, its false has to come after
  // this true, or listeners would take the new list for closed.
  core::Bus().Publish(EventShowRewardList{true});
  ResAnimHandler::ShowQueuedRewards();
}

}  // namespace racer::economy
