#pragma once

#include <array>
#include <optional>

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "progression/battle_pass/bp_reward_item.h"

namespace racer::progression {

// What the pass shows. While newly gained tiers are animated, `lv` is lower than the actual level,
// and the rewards above it still look locked.
struct BpViewModel {
  const BattlePassConfig* config = nullptr;
  LocalBpPtr data;
  std::int32_t lv = 0;

  std::int32_t GetTierCount() const { return static_cast<std::int32_t>(config->BpLvCfg.size()); }
  bool IsReached(std::int32_t level) const { return level < lv; }
  // Whether this is the last tier reached. A line is drawn below it.
  bool IsLastReached(std::int32_t level) const { return level == lv - 1; }
  economy::RewardStatus GetStatus(BPType type, const TierRewards& tier) const {
    const bool isStillPlayed = !IsReached(tier.Level) && tier.Level < data->BpLv;
    return isStillPlayed ? economy::RewardStatus::Locked : data->GetStatus(type, tier.Id);
  }
};

// A tier of the pass with its free and paid rewards. Template: pass/tier_row.
class BpTierReward : public engine::Component {
 public:
  using ItemClick = std::function<void(const TierRewards& tier, BPType type)>;

  float CalHeight(const TierRewards& tier) const {
    return tier.Level == 0 ? firstHeight : rectHeight;
  }
  void Setup(const BpViewModel& pass, const TierRewards& tier, const ItemClick& click);
  // Called after an update, or when the pass has been bought.
  void Refresh(const BpViewModel& pass);
  // Fills the progress line and lights up the tier.
  void PlayUnlockAnim();
  static constexpr float UnlockTime = 0.21f;
  // Shows or hides the line below the last tier reached.
  void PlayEndAnim(bool isShown, float seconds);

 private:
  void ShowReached(const BpViewModel& pass);
  void ComeToFront();

  engine::Ref<engine::Image> activetTerBg, fillImage;
  engine::Ref<engine::SceneObject> descObj, endObj;
  engine::Ref<engine::CanvasGroup> unlockMask;
  engine::Ref<engine::RectTransform> content;
  engine::Ref<engine::Shape> badge;
  engine::Ref<engine::Text> tierText;
  engine::Ref<engine::SceneObject> tokenContainer, normalContainer;  // free, paid
  engine::Ref<BpRewardItem> itemPre;                                 // the template
  float rectHeight = 0, firstHeight = 0;  // the first tier is higher, for an explanation

  const TierRewards* tier = nullptr;
  std::array<std::optional<ui::InstantiatePool<BpRewardItem>>, 2> rewardPools;

  BOOST_DESCRIBE_CLASS(BpTierReward, (Component), (), (),
                       (activetTerBg, fillImage, descObj, endObj, unlockMask, content, badge,
                        tierText, tokenContainer, normalContainer, itemPre, rectHeight,
                        firstHeight))
};

// The extra rewards, earned repeatedly after the last tier. Template: pass/extra_reward.
class BattlePassExtraRewardPanel : public engine::Component {
 public:
  void RefreshView(const BpViewModel& pass);
  void OnClick();

 private:
  engine::Ref<economy::RewardDisplayItem> aniItem;
  engine::Ref<engine::SceneObject> claimPlate, bgObj, lockObj;
  LocalBpPtr data;

  BOOST_DESCRIBE_CLASS(BattlePassExtraRewardPanel, (Component), (OnClick), (),
                       (aniItem, claimPlate, bgObj, lockObj))
};

}  // namespace racer::progression
