#include "social/mail/mail_box_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "net/analytics/page_open_report.h"
#include "social/base/ask.h"
#include "social/mail/mail_item.h"
#include "social/mail/mail_manager.h"

namespace racer::social {

using engine::Bind;
using engine::Localise;

RACER_COMPONENT(MailBoxDialog);

void MailBoxDialog::Show() {
  Dialog::Show();
  net::PageOpenReport::Report(net::PageOpenEvent::MailBox);
  auto& mails = core::Context::Services<MailManager>();
  mails.Listener.OnMailAdded += Bind<&MailBoxDialog::OnMailAdded>(this);
  mails.Listener.OnMailChanged += Bind<&MailBoxDialog::OnMailChanged>(this);
  mails.Listener.OnMailDeleted += Bind<&MailBoxDialog::OnMailRemoved>(this);
  mails.Listener.OnMailSync += Bind<&MailBoxDialog::LoadMails>(this);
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
  row.GetComponent<MailItem>()->Setup(allMails.at(index), [](const LocalMailModel& mail) {
    core::Open<MailContentDialog>(MailContentDialogContext{{}, mail});
  });
}

void MailBoxDialog::OnMailAdded(const LocalMailModel& mail) {
  allMails.push_back(mail);
  UpdateView();
}

void MailBoxDialog::OnMailChanged(const LocalMailModel& mail) {
  const auto shown = std::ranges::find(allMails, mail.Id, &LocalMailModel::Id);
  if (shown == allMails.end()) return;
  shown->IsReviewed = mail.IsReviewed;
  UpdateView();
}

void MailBoxDialog::OnMailRemoved(std::int64_t id) {
  std::erase_if(allMails, [id](const LocalMailModel& mail) { return mail.Id == id; });
  UpdateView();
}

bool MailBoxDialog::HasMail(std::int32_t isReviewed) const {
  return std::ranges::find(allMails, isReviewed, &LocalMailModel::IsReviewed) != allMails.end();
}

void MailBoxDialog::OnCollectAllClick() {
  if (HasMail(LocalMailModel::Unread)) return MailBehavior::ClaimAll();
  core::TipsDialog::ShowDialog(Localise("label_mail_no_reward"));
}

void MailBoxDialog::OnDeleteAllReadClick() {
  if (!HasMail(LocalMailModel::Read)) {
    return core::TipsDialog::ShowDialog(Localise("label_mail_no_delete"));
  }
  Ask(Localise("label_notice"), Localise("label_confirm_delete"), &MailBehavior::DeleteAll);
}

}  // namespace racer::social
