/*
 * Shows one mail with its text and rewards, marks a text mail as read and claims the rewards of a
 * reward mail. It holds its own copy of the mail, which OnMailChanged replaces whenever the
 * manager reports a new state. Each replacement runs InitUI again, which redraws the view and then
 * checks whether the mail still has to be marked as read. Rewards are claimed only when the player
 * presses the button.
 */
#include "social/mail/mail_content_dialog.h"

#include "core/kits/time_kit.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "economy/resources/reward_widgets.h"
#include "engine/data/localisation.h"
#include "net/analytics/page_open_report.h"
#include "net/db/db.h"
#include "net/push/ws_client_events.h"
#include "social/mail/mail_manager.h"

namespace racer::social {

using engine::Localise;

RACER_COMPONENT(MailContentDialog);

void MailContentDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::MailDetail);
  // Must exist before InitUI, because InitView takes its reward cells from this pool.
  rewardPool.emplace(rewardPrefab->GetComponent<economy::RewardDisplayItem>());
  localMail = dialogContext.MailItemInfo;
  core::Context::Services<MailManager>().Listener.OnMailChanged +=
      engine::Bind<&MailContentDialog::OnMailChanged>(this);
  refresh.Follow(*this, [this] {
    wasReadSent = false;  // if the connection has dropped, the request may be lost
    for (const LocalMailModel& mail : core::Context::Services<MailManager>().GetThisMails()) {
      // Passes every mail through the normal handler, which ignores all but the one shown. If it
      // is found, InitUI runs and may send the read request again.
      OnMailChanged(mail);
    }
  });
  InitUI();
}

void MailContentDialog::InitUI() {
  InitView();
  CheckReviewOnInit();
}

void MailContentDialog::InitView() {
  constexpr float HeightWithRewards = 658, HeightWithout = 851;
  const MailTxtModel words = LocalMailModelExt::GetContent(localMail);
  titleText->SetText(words.Title);
  contentText->SetText(words.Content);
  const bool isRead = localMail.IsReviewed == LocalMailModel::Read;
  // A reward mail with an empty list is laid out like a text mail, with the taller text area and
  // no reward view.
  const bool showReward = localMail.MailType == LocalMailModel::RewardMail && localMail.HasReward();
  contentScrollRect->SetHeight(showReward ? HeightWithRewards : HeightWithout);
  rewardView->SetActive(showReward);
  const int count = static_cast<int>(localMail.RewardList.size());
  const auto cells = rewardPool->InstantiateAll(count, *rewardContentRect);
  for (int i = 0; i < count; ++i) {
    cells[i]->Setup(localMail.RewardList[i]);
    cells[i]->Require<economy::RewardClaimWidget>().SetClaimState(isRead);
  }
  confirmBtnText->SetText(Localise(showReward && !isRead ? "label_mail_collect" : "label_confirm"));
}

// Marks a text mail as read. Sends the request only once, even if the mail stays unread, because
// the server does not update every mail.
void MailContentDialog::CheckReviewOnInit() {
  if (localMail.IsReviewed == LocalMailModel::Unread &&
      localMail.MailType == LocalMailModel::TextMail && !IsOver() && !wasReadSent) {
    // Keeps the result of the call, so if it returns false, the next InitUI tries again.
    wasReadSent = MailBehavior::ClaimMail(localMail);
  }
}

bool MailContentDialog::IsOver() const {
  // Both values are Unix seconds. A mail that expires at exactly the current second is not over
  // yet.
  return localMail.ExpireTs < core::TimeKit::GetServerTime();
}

bool MailContentDialog::TryCollectReward() { return MailBehavior::ClaimMail(localMail); }

void MailContentDialog::OnConfirmBtnClick() {
  // For text mails and for mails already handled, the button simply closes the dialog.
  if (localMail.IsReviewed != LocalMailModel::Unread ||
      localMail.MailType != LocalMailModel::RewardMail) {
    return Close();
  }
  // The pending claim is kept in the manager under the mail's ID, not in this dialog, so different
  // mails have separate slots.
  core::Context::Services<MailManager>().Claiming[localMail.Id].Order(
      *this, net::WsClientEvents::MailClaim, [this] { return TryCollectReward(); },
      net::DB::Watch([id = localMail.Id] { return !MailManager::IsUnread(id); }),
      [this](bool isDone) {
        // After a failed claim the dialog stays open for another try, unless the mail has expired
        // in the meantime.
        if (isDone || IsOver()) Close();
      });
}

void MailContentDialog::OnCopyClick() {
  // Copies the body as displayed, without the title.
  core::Reg::PlatformAPI().CopyToClipboard(contentText->GetText());
}

void MailContentDialog::OnMailChanged(const LocalMailModel& mail) {
  if (mail.Id != localMail.Id) return;
  // Takes over the whole mail, not just its state, so texts and rewards are redrawn as well.
  localMail = mail;
  InitUI();
}

}  // namespace racer::social
