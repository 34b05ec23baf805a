#include "launch/settings/setting_rename_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/loading/loading_panel.h"
#include "core/services/context.h"
#include "core/settings/timer.h"
#include "engine/data/localisation.h"
#include "net/account/login_helper.h"
#include "net/push/ws_client_events.h"
#include "net/words/sensitive_words.h"
#include "net/ws/ws_client.h"
#include "social/user/user_mgr.h"

namespace racer::launch {

using core::LoadingPanel;
using core::TipsDialog;
using engine::Bind;
using engine::Localise;
using net::WsClient;

RACER_COMPONENT(SettingRenameDialog);

namespace {

std::string GetNickname() {
  const auto self = social::UserDB::GetSelfUserInfo();
  return self ? self->Nickname : "";
}

}  // namespace

void SettingRenameDialog::OnCreated() {
  core::Bus().Subscribe(Bind<&SettingRenameDialog::OnUserInfoUpdate>(this));
  WsClient::Instance().EventReceiveBytesMsg += Bind<&SettingRenameDialog::OnPush>(this);
  WsClient::Instance().EventNetworkError += Bind<&SettingRenameDialog::OnNetworkError>(this);
}

void SettingRenameDialog::OnDestroyed() {
  core::Bus().Unsubscribe(Bind<&SettingRenameDialog::OnUserInfoUpdate>(this));
  WsClient::Instance().EventReceiveBytesMsg -= Bind<&SettingRenameDialog::OnPush>(this);
  WsClient::Instance().EventNetworkError -= Bind<&SettingRenameDialog::OnNetworkError>(this);
  EndWaiting();
}

void SettingRenameDialog::Show() {
  Dialog::Show();
  net::SensitiveWords::Init();
  ShowName = GetNickname();
  InputFieldCom->SetText(ShowName);
}

void SettingRenameDialog::ContinueClick() {
  ShowName = InputFieldCom->GetText();
  if (ShowName == GetNickname()) return Close();
  const auto users = core::Context::Services<social::UserMgr>();
  if (waiting || !users || !IsAllowed()) return;
  LoadingPanel::StartLoading();
  waiting = core::Timer::ScheduleRealtime(
      AnswerTime, [this] { Fail(); }, *this);
  users->ModifyUserName(ShowName);
}

bool SettingRenameDialog::IsAllowed() const {
  const int length = core::DialogUtil::GetStrLength(ShowName);
  if (length < MinLen || length > MaxLen) {
    TipsDialog::ShowDialog(Localise("tip_name_num"));
  } else if (net::SensitiveWords::HasSensitiveWords(ShowName)) {
    TipsDialog::ShowDialog(Localise("tip_text_illegal"));
  } else {
    return true;
  }
  return false;
}

void SettingRenameDialog::OnUserInfoUpdate(const social::EventUserInfoUpdate& event) {
  if (event.TryGetLocalUser(net::LoginHelper::GetUserId())) RenameOk();
}

void SettingRenameDialog::OnPush(const pb::GeneralMsgData& record) {
  const bool isFailure = static_cast<std::uint32_t>(record.errcode()) >= 2;
  if (isFailure && record.event() == net::WsClientEvents::UserRename) Fail();
}

void SettingRenameDialog::Fail() {
  if (!waiting) return;
  EndWaiting();
  TipsDialog::ShowDialog(Localise("unknown_error"));
}

void SettingRenameDialog::EndWaiting() {
  if (!waiting) return;
  engine::StopTask(std::exchange(waiting, 0));
  LoadingPanel::EndLoading();
}

void SettingRenameDialog::RenameOk() {
  EndWaiting();
  Close();
}

}  // namespace racer::launch
