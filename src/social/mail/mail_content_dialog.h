#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "economy/resources/reward_display_item.h"
#include "engine/text/text.h"
#include "social/mail/mail_screens.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::social {

// A single mail. A text mail counts as read when opened, a reward mail when its rewards are
// claimed.
class MailContentDialog : public core::Dialog<MailContentDialogContext> {
 public:
  void Show() override;
  void OnConfirmBtnClick();
  void OnCopyClick();

 private:
  void InitUI();
  void InitView();
  void CheckReviewOnInit();
  bool TryCollectReward();
  void OnMailChanged(const LocalMailModel& mail);
  bool IsOver() const;

  engine::Ref<engine::Text> titleText, contentText, confirmBtnText;
  engine::Ref<engine::RectTransform> contentScrollRect;  // smaller if there are rewards
  engine::Ref<engine::SceneObject> rewardView, rewardContentRect;
  engine::Ref<engine::SceneObject> rewardPrefab;  // a RewardDisplayItem
  std::optional<ui::InstantiatePool<economy::RewardDisplayItem>> rewardPool;
  LocalMailModel localMail;
  bool wasReadSent = false;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(MailContentDialog, (Dialog<MailContentDialogContext>),
                       (OnConfirmBtnClick, OnCopyClick), (),
                       (titleText, contentText, confirmBtnText, contentScrollRect, rewardView,
                        rewardContentRect, rewardPrefab))
};

}  // namespace racer::social
