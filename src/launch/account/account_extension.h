#pragma once

#include "net/account/account_records.h"

namespace racer::launch {

class AccountExtension {
 public:
  // Records that the player has signed in with this AuthType, and can do so again.
  static void SetAuthType(net::LoginUserInfo& userInfo, int authType);
  // Whether players can sign in with this AuthType on this device.
  static bool IsPlatformSupported(int authType);
};

}  // namespace racer::launch
