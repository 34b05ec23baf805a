#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "modes/arena/arena_screens.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::economy {
class BoxRewardItem;
}
namespace racer::engine {
class Text;
}
namespace racer::social {
class UserHeadFrame;
}

namespace racer::modes {

class ArenaStageItem;

// The stages of the arena, one per page, with their scores and their season rewards.
class ArenaStageRewardInfoDialog : public core::Dialog<> {
 public:
  void Show() override;
  void OnChangeStage(int offset);

 private:
  void Setup();
  void ShowRewards(std::int32_t score);
  static void ShowBubbleTip(economy::BoxRewardItem& cell);

  engine::Ref<social::UserHeadFrame> userHeadFrame;
  engine::Ref<engine::SceneObject> ownMark;  // marks the player's own stage
  engine::Ref<ArenaStageItem> arenaStageItem;
  // The parent of the rewards, and the BoxRewardItem that is copied for each.
  engine::Ref<engine::SceneObject> rewardDisplayContent, rewardPrefab;
  engine::Ref<engine::Text> stageNameText, stageScoreRangeText;
  engine::Ref<engine::SceneObject> preStageBtnObj, nextStageBtnObj;
  std::optional<ui::InstantiatePool<economy::BoxRewardItem>> rewardDisplayItemPool;
  int currentIndex = 0;
  std::int32_t userStage = 0;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(ArenaStageRewardInfoDialog, (Dialog<>), (OnChangeStage), (),
                       (userHeadFrame, ownMark, arenaStageItem, rewardDisplayContent, rewardPrefab,
                        stageNameText, stageScoreRangeText, preStageBtnObj, nextStageBtnObj))
};

}  // namespace racer::modes
