/*
 * Lists the player's mails and offers to claim or delete them in bulk. The dialog works on its own
 * copy of the list: a sync or a new mail reloads it, while a changed or deleted mail is patched in
 * place. Every path ends in UpdateView, which sets the row count and so has the rows drawn through
 * ShowRow. Bulk requests go out through an awaited answer whose check looks at the stored mails,
 * not at this copy.
 */
#include "social/mail/mail_box_dialog.h"

#include "core/dialog/ask_to_confirm.h"
#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "net/analytics/page_open_report.h"
#include "net/db/db.h"
#include "net/push/ws_client_events.h"
#include "social/mail/mail_item.h"
#include "social/mail/mail_manager.h"

namespace racer::social {

using engine::Bind;
using engine::Localise;
using net::DB;

RACER_COMPONENT(MailBoxDialog);

void MailBoxDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::MailBox);
  auto& mails = core::Context::Services<MailManager>();
  mails.Listener.OnMailChanged += Bind<&MailBoxDialog::OnMailChanged>(this);
  mails.Listener.OnMailDeleted += Bind<&MailBoxDialog::OnMailRemoved>(this);
  refresh.Follow(*this, [this] { LoadMails(); });
  refresh.Follow(mails.Listener.OnMailSync);
  refresh.Follow(mails.Listener.OnMailAdded);
  // Set before LoadMails, because setting the count there can already ask for rows.
  adapter->bind = Bind<&MailBoxDialog::ShowRow>(this);
  LoadMails();
}

void MailBoxDialog::LoadMails() {
  allMails = core::Context::Services<MailManager>().GetThisMails();
  UpdateView();
}

void MailBoxDialog::UpdateView() {
  noMessageView->SetActive(allMails.empty());
  messageView->SetActive(!allMails.empty());
  adapter->SetCount(static_cast<int>(allMails.size()), true);
}

void MailBoxDialog::ShowRow(engine::SceneObject& row, int index) {
  row.Require<MailItem>().Setup(allMails.at(index), [](const LocalMailModel& mail) {
    core::Open<MailContentDialog>(MailContentDialogContext{{}, mail});
  });
}

void MailBoxDialog::OnMailChanged(const LocalMailModel& mail) {
  const auto shown = std::ranges::find(allMails, mail.Id, &LocalMailModel::Id);
  if (shown == allMails.end()) return;
  // Copies only the state, and the mail keeps its position, so a mail that was just read moves to
  // its sorted place at the next LoadMails.
  shown->IsReviewed = mail.IsReviewed;
  UpdateView();
}

void MailBoxDialog::OnMailRemoved(std::int64_t id) {
  std::erase_if(allMails, [id](const LocalMailModel& mail) { return mail.Id == id; });
  UpdateView();
}

std::vector<std::int64_t> MailBoxDialog::FindMails(std::int32_t isReviewed) const {
  std::vector<std::int64_t> found;
  for (const LocalMailModel& mail : allMails) {
    if (mail.IsReviewed == isReviewed) found.push_back(mail.Id);
  }
  return found;
}

// Claims all rewards and marks texts as read. The server may keep texts unread until the player
// opens them, so the request is not repeated if only the same texts are left.
void MailBoxDialog::OnCollectAllClick() {
  const std::vector<std::int64_t> unread = FindMails(LocalMailModel::Unread);
  std::vector<std::int64_t> gifts;
  for (const LocalMailModel& mail : allMails) {
    const bool isGift = mail.MailType == LocalMailModel::RewardMail;
    if (isGift && mail.IsReviewed == LocalMailModel::Unread) gifts.push_back(mail.Id);
  }
  if (gifts.empty()) {
    // With texts 5 and 7 unread, the first click sends the request and stores {5, 7}. A second
    // click finds the same list and only shows the tip. If mail 9 arrives, the lists differ and
    // the request goes out again.
    if (!unread.empty() && std::exchange(claimedTexts, unread) != unread) MailBehavior::ClaimAll();
    return core::TipsDialog::ShowDialog(Localise("label_mail_no_reward"));
  }
  // Slot 0 is used for claiming everything, while the dialog of a single mail uses the slot of its
  // mail ID.
  core::Context::Services<MailManager>().Claiming[0].Order(
      *this, net::WsClientEvents::MailClaim, &MailBehavior::ClaimAll,
      DB::Watch([gifts] { return !std::ranges::all_of(gifts, &MailManager::IsUnread); }));
}

void MailBoxDialog::OnDeleteAllReadClick() {
  const std::vector<std::int64_t> read = FindMails(LocalMailModel::Read);
  if (read.empty()) return core::TipsDialog::ShowDialog(Localise("label_mail_no_delete"));
  core::AskToConfirm(Localise("label_notice"), Localise("label_confirm_delete"),
                     [box = engine::Ref<MailBoxDialog>(this), read] {
                       // The box may have been closed while the question was open. The list is the
                       // one from the moment of the click, so mails read since then are not in it.
                       if (box) box->Delete(read);
                     });
}

// Counts as done when any of the mails is gone, because others may stay, such as mail to all
// players.
void MailBoxDialog::Delete(std::vector<std::int64_t> read) {
  // The IDs only serve to detect completion, since DeleteAll is not given them. They are moved
  // into the check, which has to keep them after this method returns. With 4 and 9, it holds once
  // either is gone.
  const auto isDone = [read = std::move(read)] {
    return !std::ranges::all_of(read, &MailManager::Exists);
  };
  deleting.Order(*this, net::WsClientEvents::MailDeleteAll, &MailBehavior::DeleteAll,
                 DB::Watch(isDone));
}

}  // namespace racer::social
