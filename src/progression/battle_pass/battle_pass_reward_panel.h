#pragma once

#include "engine/task/task.h"
#include "engine/widgets/list_view.h"
#include "progression/battle_pass/bp_tier_reward.h"

namespace racer::progression {

// The steps of the pass as a list, with the gifts beyond them at its end, and a button that rolls
// on to the next great reward.
class BattlePassRewardPanel : public engine::Component {
 public:
  // Begins at the step that the player has reached.
  void Setup(const BpViewModel& pass);
  // The same from an earlier step on: the player sees each one that he has gained. The action runs
  // at its end.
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
  engine::Task<> PlayLevelUp(int first, int last, float delay, std::function<void()> onDone);

  engine::Ref<engine::ListView> list;
  engine::Ref<engine::CanvasGroup> jumpButton;
  engine::Ref<engine::RectTransform> jumpBody;
  engine::Ref<engine::Image> arrowButtonImage;
  BpViewModel viewModel;
  bool isAnimating = false;
  int currentIndex = -1;  // of the step to jump to
  engine::Tween buttonMoveTween;

  BOOST_DESCRIBE_CLASS(BattlePassRewardPanel, (Component), (OnScroll, OnJumpClick), (),
                       (list, jumpButton, jumpBody, arrowButtonImage))
};

}  // namespace racer::progression
