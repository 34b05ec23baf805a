/*
 * Turns sign-ins and questions that answer through callbacks into tasks that can be awaited.
 * ThirdAction::Link starts a platform's sign-in and waits until a handler has filled the shared
 * result, and InputAction::Ask waits until one of two actions is called. AsyncLinkAction has no
 * waiting caller: its Link starts a Google sign-in without a prompt, and Bind sends the identity
 * to the account service. The classes hold references to the client and the settings, which must
 * outlive the running tasks.
 */
#include "launch/account/sign_in_actions.h"

#include "engine/base/find_value.h"
#include "engine/data/preferences.h"
#include "engine/task/completion.h"
#include "launch/account/account_extension.h"
#include "launch/account/account_sdk.h"
#include "launch/account/links/facebook_login.h"
#include "launch/account/links/game_center_verify.h"
#include "launch/account/links/google_login.h"
#include "launch/account/links/sign_in_with_apple.h"
#include "net/account/login_helper.h"

namespace racer::launch {

using engine::Task;
using ThirdLinkResult = ThirdAction::ThirdLinkResult;

Task<ThirdLinkResult> ThirdAction::Login(int authType) const {
  AccountSDK::Log(fmt::format("start login third part platform, acType: {}", authType));
  switch (authType) {
    case net::AuthType::Facebook:
      return FacebookLink();
    case net::AuthType::Google:
      return GoogleLink();
    case net::AuthType::AppleId:
      return AppleIdLink();
    case net::AuthType::AppleGameCenter:
      return GameCenterLink();
    default:
      // Fails through the same path as a refused sign-in, so the caller gets NoIdentity and this
      // text.
      return Link(authType, [](const OnSuccess&, const OnFailure& fail) {
        fail("unknown sign-in platform");
      });
  }
}

Task<ThirdLinkResult> ThirdAction::Link(int authType, Start start) const {
  // Shared by the coroutine and both handlers, so a handler that a platform calls late still
  // writes to a live object.
  const auto result = std::make_shared<ThirdLinkResult>();
  // If there are any test identities, no platform is started. A type without one returns code 0
  // and no identity, so callers must use IsSuccessful and not the code.
  if (!settings.testUserInfo.empty()) {
    if (const auto* const identity = engine::FindValue(settings.testUserInfo, authType))
      result->thirdInfo = *identity;
    co_return *result;
  }
  start([result](net::ThirdBindInfo identity) { result->thirdInfo = std::move(identity); },
        [result](std::string error) {
          result->msg = std::move(error);
          result->code = NoIdentity;
        });
  // The code starts at 0, and the failure handler sets it to -1, so a nonzero code means that the
  // sign-in has failed.
  std::function<bool()> isOver = [result] { return result->thirdInfo || result->code != 0; };
  co_await engine::Until(std::move(isOver));
  co_return *result;
}

Task<ThirdLinkResult> ThirdAction::FacebookLink() const {
  const auto login = std::make_shared<FacebookLogin>(settings);
  // The lambda shares ownership of `login`. Link keeps the lambda as its parameter, so the login
  // object lives until the wait is over.
  return Link(net::AuthType::Facebook, [login](OnSuccess success, OnFailure failure) {
    AccountSDK::Log("fb_login,start ");
    login->OnLoginSuccess = std::move(success);
    login->OnLoginFail = std::move(failure);
    login->Login();
  });
}

Task<ThirdLinkResult> ThirdAction::GoogleLink() const {
  return Link(net::AuthType::Google, [](OnSuccess success, OnFailure failure) {
    GoogleLogin::Login(
        std::move(success),
        [failure = std::move(failure)](SignInStatus status) { failure(GetName(status)); },
        SignInInteractivity::CanPromptAlways);
  });
}

Task<ThirdLinkResult> ThirdAction::AppleIdLink() const {
  const auto login = std::make_shared<AppleAccountLogin>();
  return Link(net::AuthType::AppleId, [login](OnSuccess success, OnFailure failure) {
    AccountSDK::Log("appleId_login,start ");
    login->OnLoginSuccess = std::move(success);
    login->OnLoginFail = std::move(failure);
    login->Login();
  });
}

Task<ThirdLinkResult> ThirdAction::GameCenterLink() const {
  return Link(net::AuthType::AppleGameCenter, [](OnSuccess success, OnFailure failure) {
    GameCenterVerify::Instance().Login(std::move(success), std::move(failure));
  });
}

Task<ThirdLinkResult> ThirdAction::EmailLogin(std::string email, std::string code) const {
  const auto reply = co_await client.QivUserLoginApi({email, code});
  ThirdLinkResult result;
  if (reply.IsSuccessful()) {
    result.thirdInfo.emplace();
    result.thirdInfo->authType = net::AuthType::Email;
    result.thirdInfo->email = email;
    // The service's token serves as the credential, which gives the result the same form as an
    // identity from a platform.
    result.thirdInfo->credential = reply.data.token;
  }
  // Copied on failure too, when `thirdInfo` stays empty and these two tell the caller why.
  result.code = reply.code;
  result.msg = reply.msg;
  co_return result;
}

Task<bool> InputAction::Ask(Question question, int authType) const {
  engine::Completion<bool> answer;
  const auto give = [&answer](bool value) {
    // Each action holds its own copy of the completion, so the integrator can keep it after this
    // function has suspended.
    return [answer, value]() mutable { answer.Set(value); };
  };
  ((*settings.integrator).*question)(authType, give(true), give(false));
  co_return co_await answer;
}

Task<bool> InputAction::HandleThirdPartWhenBind(net::ThirdBindInfo thirdInfo) const {
  // The guest is read only for the log, where 0 means that none is stored.
  const auto guest = net::LoginHelper::GetGuestUserInfo();
  AccountSDK::Log(
      fmt::format("account login game fail, OnThirdPartUnRegisterOrBind ===> guest id : {}",
                  guest ? guest->userId : 0));
  return Ask(&IAccountIntegrator::WaitGuestBindChoose, thirdInfo.authType);
}

Task<bool> InputAction::WaitAccountSwitch(net::ThirdBindInfo thirdInfo) const {
  return Ask(&IAccountIntegrator::WaitAccountSwitch, thirdInfo.authType);
}

void AsyncLinkAction::Link() const {
  const std::optional<net::LoginUserInfo> current = net::LoginHelper::GetLoginUserInfo();
  if (!current || current->authType != net::AuthType::Guest) return;
  if (engine::Preferences::GetInt(AutoBindPlatformKey) == 1) return;
  AccountSDK::Log(fmt::format("link platform ===> {}", current->authType));
  // The handler captures `this`, so this object must live until the sign-in reports. The user is
  // copied, because the stored login can change in the meantime. Without a failure handler, an
  // unsuccessful attempt simply ends.
  GoogleLogin::Login(
      [this, user = *current](net::ThirdBindInfo identity) {
        engine::StartTask(Bind(std::move(identity), user));
      },
      nullptr, SignInInteractivity::NoPrompt);
}

Task<> AsyncLinkAction::Bind(net::ThirdBindInfo identity, net::LoginUserInfo current) const {
  const auto reply = co_await client.ThirdBind(identity, current.token);
  if (!reply.IsSuccessful()) {
    // The flag is not set here, so a later call of Link tries again.
    AccountSDK::Log(fmt::format("bind error ===> authType:{} code:{} msg:{}", current.authType,
                                reply.code, reply.msg));
  } else if (reply.data.IsBind()) {
    // The reply holds the account that already owns the identity. The saved login stays as it is,
    // and the owner goes to LinkUser and the integrator.
    AddAutoBindState();
    net::LoginUserInfo owner = reply.data;
    AccountExtension::SetAuthType(owner, identity.authType);
    net::LoginHelper::Instance().LinkUser = owner;
    settings.integrator->OnAutoLinkUser(owner);
  } else if (net::LoginHelper::IsSelf(std::to_string(current.userId))) {
    // `current` was copied before the sign-in and the request. It is saved only if it still is the
    // player's account, or it would replace a newer login.
    AccountExtension::SetAuthType(current, identity.authType);
    net::LoginHelper::SaveUserInfo(current);
  }
}

void AsyncLinkAction::AddAutoBindState() { engine::Preferences::SetInt(AutoBindPlatformKey, 1); }

}  // namespace racer::launch
