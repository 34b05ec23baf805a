/*
 * Lists the engine's languages and passes the chosen code to the callback in the dialog's context.
 * ShowSettingDialog supplies ChangeGameLanguage as that callback. Another opener can supply its
 * own, so the dialog itself does not change the game's language.
 */
#include "launch/settings/language_dialog.h"

#include "core/events/event_bus.h"
#include "core/events/event_change_lang.h"
#include "core/platform/reg.h"
#include "engine/data/localisation.h"
#include "net/config/language_helper.h"

namespace racer::launch {

using engine::Bind;
using engine::Localisation;

RACER_COMPONENT(LanguageDialogItem);
RACER_COMPONENT(LanguageDialog);

namespace {

void ChangeGameLanguage(const std::string& code) {
  Localisation& localisation = Localisation::Instance();
  // When SetLanguage returns false, neither the platform nor the subscribers hear of a change.
  if (!localisation.SetLanguage(code)) return;
  core::Reg::PlatformAPI().SetLanguage(std::string(localisation.GetLanguage().name));
  core::Bus().Publish(core::EventChangeLang());
  net::LanguageHelper::LangUpdate();
}

}  // namespace

std::string LanguageDialogItem::GetDisplayText(const std::string& code) {
  const engine::Language* language = engine::FindLanguage(code);
  return language ? std::string(language->ownName) : code;
}

void LanguageDialogItem::Setup(const std::string& code, bool isSelected) {
  languageCode = code;
  image->SetStyle(styles.at(isSelected ? 0 : 1));
  Ttext->SetText(GetDisplayText(code));
}

void LanguageDialog::ShowSettingDialog() {
  core::Open<LanguageDialog>(LanguageDialogContext{
      {}, std::string(Localisation::Instance().GetLanguage().code), &ChangeGameLanguage});
}

void LanguageDialog::Show() {
  Dialog::Show();
  // Set before the count, so that the list can already fill rows when it learns how many there
  // are.
  list->bind = Bind<&LanguageDialog::ShowRow>(this);
  list->SetCount(static_cast<int>(engine::GetLanguages().size()));
}

void LanguageDialog::ShowRow(engine::SceneObject& row, int index) {
  const std::string code(engine::GetLanguages()[index].code);
  row.Require<LanguageDialogItem>().Setup(code, code == dialogContext.LanguageCode);
}

void LanguageDialog::ItemClick(engine::Ref<LanguageDialogItem> item) {
  // Copied, because the code is still needed after Close, when the row may be gone.
  const std::string code = item->GetCode();
  if (code == dialogContext.LanguageCode) return;
  Close();
  if (dialogContext.OnSelected) dialogContext.OnSelected(code);
}

}  // namespace racer::launch
