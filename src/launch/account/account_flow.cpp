/*
 * Connects the account SDK to the running game: it signs the user in at launch, links platforms
 * and email addresses, and turns a change of user into a relaunch. OnInit starts the SDK on which
 * the other calls depend. Login and linking calls note the user before they await the SDK, and
 * SwitchFrom then compares the ids. In the other direction, AccountIntegrator receives the SDK's
 * questions and passes the player's choice back through its callbacks.
 */
#include "launch/account/account_flow.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/reconnect_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/loading/loading_panel.h"
#include "core/loading/platform_splash.h"
#include "core/platform/reg.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/data/preferences.h"
#include "launch/account/account_events.h"
#include "launch/account/account_panel.h"
#include "launch/account/account_sdk.h"
#include "launch/account/network_settings.h"
#include "launch/account/test_user_config.h"
#include "net/account/login_helper.h"
#include "net/ws/ws_client.h"
#include "race/flow/game_flow_manager.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::launch {

using core::Bus;
using core::LoadingPanel;
using engine::Localise;
using engine::Task;

namespace {

constexpr int Unauthorized = 401, Forbidden = 403;  // HTTP status codes

// The map is keyed by AuthType and stays empty unless RACER_DEVELOPMENT is defined.
std::map<int, net::ThirdBindInfo> GetTestUsers() {
  std::map<int, net::ThirdBindInfo> users;
#ifdef RACER_DEVELOPMENT
  for (net::ThirdBindInfo user :
       {TestUserConfig::GetFBTestUser(), TestUserConfig::GetGoogleTestUser()}) {
    // A test user without an id is skipped. If two share an AuthType, emplace keeps the first.
    if (!user.id.empty()) users.emplace(user.authType, std::move(user));
  }
#endif
  return users;
}

void Ask(std::string question, IAccountIntegrator::Action positive,
         IAccountIntegrator::Action negative) {
  // The SDK may ask while BindPlatform still holds its LoadingScope, so the panel is taken down
  // while the player decides.
  LoadingPanel::EndLoading();
  core::CommonMsgDialogCtx ctx;
  ctx.Msg = std::move(question);
  ctx.BtnTxtPositive = Localise("label_continue");
  ctx.BtnTxtNegative = Localise("label_cancel");
  ctx.PositiveAction = std::move(positive);
  // Closing the box counts as the negative answer, so the SDK hears back either way. The copy has
  // to come before the move on the next line.
  ctx.NegativeAction = negative;
  ctx.CloseClickAction = std::move(negative);
  // Puts the question above the loading panel, because it may appear during a launch.
  ctx.SortingOrder = core::CommonMsgDialogCtx::OrderAboveLoading;
  core::Open<core::CommonMsgDialog>(std::move(ctx));
}

// Shows the loading panel during its lifetime.
struct LoadingScope {
  LoadingScope() { LoadingPanel::StartLoading(); }
  ~LoadingScope() { LoadingPanel::EndLoading(); }
};

}  // namespace

void AccountFlow::OnInit() {
  const DomainData& domain = NetworkSettings::Domain();
  AccountSettings settings;
  settings.deviceId = core::Reg::PlatformAPI().GetDeviceId();
  settings.testUserInfo = GetTestUsers();
  settings.integrator = std::make_shared<AccountIntegrator>();
  AccountSDK::Startup(NetworkSettings::NewNetworkSetting(domain.UrlAccountBase),
                      NetworkSettings::NewNetworkSetting(domain.UrlAccountEmail),
                      std::move(settings));
  auto& networkError = net::WsClient::Instance().EventNetworkError;
  // Removing the handler before adding it keeps a single registration if OnInit runs again. The
  // bus subscription below follows the same pattern.
  networkError -= engine::Bind<&AccountFlow::OnNetworkError>();
  networkError += engine::Bind<&AccountFlow::OnNetworkError>();
  Bus().Unsubscribe(engine::Bind<&AccountFlow::RemindGuest>());
  Bus().Subscribe(engine::Bind<&AccountFlow::RemindGuest>());
}

