/*
 * Shows one arena stage at a time, with its name, score range, badge and season rewards. Setup
 * finds the player's own stage and OnChangeStage draws a page, also when the page stays the same.
 * Setup runs on opening and again for arena updates, so both paths must leave currentIndex inside
 * the stage table.
 */
#include "modes/arena/arena_stage_reward_info_dialog.h"

#include "core/services/context.h"
#include "economy/resources/box_reward_item.h"
#include "economy/resources/source_manager.h"
#include "engine/text/text.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_stage_item.h"
#include "modes/arena/arena_util.h"
#include "progression/stages/stage_handler.h"
#include "social/profile/user_head_frame.h"
#include "social/user/user_db.h"

namespace racer::modes {

RACER_COMPONENT(ArenaStageRewardInfoDialog);

void ArenaStageRewardInfoDialog::Show() {
  Dialog::Show();
  Setup();
  refresh.Follow<EventArenaUpdate>(*this, [this] { Setup(); });
}

void ArenaStageRewardInfoDialog::Setup() {
  if (const auto self = social::UserDB::GetSelfUserInfo()) userHeadFrame->Setup(*self);
  const auto& stages = ArenaUtil::CfgBundle().Stage;
  const net::ArenaStageCfg* own =
      ArenaUtil::GetStageByScore(core::Context::Services<ArenaManager>().ArenaData.Score);
  const std::int32_t stage = own ? own->Stage : 0;
  // Stores the new stage and compares the old one. The page jumps to the player's stage only when
  // that has changed, so an update doesn't disturb somebody who is browsing. 0 stands for no
  // stage.
  if (std::exchange(userStage, stage) != stage) {
    // The row points into this same vector, so the pointer difference is its index.
    currentIndex = own ? static_cast<int>(own - stages.data()) : 0;
  }
  // Offset 0 redraws the current page. An empty table would make OnChangeStage divide by zero.
  if (!stages.empty()) OnChangeStage(0);
}

void ArenaStageRewardInfoDialog::OnChangeStage(int offset) {
  const auto& stages = ArenaUtil::CfgBundle().Stage;
  const int count = static_cast<int>(stages.size());
  // Adding count keeps the sum from going negative: with 5 stages, index 0 and offset -1 give 4.
  currentIndex = (currentIndex + offset + count) % count;
  const net::ArenaStageCfg& stage = stages[currentIndex];
  ownMark->SetActive(stage.Stage == userStage);
  stageNameText->SetText(progression::StageDisplayHandler::GetStageName(stage));
  stageScoreRangeText->SetText(stage.End == -1 ? fmt::format("{}+", stage.Start)
                                               : fmt::format("{}-{}", stage.Start, stage.End));
  arenaStageItem->SetStageIcon(stage);
  // The stage's lowest score selects the reward row for the whole page.
  ShowRewards(stage.Start);
  preStageBtnObj->SetActive(currentIndex != 0);
  nextStageBtnObj->SetActive(currentIndex != count - 1);
}

void ArenaStageRewardInfoDialog::ShowRewards(std::int32_t score) {
  const std::vector<core::RewardData> rewards = ArenaUtil::GetSeasonReward(score);
  // The pool is created on first use and then kept, so later pages go through the same one.
  if (!rewardDisplayItemPool)
    rewardDisplayItemPool.emplace(rewardPrefab->GetComponent<economy::BoxRewardItem>());
  const auto cells = rewardDisplayItemPool->InstantiateAll(static_cast<int>(rewards.size()),
                                                           *rewardDisplayContent);
  for (std::size_t i = 0; i < cells.size(); ++i) cells[i]->Setup(rewards[i], &ShowBubbleTip);
}

void ArenaStageRewardInfoDialog::ShowBubbleTip(economy::BoxRewardItem& cell) {
  economy::ResSourceHandler::ShowResourceTip(cell.GetRewardData(), cell.GetTransform(), {0, 1.5f});
}

}  // namespace racer::modes
