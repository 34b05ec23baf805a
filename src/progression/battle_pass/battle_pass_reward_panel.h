#pragma once

#include "engine/task/task.h"
#include "engine/widgets/list_view.h"
#include "progression/battle_pass/bp_tier_reward.h"

namespace racer::progression {

// The list of the pass's tiers, with the extra rewards at the end and a button that scrolls to the
// next top reward.
class BattlePassRewardPanel : public engine::Component {
 public:
  // Starts at the tier that the player has reached.
  void Setup(const BpViewModel& pass);
  // Starts at an earlier tier and animates each tier gained since then. `onDone` runs at the end.
  void SetupAnimated(const BpViewModel& pass, std::int32_t displayedLv, float delay,
                     std::function<void()> onDone);
  void Refresh(const BpViewModel& pass);

  void OnScroll();
  void OnJumpClick();

 private:
  void Fill(const BpViewModel& pass, int row, float place, float point);
  int PickTemplate(int item) { return item < viewModel.GetTierCount() ? 0 : 1; }
  float GetLength(int item);
  void ShowRow(engine::SceneObject& row, int item);
  void OnItemClick(const TierRewards& tier, BPType type);
  BpTierReward* FindTier(int item) const;
  void OnEnabled() override;
  engine::Task<> PlayLevelUp(int first, int last, float delay);

  engine::Ref<engine::ListView> list;
  engine::Ref<engine::CanvasGroup> jumpButton;
  engine::Ref<engine::RectTransform> jumpBody;
  engine::Ref<engine::Image> arrowButtonImage;
  BpViewModel viewModel;
  bool isAnimating = false;
  std::function<void()> onLevelUpDone;
  int currentIndex = -1;  // the tier to which the button scrolls
  engine::Tween buttonMoveTween;

  BOOST_DESCRIBE_CLASS(BattlePassRewardPanel, (Component), (OnScroll, OnJumpClick), (),
                       (list, jumpButton, jumpBody, arrowButtonImage))
};

}  // namespace racer::progression
