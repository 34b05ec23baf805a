/*
 * Signs in with Google through the Play Games SDK and reports the player's ID, name and server
 * code as a ThirdBindInfo. Login activates the SDK once, then either asks for another code, if the
 * player is already authenticated, or runs a full sign-in.
 */
#include "launch/account/links/google_login.h"

#include "engine/base/log.h"

namespace racer::launch {

namespace {

PlayGamesSdk& Sdk() { return *PlayGamesSdk::Current; }

// Call only after authentication, because the ID and name come from the SDK's current user.
net::ThirdBindInfo Describe(std::string authCode) {
  net::ThirdBindInfo info;
  info.id = Sdk().GetUserId();
  info.name = Sdk().GetUserDisplayName();
  info.credential = std::move(authCode);
  info.authType = net::AuthType::Google;
  return info;
}

}  // namespace

void GoogleLogin::Activate() {
  if (isActivate) return;
  Sdk().Activate();
  isActivate = true;
}

void GoogleLogin::Login(std::function<void(net::ThirdBindInfo)> onLoginSuccess,
                        std::function<void(SignInStatus)> onLoginFail,
                        SignInInteractivity signInType) {
  Activate();
  if (Sdk().IsAuthenticated()) {
    // A code is valid only once, so an authenticated player needs a new one for each request.
    Sdk().GetAnotherServerAuthCode(
        [done = std::move(onLoginSuccess)](std::string code) { done(Describe(std::move(code))); });
    return;
  }
  Sdk().SignOut();
  Sdk().Authenticate(signInType, [done = std::move(onLoginSuccess),
                                  failed = std::move(onLoginFail)](SignInStatus status) {
    if (status == SignInStatus::Success) return done(Describe(Sdk().GetServerAuthCode()));
    engine::LogInfo(fmt::format("GoogleLogin Login failure result:{}", GetName(status)));
    // The failure handler is optional, but the success handler is called without a check and must
    // be set.
    if (failed) failed(status);
  });
}

}  // namespace racer::launch
