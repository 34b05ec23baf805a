#include "launch/account/account_extension.h"

#include <algorithm>

#include "launch/account/links/game_center_verify.h"
#include "launch/account/links/google_login.h"
#include "launch/account/links/sign_in_with_apple.h"

namespace racer::launch {

void AccountExtension::SetAuthType(LoginUserInfo& userInfo, int authType) {
  userInfo.authType = authType;
  auto& linked = userInfo.login_auth_types;
  if (std::find(linked.begin(), linked.end(), authType) == linked.end()) linked.push_back(authType);
}

bool AccountExtension::IsPlatformSupported(int authType) {
  switch (authType) {
    case AuthType::None:
    case AuthType::Facebook:
    case AuthType::Guest:
    case AuthType::Email:
      return true;
    case AuthType::Google:
      return GoogleLogin::IsPlayServicesAvailable();
    case AuthType::AppleId:
      return SignInWithApple::IsSupportSignInWithAppleLogin();
    case AuthType::AppleGameCenter:
      return GameCenterVerify::IsGameCenterAvailable();
    default:
      return false;
  }
}

}  // namespace racer::launch
