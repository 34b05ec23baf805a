/*
 * Signs players in and links identities in two stages: `thirdAction` gets an identity from a
 * platform or by e-mail, then `client` presents it to the account service. Sign-ins go through
 * LoginGame and links through ThirdBindGame, and both store the resulting user with LoginHelper.
 * An identity without an account leads from LoginGame to a question for the player, then to a link
 * with the guest or to a new account. Everything that sends requests shares `parts`, which Startup
 * creates.
 */
#include "launch/account/account_sdk.h"

#include <algorithm>

#include "engine/base/log.h"
#include "launch/account/account_extension.h"
#include "launch/account/links/facebook_login.h"
#include "launch/account/links/google_login.h"
#include "net/account/login_helper.h"

namespace racer::launch {

using engine::Task;

namespace {

// The order of the members matters. They are initialized in the order of declaration, and the
// three actions are built from `client` and `settings`, so those two must come first.
struct Parts {
  Parts(net::HttpSettings http, net::HttpSettings email, AccountSettings account)
      : settings(std::move(account)), client(std::move(http), std::move(email)) {}

  const AccountSettings settings;
  const LoginClient client;
  const AsyncLinkAction asyncLinkAction{client, settings};
  const ThirdAction thirdAction{client, settings};
  const InputAction inputAction{settings};
};
// Empty until Startup. HasPlatform checks for that, but the functions that send requests need
// Startup to have run.
std::unique_ptr<const Parts> parts;

// Whether the request has succeeded and the reply has an account with a token.
template <class Reply>
bool HasUser(const Reply& reply) {
  return reply.IsSuccessful() && reply.data.IsValid();
}

}  // namespace

void AccountSDK::Startup(net::HttpSettings settings, net::HttpSettings emailSettings,
                         AccountSettings acSettings) {
  parts =
      std::make_unique<Parts>(std::move(settings), std::move(emailSettings), std::move(acSettings));
}

// Tries the cheapest source first: the stored user, then a new sign-in for an expired one, then
// the stored guest, and only then a registration with the device's ID.
Task<std::optional<net::LoginUserInfo>> AccountSDK::LaunchLogin() {
  if (const auto user = net::LoginHelper::GetLoginUserInfo()) co_return user;
  if (auto lost = net::LoginHelper::GetExpiredUser())
    co_return co_await LoginAgain(*std::move(lost));
  if (const auto guest = net::LoginHelper::GetGuestUserInfo()) {
    net::LoginHelper::SaveUserInfo(*guest);
    co_return guest;
  }
  const auto reply = co_await parts->client.GuestRegister(parts->settings.deviceId);
  if (HasUser(reply)) {
    SaveUserInfo(reply.data);
  } else {
    Log(fmt::format("guest register fail ===> code : {} msg : {}", reply.code, reply.msg));
  }
  // Reads the user from the store instead of the reply, so the data of a refused registration is
  // never returned.
  co_return net::LoginHelper::GetLoginUserInfo();
}

// Tries the platform of the expired user first. HasPlatform is false for guests and e-mail users,
// so these go straight to the guest's sign-in.
Task<std::optional<net::LoginUserInfo>> AccountSDK::LoginAgain(net::LoginUserInfo lost) {
  if (HasPlatform(lost.authType)) {
    const net::LoginResult result = co_await Login(lost.authType);
    if (result.successful) co_return result.userInfo;
  }
  // Signs in as the guest instead. If there is no connection, this login fails, too, and the player
  // can try again.
  const net::LoginResult guest = co_await Login(net::AuthType::Guest);
  if (!guest.successful) co_return std::nullopt;
  // The player has ended up in a different account. For example, if user 7 expired and the guest
  // is user 9, the player counts as signed out of 7. If the guest itself expired, the IDs are
  // equal and nothing is marked.
  if (guest.userInfo->userId != lost.userId) net::LoginHelper::SetIsSignedOut();
  co_return guest.userInfo;
}

// A guest needs no identity from a platform, only the device's ID. All other types get an identity
// first and continue in LoginGame.
Task<net::LoginResult> AccountSDK::Login(int authType) {
  if (authType != net::AuthType::Guest) {
    LinkResult identity = co_await parts->thirdAction.Login(authType);
    co_return co_await LoginGame(authType, std::move(identity));
  }
  auto reply = co_await parts->client.GuestRegister(parts->settings.deviceId);
  net::LoginResult result;
  result.successful = HasUser(reply);
  if (result.successful) {
    // Must come before SaveUserInfo, which decides by `authType` whether to store the user as the
    // guest, too.
    AccountExtension::SetAuthType(reply.data, net::AuthType::Guest);
    SaveUserInfo(reply.data);
  } else {
    Log(fmt::format("guest register fail ===> code:{} msg:{}", reply.code, reply.msg));
  }
  // Also copied after a failure, so callers must check `successful` before they use `userInfo`.
  result.userInfo = reply.data;
  co_return result;
}

Task<net::LoginResult> AccountSDK::EmailLogin(std::string email, std::string code) {
  LinkResult identity = co_await parts->thirdAction.EmailLogin(std::move(email), std::move(code));
  co_return co_await LoginGame(net::AuthType::Email, std::move(identity));
}

// Common end of platform and e-mail sign-ins. Without an identity it sends nothing and passes on
// the code and message of the failed attempt.
Task<net::LoginResult> AccountSDK::LoginGame(int authType, LinkResult linkResult) {
  net::LoginResult result;
  if (!linkResult.IsSuccessful()) {
    result.code = linkResult.code;
    result.msg = linkResult.msg;
    co_return result;
  }
  const auto reply = co_await parts->client.ThirdLogin(*linkResult.thirdInfo);
  // Code 303 is not a final failure: the identity is valid but has no account yet. The result then
  // comes entirely from the second request, which links or registers the identity.
  if (reply.code == AccountSettings::thirdLoginNoAccCode) {
    result = co_await LoginFailedToGetNew(*linkResult.thirdInfo);
  } else {
    result.successful = HasUser(reply);
    result.code = reply.code;
    result.userInfo = reply.data;
  }
  // Stores the user for both branches, so LoginFailedToGetNew and the functions it calls need not
  // do it.
  if (result.successful) {
    AccountExtension::SetAuthType(*result.userInfo, authType);
    SaveUserInfo(*result.userInfo);
  } else {
    Log(fmt::format("third login fail ===> code:{} msg:{}", reply.code, reply.msg));
  }
  co_return result;
}

// Asks the player only if this device has a stored guest whose account the identity could join.
// Otherwise there is nothing to choose, and a new account is registered at once.
Task<net::LoginResult> AccountSDK::LoginFailedToGetNew(net::ThirdBindInfo thirdInfo) {
  const std::optional<net::LoginUserInfo> guest = net::LoginHelper::GetGuestUserInfo();
  if (!guest) co_return co_await ThirdPartRegister(std::move(thirdInfo));
  const bool joinsGuest = co_await parts->inputAction.HandleThirdPartWhenBind(thirdInfo);
  if (joinsGuest) co_return co_await ThirdPartBind(std::move(thirdInfo), *guest);
  co_return co_await ThirdPartRegister(std::move(thirdInfo));
}

// Prepares the identity for a second request. Google's identity needs a new code, because each code
// is valid only once.
Task<std::optional<net::ThirdBindInfo>> AccountSDK::Refresh(net::ThirdBindInfo thirdInfo) {
  if (thirdInfo.authType != net::AuthType::Google) co_return thirdInfo;
  const LinkResult identity = co_await parts->thirdAction.Login(net::AuthType::Google);
  // Empty if the second Google sign-in fails. The callers then return an unsuccessful result
  // without sending a request.
  co_return identity.thirdInfo;
}

// Links the identity to the guest's account, using the guest's token, and turns the answer into a
// sign-in result. `isBind` becomes `successful`, so a player who declines a switch to another
// account is not signed in.
Task<net::LoginResult> AccountSDK::ThirdPartBind(net::ThirdBindInfo thirdInfo,
                                                 net::LoginUserInfo userInfo) {
  const std::optional<net::ThirdBindInfo> identity = co_await Refresh(std::move(thirdInfo));
  if (!identity) co_return net::LoginResult();
  const net::BindResult bound = co_await BindGame(*identity, std::move(userInfo));
  co_return net::LoginResult{bound.code, bound.msg, bound.isBind, bound.userInfo};
}

Task<net::LoginResult> AccountSDK::ThirdPartRegister(net::ThirdBindInfo info) {
  const std::optional<net::ThirdBindInfo> identity = co_await Refresh(std::move(info));
  net::LoginResult result;
  if (!identity) co_return result;
  const auto reply = co_await parts->client.ThirdRegister(*identity);
  result.successful = HasUser(reply);
  result.userInfo = reply.data;
  co_return result;
}

// Needs no Refresh, because the new identity is used for one request only.
Task<net::BindResult> AccountSDK::BindPlatform(int authType, net::LoginUserInfo userInfo) {
  LinkResult identity = co_await parts->thirdAction.Login(authType);
  co_return co_await ThirdBindGame(std::move(identity), std::move(userInfo));
}

Task<net::BindResult> AccountSDK::EmailBind(std::string email, std::string code,
                                            net::LoginUserInfo userInfo) {
  LinkResult identity = co_await parts->thirdAction.EmailLogin(std::move(email), std::move(code));
  co_return co_await ThirdBindGame(std::move(identity), std::move(userInfo));
}

Task<net::BindResult> AccountSDK::ThirdBindGame(LinkResult linkResult,
                                                net::LoginUserInfo userInfo) {
  if (!linkResult.IsSuccessful()) co_return net::BindResult{ThirdAction::NoIdentity};
  net::BindResult result = co_await BindGame(*linkResult.thirdInfo, std::move(userInfo));
  // Stores the account that the player uses from now on: their own after a new link, or the
  // identity's owner after an accepted switch. If the player declines, `isBind` is false and the
  // stored user stays.
  if (result.isBind && result.userInfo) {
    AccountExtension::SetAuthType(*result.userInfo, linkResult.thirdInfo->authType);
    net::LoginHelper::SaveUserInfo(*result.userInfo);
  }
  co_return result;
}

// Distinguishes three replies. If the identity was free, it is now linked and the user keeps their
// account. If another account owns it, the reply has that account and the player decides about a
// switch. After a failed request, `isBind` stays false and there is no user.
Task<net::BindResult> AccountSDK::BindGame(net::ThirdBindInfo thirdInfo,
                                           net::LoginUserInfo userInfo) {
  const auto reply = co_await parts->client.ThirdBind(thirdInfo, userInfo.token);
  net::BindResult result;
  if (!reply.IsSuccessful()) {
    Log(fmt::format("bind third part fail ===> code : {}", reply.code));
  } else if (!reply.data.IsBind()) {
    result.isBind = true;
    result.userInfo = std::move(userInfo);
  } else if (reply.data.IsValid()) {
    Log("bind third part success ===> account isBind, start switch account");
    result.isBind = co_await parts->inputAction.WaitAccountSwitch(std::move(thirdInfo));
    // Set even if the player declines, so that the caller can see who owns the identity.
    result.userInfo = reply.data;
  }
  co_return result;
}

Task<net::Resp<>> AccountSDK::EmailLogin(std::string email) {
  return parts->client.EmailLogin(std::move(email));
}

Task<net::Resp<>> AccountSDK::AccountDelete() {
  const std::optional<net::LoginUserInfo> user = net::LoginHelper::GetLoginUserInfo();
  if (!user) co_return net::Resp<>();
  const net::Resp<> reply = co_await parts->client.AccountDelete(*user);
  // The local user is forgotten only after the service has confirmed the deletion. After a failure
  // the player stays signed in and can try again.
  if (reply.IsSuccessful()) net::LoginHelper::ForgetUser();
  co_return reply;
}

// Reads the user before deleting it, because its record lists the platforms that need a sign-out.
// Only Google and Facebook have one here, and other types are skipped.
void AccountSDK::Logout() {
  if (const auto user = net::LoginHelper::GetLoginUserInfo()) {
    for (const std::int32_t type : user->login_auth_types) LogOutThirdPart(type);
  }
  net::LoginHelper::DeleteUserInfo();
}

void AccountSDK::LogOutThirdPart(int authType) {
  if (authType == net::AuthType::Google) GoogleLogin::Logout();
  if (authType == net::AuthType::Facebook) FacebookLogin::Logout();
}

void AccountSDK::AutoLink() { parts->asyncLinkAction.Link(); }

bool AccountSDK::HasPlatform(int authType) {
  constexpr int None[] = {net::AuthType::None, net::AuthType::Guest, net::AuthType::Email};
  // Comes before the test identities, so a test identity for e-mail, for example, does not turn
  // e-mail into a platform.
  if (std::ranges::count(None, authType) > 0) return false;
  return AccountExtension::IsPlatformSupported(authType) ||
         (parts && parts->settings.testUserInfo.contains(authType));
}

// Keeps a separate copy of a guest. It survives when another account becomes the current user, and
// LoginFailedToGetNew later offers to link new identities to it.
void AccountSDK::SaveUserInfo(const net::LoginUserInfo& userInfo) {
  net::LoginHelper::SaveUserInfo(userInfo);
  if (userInfo.authType == net::AuthType::Guest) net::LoginHelper::SaveGuestUserInfo(userInfo);
}

void AccountSDK::Log(std::string_view text) { engine::LogInfo("[Account] " + std::string(text)); }

}  // namespace racer::launch