// Shows a red dot to guests who could link their account, because they may lose it otherwise.
void AccountFlow::RemindGuest(const core::EventHomeLoadEnd&) {
  const auto isGuest = [](int authType) { return authType == net::AuthType::Guest; };
  const std::optional<net::LoginUserInfo> user = net::LoginHelper::GetLoginUserInfo();
  // A list of only Guest is due and one of Guest and Google is not. An empty list also passes
  // all_of, so a user without recorded types is treated as a guest.
  const bool isDue =
      user && std::ranges::all_of(user->login_auth_types, isGuest) && AccountPanel::HasPlatforms();
  // Sets 0 as well as 1, so that the reminder can be withdrawn on a later home load once the
  // account is linked.
  core::Context::Services<ui::RedDotManager>().SetInvoke(ui::RedDotConst::HomeSettingAccount,
                                                         isDue ? 1 : 0, false);
}

// Drops a token that the server refuses, except during a race. Status 403 may also mean that the
// server is closed for a while, so it counts only for guests, who can sign in again at any time.
void AccountFlow::OnNetworkError(const std::string&) {
  if (race::GameFlowManager::Instance().InProgress()) return;
  const int refusal = net::WsClient::Instance().GetRefusal();
  const bool isVoid =
      refusal == Unauthorized || (refusal == Forbidden && net::LoginHelper::IsGuestOfDevice());
  if (isVoid) net::LoginHelper::ForgetToken();
}

void AccountFlow::LaunchLogin() { engine::StartTask(SignIn()); }

Task<> AccountFlow::SignIn() {
  if (const auto splash = core::PlatformSplash::Instance()) splash->ShowNormalLoading(true);
  std::optional<net::LoginUserInfo> user;
  try {
    // An unreachable network leaves `user` empty without calling the SDK. That case, an exception
    // and a login without a user all end at the reconnect dialog below.
    if (NetworkSettings::IsReachable()) user = co_await AccountSDK::LaunchLogin();
  } catch (const std::exception& error) {
    AccountSDK::Log(std::string("launch login failed: ") + error.what());
  }
  if (!user) {
    // The dialog receives LaunchLogin itself, so a retry repeats the whole sign-in, including the
    // network check.
    core::ReconnectDialog::ShowDialog(&AccountFlow::LaunchLogin);
    co_return;
  }
  LoginDone();
}

void AccountFlow::LoginDone() {
  // Gives the platform the id and token before the event goes out, because listeners launch the
  // game on EventLoginDone.
  core::Reg::PlatformAPI().SaveUserInfo(net::LoginHelper::GetUserId(),
                                        net::LoginHelper::GetUserToken());
  Bus().Publish(EventLoginDone());
}

void AccountFlow::Logout(bool clearData) {
  // Without `clearData` the stored user is left alone, which lets ReLogin continue with it.
  if (clearData) {
    net::WsClient::Instance().Close();
    AccountSDK::Logout();
    engine::Preferences::DeleteAll();
  }
  Bus().Publish(EventLogout());
}

void AccountFlow::ReLogin() {
  // The running game must end before the next launch starts. LoginDone reads the id and token from
  // LoginHelper, so a new user has to be saved there before this call.
  Logout(false);
  LoginDone();
}

void AccountFlow::SignInAgain() {
  Logout(false);
  LaunchLogin();
}

void AccountFlow::ApplyLinkUser(const net::LoginUserInfo& userInfo) {
  // Saved first, because ReLogin takes the user from LoginHelper.
  net::LoginHelper::SaveUserInfo(userInfo);
  ReLogin();
}

void AccountFlow::SwitchFrom(const std::optional<net::LoginUserInfo>& before,
                             const std::optional<net::LoginUserInfo>& now) {
  // Relaunches only for a different user. If user 7 links a platform and is still user 7, the game
  // goes on; if the result is user 9, or nobody was signed in before, it relaunches. Without a
  // resulting user nothing happens.
  if (now && (!before || before->userId != now->userId)) ReLogin();
}

