/*
 * Converts mails between the server's message, the stored form and the text to display. Rewards
 * and texts exist twice in a model: as objects for the screens and as JSON strings for the
 * database. MailDataTransfer fills both, and Unpack rebuilds the objects from the strings after a
 * read.
 */
#include "social/mail/local_mail_model.h"

#include "engine/base/find_value.h"
#include "engine/data/json.h"
#include "engine/data/localisation.h"
#include "ui/items/reward_data_ext.h"

namespace racer::social {

LocalMailModel LocalMailModelExt::MailDataTransfer(const pb::MailItem& mail) {
  LocalMailModel model;
  model.Id = static_cast<std::int64_t>(mail.mailid());
  model.ReceiverId = mail.receiverid();
  model.SendTs = mail.sendtime();
  model.ExpireTs = mail.expiretime();
  model.MailType = mail.type();
  model.IsReviewed = mail.status();
  model.IsAutoRead = mail.isoneclickclaim();
  model.RewardList = ui::RewardDataExt::ToRewardData(mail.itemlist());
  for (const pb::ContentEntry& text : mail.contentmap()) {
    // If a language key occurs twice, the later entry replaces the earlier one.
    model.Contents[text.key()] = {text.value().title(), text.value().content()};
  }
  // Must come after both containers are filled, because later changes to them do not reach the
  // strings.
  model.StringRewards = engine::WriteJson(model.RewardList);
  model.StringContents = engine::WriteJson(model.Contents);
  return model;
}

void LocalMailModelExt::Unpack(LocalMailModel& mail) {
  engine::ReadJsonOrLog(mail.StringRewards, mail.RewardList, "a mail's rewards");
  engine::ReadJsonOrLog(mail.StringContents, mail.Contents, "a mail's texts");
}

MailTxtModel LocalMailModelExt::GetContent(const LocalMailModel& mail,
                                           std::string_view languageCode) {
  const engine::Language* wanted = engine::FindLanguage(languageCode);
  const engine::Language& own = engine::Localisation::Instance().GetLanguage();
  for (const std::string_view key :
       {wanted ? wanted->fileCode : std::string_view(), own.name, std::string_view("en")}) {
    // The first match wins, and the text is returned as a copy, so it stays valid if the mail
    // changes later.
    if (const auto* const found = engine::FindValue(mail.Contents, std::string(key))) return *found;
  }
  return {};
}

MailTxtModel LocalMailModelExt::GetContent(const LocalMailModel& mail) {
  return GetContent(mail, engine::Localisation::Instance().GetLanguage().code);
}

}  // namespace racer::social
