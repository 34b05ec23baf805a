#include "launch/settings/setting_rename_dialog.h"

#include "core/events/event_bus.h"
#include "core/loading/loading_panel.h"
#include "core/services/context.h"
#include "net/push/ws_client_events.h"
#include "net/words/name_check.h"
#include "net/words/sensitive_words.h"
#include "social/user/user_mgr.h"

namespace racer::launch {

using core::LoadingPanel;
using engine::Bind;

RACER_COMPONENT(SettingRenameDialog);

namespace {

// Returns the name that the player has chosen. Empty before the first choice, although other
// screens then show a default name.
std::string GetChosenName() {
  return social::UserDB::GetSelfUserInfo().value_or(net::LocalUser()).Nickname;
}

}  // namespace

void SettingRenameDialog::OnCreated() {
  core::Bus().Subscribe(Bind<&SettingRenameDialog::OnUserInfoUpdate>(this));
}

void SettingRenameDialog::OnDestroyed() {
  if (answer.IsExpected()) LoadingPanel::EndLoading();
}

void SettingRenameDialog::Show() {
  Dialog::Show();
  net::SensitiveWords::Init();
  ShowName = GetChosenName();
  InputFieldCom->SetText(ShowName);
}

void SettingRenameDialog::ContinueClick() {
  if (answer.WarnIfUnderWay()) return;
  ShowName = InputFieldCom->GetText();
  formerName = GetChosenName();
  if (ShowName == formerName) return Close();
  auto* const users = core::Context::FindService<social::UserMgr>();
  if (!users || !net::NameCheck::IsAllowed(ShowName, "tip_name_num")) return;
  LoadingPanel::StartLoading();
  users->ModifyUserName(ShowName);
  answer.Begin(*this, net::WsClientEvents::UserRename, [] { LoadingPanel::EndLoading(); });
  // Need not close the dialog. If the name has changed, OnUserInfoUpdate has already closed it.
  answer.FindAfterReconnect([this] { return GetChosenName() != formerName; });
}

// Closes the dialog after any change of the name, because the server may have masked a word in the
// new name.
void SettingRenameDialog::OnUserInfoUpdate(const social::EventUserInfoUpdate&) {
  if (answer.IsUnderWay() && GetChosenName() != formerName) Close();
}

}  // namespace racer::launch
