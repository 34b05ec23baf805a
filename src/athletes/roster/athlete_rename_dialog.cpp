#include "athletes/roster/athlete_rename_dialog.h"

#include "core/services/context.h"
#include "engine/text/text.h"
#include "engine/text/text_input.h"
#include "net/words/name_check.h"
#include "net/words/sensitive_words.h"
#include "roster/athletes/athlete.h"

namespace racer::athletes {

RACER_COMPONENT(AthleteRenameDialog);

void AthleteRenameDialog::Show() {
  Dialog::Show();
  net::SensitiveWords::Init();
  const auto athlete = core::Context::Services<roster::Athlete>().Find(dialogContext.AthleteId);
  if (!athlete) return Close();
  nowName = athlete->GetDisplayName();
  AthleteNameText->SetText(nowName);
  InputFieldCom->SetText(nowName);
}

void AthleteRenameDialog::ContinueClick() {
  const std::string name = InputFieldCom->GetText();
  if (name != nowName) {
    if (!net::NameCheck::IsAllowed(name, "label_athlete_name_num")) return;
    core::Context::Services<roster::Athlete>().Rename(dialogContext.AthleteId, name);
  }
  Close();
}

}  // namespace racer::athletes
