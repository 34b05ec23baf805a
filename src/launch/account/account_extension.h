#pragma once

#include "net/account/account_records.h"

namespace racer::launch {

class AccountExtension {
 public:
  // Adds the type to the account's sign-ins, as the one used last.
  static void SetAuthType(net::LoginUserInfo& userInfo, int authType);
  // Whether players can sign in that way on this device.
  static bool IsPlatformSupported(int authType);
};

}  // namespace racer::launch
