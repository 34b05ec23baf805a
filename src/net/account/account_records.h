#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/type_description.h"

// What the account service and the sign-ins of other platforms send about a player. The members are
// named as on the wire and in stored files.
namespace racer::net {

// The ways to sign in, numbered as in the account service.
struct AuthType {
  static constexpr int None = 0;
  static constexpr int Facebook = 1;
  static constexpr int Google = 2;
  static constexpr int AppleId = 3;
  static constexpr int Guest = 4;  // identified by the device only
  static constexpr int AppleGameCenter = 5;
  static constexpr int Email = 10;
};

struct LoginUserInfo {
  std::int32_t userId = 0;
  std::string name, profile;
  std::string token;                           // grants access to the account; never log or show it
  std::int32_t authType = AuthType::Guest;     // last used on this device
  std::vector<std::int32_t> login_auth_types;  // all ways that are linked to the account

  bool IsValid() const { return userId != 0 && !token.empty(); }

  BOOST_DESCRIBE_CLASS(LoginUserInfo, (),
                       (userId, name, profile, token, authType, login_auth_types), (), ())
};

struct BindUserInfo : LoginUserInfo {
  std::int32_t thirdStatus = 0;

  // Whether the identity to link already belongs to an account. This record then describes that
  // account.
  bool IsBind() const { return thirdStatus == 1; }

  BOOST_DESCRIBE_CLASS(BindUserInfo, (LoginUserInfo), (thirdStatus), (), ())
};

// A player's identity on another platform, with the credential that proves it.
struct ThirdBindInfo {
  std::string id, name;
  std::int32_t authType = 0;
  std::string email;
  std::string credential;  // never log or show it
  std::string picture;
  // Game Center proves an identity with two values: `credential` and this one.
  std::string gameCenter;
  std::string ext;  // for Facebook: the FBLoginType that was used

  BOOST_DESCRIBE_CLASS(ThirdBindInfo, (),
                       (id, name, authType, email, credential, picture, gameCenter, ext), (), ())
};

struct QivLoginInfo {
  std::string email, code;
  BOOST_DESCRIBE_CLASS(QivLoginInfo, (), (email, code), (), ())
};
struct QivBindInfo {
  std::string token;
  BOOST_DESCRIBE_CLASS(QivBindInfo, (), (token), (), ())
};

struct LoginResult {
  std::int32_t code = 0;
  std::string msg;
  bool successful = false;
  std::optional<LoginUserInfo> userInfo;
};

struct BindResult {
  std::int32_t code = 0;
  std::string msg;
  bool isBind = false;
  std::optional<LoginUserInfo> userInfo;
};

}  // namespace racer::net
