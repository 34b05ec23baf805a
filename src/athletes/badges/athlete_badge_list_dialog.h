#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "athletes/badges/badge_screens.h"
#include "core/dialog/dialog.h"
#include "core/items/reward_data.h"
#include "economy/resources/currency_manager.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::engine {
class CanvasGroup;
class Icon;
class ParticleSystem;
class Shape;
class Text;
}  // namespace racer::engine
namespace racer::ui {
class AnimatedButton;
}

namespace racer::athletes {

class BadgeMedal;

// The state of a badge slot.
struct BadgeItemState {
  std::int32_t AthId = 0;
  int Index = 0;
  std::int32_t BadgeId = 0;  // 0: empty; -1: locked
  int LockState = 0;         // 1: the badge is kept when the others are rerolled

  bool HasBadge() const { return BadgeId > 0; }
};

// A badge slot in the list. Template: athletes/badge_row.
class AthleteBadgeListItem : public engine::Component {
 public:
  std::function<void(int index)> aniOk;  // called when a new badge has been shown
  std::function<void()> lockChange;

  void Setup(const BadgeItemState& value);
  // Shows the slot's new state, with an animation if the badge has changed.
  void Upgrade(const BadgeItemState& value);
  const BadgeItemState& GetState() const { return data; }

  void ChangeLock();
  void OnDestroyed() override { aniTween.Kill(); }

 private:
  void ShowBadge();
  void ShowLocked();
  void FlipAnim(const BadgeItemState& value);
  void RareAnim(const BadgeItemState& value, std::int32_t rarity);
  void Shake();

  engine::Ref<engine::RectTransform> content;
  engine::Ref<engine::Shape> bg;
  std::vector<std::string> bgSprits;  // the background's styles, by LockState
  engine::Ref<BadgeMedal> medalImg;
  engine::Ref<engine::CanvasGroup> medalGroup;
  engine::Ref<engine::Text> nameText, desc, stars;
  engine::Ref<engine::SceneObject> normalContent, unlockContent, lockStar;
  engine::Ref<engine::SceneObject> free, kept;  // one is shown, depending on LockState
  engine::Ref<engine::CanvasGroup> shankImg;    // flashes before a rare badge
  std::vector<engine::Ref<engine::ParticleSystem>> lightParticle;  // by rarity, starting at 3

  BadgeItemState data;
  engine::Tween aniTween;

  BOOST_DESCRIBE_CLASS(AthleteBadgeListItem, (Component), (ChangeLock), (),
                       (content, bg, bgSprits, medalImg, medalGroup, nameText, desc, stars,
                        normalContent, unlockContent, lockStar, free, kept, shankImg,
                        lightParticle))
};

// All badges of an athlete. The player can keep some and pay to reroll the others.
class AthleteBadgeListPanel : public engine::Component {
 public:
  void Setup(std::int32_t athId);

  void RefreshClick();
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  std::vector<BadgeItemState> ReadPlaces() const;
  std::vector<int> GetPlacesToSwap() const;
  void OnUpdateBadge(std::int32_t athId);
  void OnBalance(const economy::EventBalanceChanged&) { UpdateCost(); }
  void OnShown(int index);
  void UpdateCost();
  void SetBtnLock(bool isLocked);

  engine::Ref<AthleteBadgeListItem> itemPerb;
  engine::Ref<engine::SceneObject> itemParent;
  engine::Ref<engine::Icon> costIcon, balanceIcon;
  engine::Ref<engine::Text> costText, balanceText;
  engine::Color warningColor;  // for a price that the player cannot afford
  engine::Ref<ui::AnimatedButton> refreshBtn;

  std::int32_t id = 0;
  std::optional<ui::InstantiatePool<AthleteBadgeListItem>> items;
  std::vector<int> lockState;  // the LockState of each badge, to save on the device
  bool btnLock = false;
  int refreshNum = 0;  // new badges still to be shown
  core::RewardData rwdCost;

  BOOST_DESCRIBE_CLASS(AthleteBadgeListPanel, (Component), (RefreshClick), (),
                       (itemPerb, itemParent, costIcon, balanceIcon, costText, balanceText,
                        warningColor, refreshBtn))
};

class AthleteBadgeListDialog : public core::Dialog<AthleteBadgeListCtx> {
 public:
  void Show() override;

 private:
  void OnDeleted(std::int32_t athleteId);

  engine::Ref<AthleteBadgeListPanel> badgeList;

  BOOST_DESCRIBE_CLASS(AthleteBadgeListDialog, (Dialog<AthleteBadgeListCtx>), (), (), (badgeList))
};

}  // namespace racer::athletes
