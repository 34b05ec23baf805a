/*
 * Fills a name field from the dialog's context, strips forbidden signs from it as it changes, and
 * passes the name to onConfirmClick once checkName, if there is one, accepts it.
 */
#include "social/clan/editor_name_dialog.h"

#include <unicode/uniset.h>
#include <unicode/unistr.h>

namespace racer::social {

RACER_COMPONENT(EditorNameDialog);

namespace {

std::string RemoveSigns(const std::string& text) {
  static const auto signs = [] {
    icu::UnicodeSet set(0, 0x1A);
    set.addAll(
        icu::UnicodeString::fromUTF8(":`~!@#$%^&*()+=[]{}'\"\\/<>?¥…（）「」【】；：，。？《》、"));
    set.freeze();
    return set;
  }();
  const icu::UnicodeString all = icu::UnicodeString::fromUTF8(text);
  icu::UnicodeString rest;
  // Steps by code point, so an emoji made of two UTF-16 units is kept whole.
  for (int i = 0; i < all.length(); i = all.moveIndex32(i, 1)) {
    if (!signs.contains(all.char32At(i))) rest.append(all.char32At(i));
  }
  std::string result;
  return rest.toUTF8String(result);
}

}  // namespace

void EditorNameDialog::Show() {
  Dialog::Show();
  titleText->SetText(dialogContext.title);
  tipsText->SetText(dialogContext.tips);
  inputField->SetText(dialogContext.content);
}

void EditorNameDialog::CheckInputText(const std::string& text) {
  const std::string allowed = RemoveSigns(text);
  // Writing only on a difference ends the cycle if SetText triggers this check again.
  if (allowed != text) inputField->SetText(allowed);
}

void EditorNameDialog::OnConfirmClick() {
  const std::string name = inputField->GetText();
  if (dialogContext.checkName && !dialogContext.checkName(name)) return;
  // Copied before Close, so the call below does not depend on the closed dialog's context.
  const auto onConfirm = dialogContext.onConfirmClick;
  Close();
  if (onConfirm) onConfirm(name);
}

}  // namespace racer::social
