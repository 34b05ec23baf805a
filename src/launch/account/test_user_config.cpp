/*
 * Supplies the test identities from a JSON file. Each getter selects one member of TestUsers, and
 * Read loads the file again on every call, so an edit takes effect without a restart.
 */
#include "launch/account/test_user_config.h"

#ifdef RACER_DEVELOPMENT

#include "engine/data/asset_files.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace racer::launch {
namespace {

// The member names are the keys in the file.
struct TestUsers {
  net::ThirdBindInfo facebook, google, appleId, gameCenter;
  BOOST_DESCRIBE_CLASS(TestUsers, (), (facebook, google, appleId, gameCenter), (), ())
};

net::ThirdBindInfo Read(net::ThirdBindInfo TestUsers::*user, int authType) {
  const auto file = engine::GetAssetsFolder().parent_path() / "development.json";
  TestUsers users;
  // Without the file, the users keep their default values.
  if (const auto text = engine::ReadFile(file)) {
    engine::ReadJsonOrLog(*text, users, "development.json");
  }
  (users.*user).authType = authType;
  // The type comes from the getter and replaces one that was read from the file.
  return users.*user;
}

}  // namespace

net::ThirdBindInfo TestUserConfig::GetFBTestUser() {
  return Read(&TestUsers::facebook, net::AuthType::Facebook);
}
net::ThirdBindInfo TestUserConfig::GetGoogleTestUser() {
  return Read(&TestUsers::google, net::AuthType::Google);
}
net::ThirdBindInfo TestUserConfig::GetAppleGameCenterTestUser() {
  return Read(&TestUsers::gameCenter, net::AuthType::AppleGameCenter);
}
net::ThirdBindInfo TestUserConfig::GetAppleIdTestUser() {
  return Read(&TestUsers::appleId, net::AuthType::AppleId);
}

}  // namespace racer::launch

#endif
