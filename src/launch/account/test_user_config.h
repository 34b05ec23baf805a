#pragma once

#ifdef RACER_DEVELOPMENT

#include "net/account/account_records.h"

namespace racer::launch {

// Identities that stand in for the sign-ins of other platforms while the game is developed. They
// come from development.json beside the assets folder, which is never checked in:
//
//   {"facebook": {"id": "me", "name": "Robin", "credential": "any"}, "google": {…}}
//
// Also "appleId" and "gameCenter". An identity that is not there has an empty id.
class TestUserConfig {
 public:
  static net::ThirdBindInfo GetFBTestUser();
  static net::ThirdBindInfo GetGoogleTestUser();
  static net::ThirdBindInfo GetAppleGameCenterTestUser();
  static net::ThirdBindInfo GetAppleIdTestUser();
};

}  // namespace racer::launch

#endif
