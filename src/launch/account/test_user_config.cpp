#include "launch/account/test_user_config.h"

#ifdef RACER_DEVELOPMENT

#include "engine/data/asset_files.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace racer::launch {
namespace {

struct TestUsers {
  ThirdBindInfo facebook, google, appleId, gameCenter;
  BOOST_DESCRIBE_CLASS(TestUsers, (), (facebook, google, appleId, gameCenter), (), ())
};

ThirdBindInfo Read(ThirdBindInfo TestUsers::*user, int authType) {
  const auto file = engine::GetAssetsFolder().parent_path() / "development.json";
  TestUsers users;
  if (const auto text = engine::ReadFile(file)) {
    engine::ReadJson(*text, users, "development.json");
  }
  (users.*user).authType = authType;
  return users.*user;
}

}  // namespace

ThirdBindInfo TestUserConfig::GetFBTestUser() {
  return Read(&TestUsers::facebook, AuthType::Facebook);
}
ThirdBindInfo TestUserConfig::GetGoogleTestUser() {
  return Read(&TestUsers::google, AuthType::Google);
}
ThirdBindInfo TestUserConfig::GetAppleGameCenterTestUser() {
  return Read(&TestUsers::gameCenter, AuthType::AppleGameCenter);
}
ThirdBindInfo TestUserConfig::GetAppleIdTestUser() {
  return Read(&TestUsers::appleId, AuthType::AppleId);
}

}  // namespace racer::launch

#endif
