#include "athletes/roster/athlete_rename_dialog.h"

#include "core/services/context.h"
#include "engine/text/text.h"
#include "engine/text/text_input.h"
#include "net/push/ws_client_events.h"
#include "net/words/name_check.h"
#include "net/words/sensitive_words.h"
#include "roster/athletes/athlete.h"

namespace racer::athletes {

RACER_COMPONENT(AthleteRenameDialog);

namespace {

roster::Athlete& GetRoster() { return core::Context::Services<roster::Athlete>(); }

}  // namespace

void AthleteRenameDialog::Show() {
  Dialog::Show();
  net::SensitiveWords::Init();
  ShowName();
  InputFieldCom->SetText(nowName);
  auto& listener = GetRoster().Listener;
  refresh.Follow(*this, [this] { ShowName(); });
  refresh.Follow(listener.AthleteInfoChange);
  refresh.Follow(listener.AthleteDeleted);
}

void AthleteRenameDialog::ShowName() {
  const auto athlete = GetRoster().Find(dialogContext.AthleteId);
  if (!athlete) return Close();
  nowName = athlete->GetDisplayName();
  AthleteNameText->SetText(nowName);
}

// The dialog stays open until the athlete has the new name.
void AthleteRenameDialog::ContinueClick() {
  const std::string name = InputFieldCom->GetText();
  if (name == nowName) return Close();
  if (!net::NameCheck::IsAllowed(name, "label_athlete_name_num")) return;
  const std::int32_t id = dialogContext.AthleteId;
  renaming.Order(
      *this, net::WsClientEvents::AthRenameReq, [&] { return GetRoster().Rename(id, name); },
      [id, name] {
        const auto athlete = GetRoster().Find(id);
        return athlete && athlete->Name == name;
      },
      [this](bool isDone) {
        if (isDone) Close();
      });
}

}  // namespace racer::athletes
