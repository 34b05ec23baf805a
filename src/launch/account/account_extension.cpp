/*
 * Maintains the sign-in types in a user record, and tells which types work on this device by
 * asking the wrapper of each platform.
 */
#include "launch/account/account_extension.h"

#include <algorithm>

#include "launch/account/links/facebook_login.h"
#include "launch/account/links/game_center_verify.h"
#include "launch/account/links/google_login.h"
#include "launch/account/links/sign_in_with_apple.h"

namespace racer::launch {

void AccountExtension::SetAuthType(net::LoginUserInfo& userInfo, int authType) {
  userInfo.authType = authType;
  auto& linked = userInfo.login_auth_types;
  // The current type is always replaced, but the list takes each type once: adding Google twice to
  // a guest's list leaves Guest and Google.
  if (std::ranges::find(linked, authType) == linked.end()) linked.push_back(authType);
}

bool AccountExtension::IsPlatformSupported(int authType) {
  switch (authType) {
    case net::AuthType::None:
    case net::AuthType::Guest:
    case net::AuthType::Email:
      return true;
    case net::AuthType::Facebook:
      return FacebookSdk::Current->IsAvailable();
    case net::AuthType::Google:
      return GoogleLogin::IsPlayServicesAvailable();
    case net::AuthType::AppleId:
      return SignInWithApple::IsSupportSignInWithAppleLogin();
    case net::AuthType::AppleGameCenter:
      return GameCenterVerify::IsGameCenterAvailable();
    // A new AuthType counts as unsupported until it has a case here.
    default:
      return false;
  }
}

}  // namespace racer::launch
