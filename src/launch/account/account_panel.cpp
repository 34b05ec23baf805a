/*
 * Shows for Facebook, Google and Apple whether each is linked to the account, and starts the link
 * when the player clicks an unlinked one. UpdateView passes each item its state and a click
 * handler, and the handler runs OnBindClick as a task. After a successful link, the task clears
 * the red dot and calls UpdateView again, so the items always take their state from LoginHelper
 * and keep none themselves.
 */
#include "launch/account/account_panel.h"

#include "core/services/context.h"
#include "launch/account/account_flow.h"
#include "launch/account/account_sdk.h"
#include "net/account/login_helper.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::launch {

RACER_COMPONENT(AccountItem);
RACER_COMPONENT(AccountPanel);

// Checks the same three platforms as UpdateView, so a platform added to one belongs in the other,
// too.
bool AccountPanel::HasPlatforms() {
  return AccountSDK::HasPlatform(net::AuthType::Facebook) ||
         AccountSDK::HasPlatform(net::AuthType::Google) ||
         AccountSDK::HasPlatform(net::AuthType::AppleId);
}

void AccountItem::SetState(bool login, std::function<void()> onClick) {
  state->SetActive(login);
  arrow->SetActive(!login);
  click->SetInteractable(!login);
  action = std::move(onClick);
}

void AccountItem::OnClick() {
  if (action) action();
}

void AccountPanel::UpdateView() {
  SetBindPlatform(*facebook, net::AuthType::Facebook);
  SetBindPlatform(*googlePlay, net::AuthType::Google);
  SetBindPlatform(*appleId, net::AuthType::AppleId);
}

void AccountPanel::SetBindPlatform(AccountItem& item, int authType) {
  item.GetObject().SetActive(AccountSDK::HasPlatform(authType));
  item.SetState(net::LoginHelper::IsLogin(authType),
                [this, authType] { engine::StartTask(OnBindClick(authType)); });
}

// Runs as a task without an owner, because switching to another account destroys the panel before
// the switch is complete.
engine::Task<> AccountPanel::OnBindClick(int type) {
  const engine::Ref<AccountPanel> self = this;
  const net::BindResult result = co_await AccountFlow::BindPlatform(type);
  // The panel may have been destroyed during the wait, so `self` must be checked before any member
  // is used. Without a link, the view is still correct and stays as it is.
  if (!self || !result.isBind) co_return;
  if (auto* const dots = core::Context::FindService<ui::RedDotManager>()) {
    dots->SetInvoke(ui::RedDotConst::HomeSettingAccount, 0, false);
  }
  UpdateView();
  if (onRefresh) onRefresh();
}

}  // namespace racer::launch
