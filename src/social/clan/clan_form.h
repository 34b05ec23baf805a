#pragma once

#include "engine/text/text.h"
#include "engine/text/text_input.h"
#include "social/profile/user_head_frame.h"

namespace racer::social {

// The form for a clan's badge, name, introduction and language. Template: clan/form.
class ClanForm : public engine::Component {
 public:
  void Setup(const std::string& name, const std::string& introduction, const std::string& badge,
             const std::string& language);
  // Returns the key of a text that says what is wrong, or null if all is well.
  const char* GetInputError() const;

  const std::string& GetName() const { return nameInput->GetText(); }
  const std::string& GetIntroduction() const { return introduceInput->GetText(); }
  const std::string& GetBadge() const { return clanAvatarUrl; }
  const std::string& GetLanguage() const { return languageValue; }

  void OnAvatarClick();
  void OnLanguageClick();

 private:
  void SetBadge(const std::string& badge);
  void RefreshLanguageText(const std::string& code);

  engine::Ref<ClanAvatarFrame> clanAvatar;
  engine::Ref<engine::TextInput> nameInput, introduceInput;
  engine::Ref<engine::Text> languageText;
  std::string clanAvatarUrl, languageValue;

  BOOST_DESCRIBE_CLASS(ClanForm, (Component), (OnAvatarClick, OnLanguageClick), (),
                       (clanAvatar, nameInput, introduceInput, languageText))
};

}  // namespace racer::social
