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

// One place for a badge.
struct BadgeItemState {
  std::int32_t AthId = 0;
  int Index = 0;
  std::int32_t BadgeId = 0;  // 0: free; -1: not open yet
  int LockState = 0;         // 1: the badge stays when the others are drawn anew

  bool HasBadge() const { return BadgeId > 0; }
};

// A place for a badge in the list of them; the template athletes/badge_row.
class AthleteBadgeListItem : public engine::Component {
 public:
  std::function<void(int index)> aniOk;  // a new badge has been shown
  std::function<void()> lockChange;

  void Setup(const BadgeItemState& value);
  // Shows what the place holds now, as news when it is another badge.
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
  std::vector<std::string> bgSprits;  // by LockState
  engine::Ref<BadgeMedal> medalImg;
  engine::Ref<engine::CanvasGroup> medalGroup;
  engine::Ref<engine::Text> nameText, desc, stars;
  engine::Ref<engine::SceneObject> normalContent, unlockContent, lockStar;
  engine::Ref<engine::SceneObject> free, kept;                     // looks of the lock
  engine::Ref<engine::CanvasGroup> shankImg;                       // flashes up before a rare badge
  std::vector<engine::Ref<engine::ParticleSystem>> lightParticle;  // by rarity, from 3 on

  BadgeItemState data;
  engine::Tween aniTween;

  BOOST_DESCRIBE_CLASS(AthleteBadgeListItem, (Component), (ChangeLock), (),
                       (content, bg, bgSprits, medalImg, medalGroup, nameText, desc, stars,
                        normalContent, unlockContent, lockStar, free, kept, shankImg,
                        lightParticle))
};

// All badges of an athlete. The player keeps some and pays to have the others drawn anew.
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
  void OnBalance(const economy::EventBalance&) { UpdateCost(); }
  void OnShown(int index);
  void UpdateCost();
  void SetBtnLock(bool isLocked);

  engine::Ref<AthleteBadgeListItem> itemPerb;
  engine::Ref<engine::SceneObject> itemParent;
  engine::Ref<engine::Icon> costIcon, balanceIcon;
  engine::Ref<engine::Text> costText, balanceText;
  engine::Color warningColor;  // of a price that cannot be paid
  engine::Ref<ui::AnimatedButton> refreshBtn;

  std::int32_t id = 0;
  std::optional<ui::InstantiatePool<AthleteBadgeListItem>> items;
  std::vector<int> lockState;  // as kept on the device
  bool btnLock = false;
  int refreshNum = 0;  // badges that are still to be shown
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