Task<net::BindResult> AccountFlow::BindPlatform(int acType) {
  // Read before the await, because the SDK may replace the stored user during the call, and
  // SwitchFrom needs the old id.
  const std::optional<net::LoginUserInfo> before = net::LoginHelper::GetLoginUserInfo();
  net::BindResult result;
  const char* messageTerm = "unknown_error";
  try {
    // Scoped to the try block, so the loading panel is gone on success and on an exception alike,
    // before a tip or a relaunch follows.
    const LoadingScope loading;
    result = co_await AccountSDK::BindPlatform(acType, before.value_or(net::LoginUserInfo()));
  } catch (const std::exception& error) {
    AccountSDK::Log(std::string("binding failed: ") + error.what());
    // Only the message changes here. `result` keeps its default state and goes through the checks
    // below.
    messageTerm = "info_connect_error";
  }
  if (result.isBind) {
    SwitchFrom(before, result.userInfo);
  } else if (!result.userInfo && result.code != ThirdAction::NoIdentity) {
    // Shows no message if the player has kept the account, or if the platform has shown a message.
    core::TipsDialog::ShowDialog(Localise(messageTerm));
  }
  co_return result;
}

Task<net::LoginResult> AccountFlow::Login(int accountType) {
  const std::optional<net::LoginUserInfo> before = net::LoginHelper::GetLoginUserInfo();
  // Unlike BindPlatform, this call and the two email calls below catch nothing, so an exception
  // from the SDK reaches the awaiting caller. They also show no loading panel or tip, which leaves
  // feedback to that caller.
  const net::LoginResult result = co_await AccountSDK::Login(accountType);
  if (result.successful) SwitchFrom(before, result.userInfo);
  co_return result;
}

// The strings are taken by value because a coroutine can be suspended for longer than its caller's
// arguments live.
Task<net::LoginResult> AccountFlow::EmailLink(std::string email, std::string code) {
  const std::optional<net::LoginUserInfo> before = net::LoginHelper::GetLoginUserInfo();
  const net::LoginResult result =
      co_await AccountSDK::EmailLogin(std::move(email), std::move(code));
  if (result.successful) SwitchFrom(before, result.userInfo);
  co_return result;
}

Task<net::BindResult> AccountFlow::EmailBind(std::string email, std::string code,
                                             net::LoginUserInfo userInfo) {
  // The comparison uses the user who is signed in now, not the `userInfo` argument, which is only
  // passed on to the SDK.
  const std::optional<net::LoginUserInfo> before = net::LoginHelper::GetLoginUserInfo();
  const net::BindResult result =
      co_await AccountSDK::EmailBind(std::move(email), std::move(code), std::move(userInfo));
  if (result.isBind) SwitchFrom(before, result.userInfo);
  co_return result;
}

void AccountIntegrator::OnAutoLinkUser(const net::LoginUserInfo& userInfo) {
  // Only announces the other account. The signed-in user does not change here; that takes a call
  // such as ApplyLinkUser.
  Bus().Publish(EventBindLink{userInfo});
}

void AccountIntegrator::WaitGuestBindChoose(int authType, Action positive, Action negative) {
  // The platform's name is inserted into the localised question, and the SDK's two actions become
  // the answers.
  Ask(Localise("account_guest_bind", GetAuthTypeStr(authType)), std::move(positive),
      std::move(negative));
}

void AccountIntegrator::WaitAccountSwitch(int authType, Action positive, Action negative) {
  Ask(Localise("account_switch", GetAuthTypeStr(authType)), std::move(positive),
      std::move(negative));
}

bool AccountIntegrator::FBClassicLoginEnable() {
  return core::Reg::PlatformAPI().GetFBClassicLoginEnable();
}

// Returns names for use inside the questions above. They are proper names and therefore not
// localised.
std::string AccountIntegrator::GetAuthTypeStr(int authType) {
  switch (authType) {
    case net::AuthType::Facebook:
      return "Facebook";
    case net::AuthType::Google:
      return "Google";
    case net::AuthType::AppleId:
      return "Apple";
    default:
      return "Unknown";
  }
}

}  // namespace racer::launch
