/*
 * Holds the input for a new or existing clan and checks its texts. The badge and the language code
 * are stored beside their widgets, because the widgets show only an image and a language name.
 * Setup and the two pickers write through the same setters, which keep value and widget in step.
 */
#include "social/clan/clan_form.h"

#include "core/dialog/launch_screens.h"
#include "engine/text/utf8.h"
#include "net/words/name_check.h"
#include "net/words/sensitive_words.h"
#include "social/clan/clan_avatar_select_dialog.h"
#include "social/clan/clan_handler.h"

namespace racer::social {

RACER_COMPONENT(ClanForm);

void ClanForm::Setup(const std::string& name, const std::string& introduction,
                     const std::string& badge, const std::string& language) {
  net::SensitiveWords::Init();
  nameInput->SetText(name);
  introduceInput->SetText(introduction);
  SetBadge(badge);
  RefreshLanguageText(language);
}

void ClanForm::SetBadge(const std::string& badge) {
  clanAvatarUrl = badge;
  clanAvatar->Setup(badge);
}

void ClanForm::RefreshLanguageText(const std::string& code) {
  languageValue = code;
  languageText->SetText(ClanManager::GetLanguageName(code));
}

const char* ClanForm::GetInputError() const {
  constexpr int Shortest = 4, Longest = 12;
  const int length = engine::CountUtf16(GetName());
  const bool isName = net::NameCheck::IsReadable(GetName());
  // Both limits are inclusive: lengths 4 and 12 pass, 3 and 13 do not. A wrong length and an
  // unreadable name share one text.
  if (length < Shortest || length > Longest || !isName) return "label_name_num";
  // The introduction has no length check here and is refused only for sensitive words.
  const bool isIllegal = !net::NameCheck::IsPresentable(GetName()) ||
                         net::SensitiveWords::HasSensitiveWords(GetIntroduction());
  return isIllegal ? "tip_text_illegal" : nullptr;
}

void ClanForm::OnAvatarClick() {
  // The form may be gone when the player confirms a badge, so the callback tests its reference
  // first.
  ClanAvatarSelectDialog::ShowDialog(
      clanAvatarUrl, [form = engine::Ref<ClanForm>(this)](const std::string& badge) {
        if (form) form->SetBadge(badge);
      });
}

void ClanForm::OnLanguageClick() {
  core::Open<launch::LanguageDialog>(launch::LanguageDialogContext{
      {}, languageValue, [form = engine::Ref<ClanForm>(this)](const std::string& code) {
        if (form) form->RefreshLanguageText(code);
      }});
}

}  // namespace racer::social
