/*
 * Fills one row of the mail list from a mail: title in the current language, times, read state and
 * icon. Setup stores the mail and the callback first, because ShowTimes and a later click both
 * work on the stored copy. The times are worked out once in each Setup and do not count on by
 * themselves.
 */
#include "social/mail/mail_item.h"

#include "core/kits/time_kit.h"
#include "engine/data/localisation.h"

namespace racer::social {

using core::TimeKit;
using engine::Localise;

RACER_COMPONENT(MailItem);

namespace {

constexpr std::int64_t Hour = 3600, Day = 24 * Hour;
constexpr float ReadAlpha = 0.6f;

}  // namespace

void MailItem::Setup(LocalMailModel mail, ClickEvent clicked) {
  viewModel = std::move(mail);
  onClickEvent = std::move(clicked);
  const std::string code(engine::Localisation::Instance().GetLanguage().code);
  titleText->SetText(Localise("value", LocalMailModelExt::GetContent(viewModel, code).Title));
  ShowTimes();

  const bool isRead = viewModel.IsReviewed == LocalMailModel::Read;
  redDot->SetActive(!isRead && viewModel.MailType == LocalMailModel::RewardMail &&
                    viewModel.HasReward());
  itemCanvasGroup->SetAlpha(isRead ? ReadAlpha : 1);
  claimedObj->SetActive(isRead);
  // The bool is the index, 0 for unread and 1 for read, so the list needs two entries.
  mailImg->SetIcon(mailSprites.at(isRead));
}

void MailItem::ShowTimes() {
  const std::int64_t now = TimeKit::GetServerTime();
  const std::int64_t left = viewModel.ExpireTs - now, age = now - viewModel.SendTs;
  expireTimeText->GetObject().SetActive(left > 0);
  // Whole days, but at least 1: both 90,000 and 600 seconds left give 1.
  expireTimeText->SetText(Localise("label_mail_expire", std::max<std::int64_t>(left / Day, 1)));
  sendTimeText->SetText(
      age >= Day ? Localise("label_mail_time_day", age / Day)
                 : Localise("label_mail_time_hour", std::max<std::int64_t>(age / Hour, 1)));
}

void MailItem::OnClickEvent() {
  if (onClickEvent) onClickEvent(viewModel);
}

}  // namespace racer::social
