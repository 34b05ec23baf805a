#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "net/push/awaited_answer.h"
#include "social/clan/clan_form.h"
#include "social/clan/clan_screens.h"
#include "social/groups/membership_guard.h"
#include "ui/bubbles/tips_bubble.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::social {

// An option in a bubble. Template: social/bubble_text_item.
class BubbleTextItem : public engine::Component {
 public:
  void Setup(const std::string& words, bool isChosen, bool hasLine,
             std::function<void()> clickAction);
  void OnClick();

 private:
  engine::Ref<engine::Text> text;
  engine::Ref<engine::SceneObject> mark, line;
  std::function<void()> onClick;

  BOOST_DESCRIBE_CLASS(BubbleTextItem, (Component), (OnClick), (), (text, mark, line))
};

// Lets the player choose the rule for joining the clan.
class ClanSettingBubble : public ui::TipsBubbleBase {
 public:
  void ShowBubble(const engine::RectTransform& at, std::int32_t chosen,
                  std::function<void(std::int32_t option)> onSelected);

 private:
  engine::Ref<engine::SceneObject> itemParent;
  engine::Ref<BubbleTextItem> itemPre;
  std::optional<ui::InstantiatePool<BubbleTextItem>> itemPool;

  BOOST_DESCRIBE_CLASS(ClanSettingBubble, (TipsBubbleBase), (), (), (itemParent, itemPre))
};

// Changes a clan's card and its rule for joining. Closes when the server has saved the changes, or
// when the player is no longer in the clan.
class ClanSettingDialog : public core::Dialog<ClanSettingCtx> {
 public:
  void Show() override;
  void OnSelectVerification();
  void OnConfirmClick();

 private:
  void RefreshVerifyText(std::int32_t option);

  engine::Ref<ClanForm> form;
  engine::Ref<engine::RectTransform> verificationBtn;
  engine::Ref<engine::Text> verificationText;
  engine::Ref<ClanSettingBubble> bubble;
  std::int32_t verificationValue = 0;
  net::AwaitedAnswer saving;
  MembershipGuard membershipGuard;

  BOOST_DESCRIBE_CLASS(ClanSettingDialog, (Dialog<ClanSettingCtx>),
                       (OnSelectVerification, OnConfirmClick), (),
                       (form, verificationBtn, verificationText, bubble))
};

}  // namespace racer::social
