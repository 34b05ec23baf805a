#pragma once

#ifdef RACER_DEVELOPMENT

#include "net/account/account_records.h"

namespace racer::launch {

// Identities that replace the sign-ins of other platforms during development. They are read from
// the file development.json next to the assets folder. The file is never checked in. Example:
//
//   {"facebook": {"id": "me", "name": "Robin", "credential": "any"}, "google": {…}}
//
// "appleId" and "gameCenter" are read, too. A missing identity has an empty id.
class TestUserConfig {
 public:
  static net::ThirdBindInfo GetFBTestUser();
  static net::ThirdBindInfo GetGoogleTestUser();
  static net::ThirdBindInfo GetAppleGameCenterTestUser();
  static net::ThirdBindInfo GetAppleIdTestUser();
};

}  // namespace racer::launch

#endif
