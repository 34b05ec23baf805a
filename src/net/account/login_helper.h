#pragma once

#include <optional>
#include <string>

#include "engine/base/singleton.h"
#include "net/account/account_records.h"

namespace racer::net {

// Keeps the record of the user who is signed in on this device. It persists across restarts, with
// its token encrypted. A guest's record is also kept when the preferences are deleted.
class LoginHelper : public engine::Singleton<LoginHelper> {
 public:
  static constexpr const char* PREF_KEY = "UserAuth";

  // Reads the stored record if none is in memory.
  static std::optional<LoginUserInfo> GetLoginUserInfo();
  static void SaveUserInfo(const LoginUserInfo& userInfo);
  static void DeleteUserInfo();

  static std::optional<LoginUserInfo> GetGuestUserInfo();
  static void SaveGuestUserInfo(const LoginUserInfo& userInfo);
  static void DeleteGuestUserInfo();

  // Call when the account has been deleted. The next launch signs in from scratch.
  static void ForgetUser();
  // Call when the servers refuse the token. A guest is forgotten and gets a new token for the
  // device. For other users, GetExpiredUser still returns who they are and how they signed in.
  static void ForgetToken();
  static std::optional<LoginUserInfo> GetExpiredUser();
  // Remembers that the player could not sign in again and plays as a guest, until TakeIsSignedOut
  // is called.
  static void SetIsSignedOut();
  static bool TakeIsSignedOut();
  // Whether the user can sign in again with nothing but this device.
  static bool IsGuestOfDevice();

  // Whether the signed-in user has linked this AuthType. With AuthType::None, whether any user is
  // signed in.
  static bool IsLogin(int authType);
  // GetUserId and GetUserToken return an empty text until the launch has signed in a user.
  static std::string GetUserId();
  static std::string GetUserToken();
  static bool IsSelf(const std::string& userId) { return userId == GetUserId(); }

  // Set when a guest has tried to link an identity that belongs to another account. Describes that
  // account.
  std::optional<LoginUserInfo> LinkUser;

 private:
  friend Singleton;
  LoginHelper() = default;

  std::optional<LoginUserInfo> userInfo;
};

}  // namespace racer::net
