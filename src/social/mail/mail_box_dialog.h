/*
 * Declares the mail list dialog, which keeps a copy of the mails and updates it from the mail
 * manager's events.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "core/events/auto_refresh.h"
#include "engine/widgets/list_view.h"
#include "net/push/awaited_answer.h"
#include "social/mail/local_mail_model.h"
#include "social/mail/mail_screens.h"

namespace racer::social {

// The player's mail, unread ones first, and then the newest.
class MailBoxDialog : public core::Dialog<> {
 public:
  void Show() override;
  void OnCollectAllClick();
  void OnDeleteAllReadClick();

 private:
  // The index must lie within allMails, as the lookup throws otherwise.
  void ShowRow(engine::SceneObject& row, int index);
  void LoadMails();
  void UpdateView();
  std::vector<std::int64_t> FindMails(std::int32_t isReviewed) const;
  void Delete(std::vector<std::int64_t> read);
  void OnMailChanged(const LocalMailModel& mail);
  void OnMailRemoved(std::int64_t id);

  engine::Ref<engine::SceneObject> noMessageView, messageView;
  engine::Ref<engine::ListView> adapter;
  // The rows and both buttons read this copy, so the row count must be set again after each change
  // to it.
  std::vector<LocalMailModel> allMails;
  core::AutoRefresh refresh;
  // The unread IDs at the last click that found no rewards to claim, compared to avoid repeating
  // the request.
  std::vector<std::int64_t> claimedTexts;
  net::AwaitedAnswer deleting;

  BOOST_DESCRIBE_CLASS(MailBoxDialog, (Dialog<>), (OnCollectAllClick, OnDeleteAllReadClick), (),
                       (noMessageView, messageView, adapter))
};

}  // namespace racer::social
