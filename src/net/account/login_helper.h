#pragma once

#include <optional>
#include <string>

#include "engine/base/singleton.h"
#include "net/account/account_records.h"

namespace racer::net {

// Who is signed in on this device: the one place that knows. The record outlives the program with
// its token encrypted; a guest's also outlives a wipe of the preferences.
class LoginHelper : public engine::Singleton<LoginHelper> {
 public:
  static constexpr const char* PREF_KEY = "UserAuth";

  // Reads the stored record when none is in memory yet.
  static std::optional<LoginUserInfo> GetLoginUserInfo();
  static void SaveUserInfo(const LoginUserInfo& userInfo);
  static void DeleteUserInfo();

  static std::optional<LoginUserInfo> GetGuestUserInfo();
  static void SaveGuestUserInfo(const LoginUserInfo& userInfo);
  static void DeleteGuestUserInfo();

  // For a deleted account: the next launch login signs in anew.
  static void ForgetUser();
  // For a token that the servers refuse. A guest gets another one for his device; of anybody else
  // it stays known who he is and how he has signed in.
  static void ForgetToken();
  static std::optional<LoginUserInfo> GetLostUser();
  // Who can't sign in that way any more plays as this device's guest. Tells it once.
  static void SetIsSignedOut();
  static bool TakeIsSignedOut();
  // Signed in by the device alone, which can be repeated at any time.
  static bool IsGuestOfDevice();

  // With AuthType::None whether anybody is signed in, else whether that platform is linked.
  static bool IsLogin(int authType);
  // These are empty until the launch login has run.
  static std::string GetUserId();
  static std::string GetUserToken();
  static bool IsSelf(const std::string& userId) { return userId == GetUserId(); }

  // The account to which an automatic link found the player's other identity to belong.
  std::optional<LoginUserInfo> LinkUser;

 private:
  friend Singleton;
  LoginHelper() = default;

  std::optional<LoginUserInfo> userInfo;
};

}  // namespace racer::net
