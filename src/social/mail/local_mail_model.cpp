#include "social/mail/local_mail_model.h"

#include "engine/data/localisation.h"

namespace racer::social {

MailTxtModel LocalMailModelExt::GetContent(const LocalMailModel& mail,
                                           std::string_view languageCode) {
  const engine::Language* wanted = engine::FindLanguage(languageCode);
  const engine::Language& own = engine::Localisation::Instance().GetLanguage();
  for (const std::string_view key :
       {wanted ? wanted->fileCode : std::string_view(), own.name, std::string_view("en")}) {
    const auto found = mail.Contents.find(std::string(key));
    if (found != mail.Contents.end()) return found->second;
  }
  return {};
}

}  // namespace racer::social
