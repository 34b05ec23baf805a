#pragma once

#include "engine/task/task.h"
#include "launch/account/account_settings.h"

namespace racer::core {
struct EventHomeLoadEnd;
}

namespace racer::launch {

// Signs players in and out, and links platforms to their accounts. When the signed-in user changes,
// EventLogout ends the running game, and EventLoginDone launches it for the new user.
class AccountFlow {
 public:
  // Call at startup, after NetworkSettings::SetDomain.
  static void OnInit();
  // Signs in the last user of this device or, if there is none, its guest. If that fails, the
  // reconnect dialog opens, whose button tries again.
  static void LaunchLogin();

  // Links a platform to the player's account. If another account already owns the player's identity
  // there, and the player chooses to switch to that account, the game relaunches.
  static engine::Task<net::BindResult> BindPlatform(int acType);
  static engine::Task<net::LoginResult> Login(int accountType);
  static engine::Task<net::LoginResult> EmailLink(std::string email, std::string code);
  static engine::Task<net::BindResult> EmailBind(std::string email, std::string code,
                                                 net::LoginUserInfo userInfo);

  // Ends the running game. With `clearData`, also signs out and deletes all preferences.
  static void Logout(bool clearData);
  // Relaunches the game for the same user.
  static void ReLogin();
  // Signs in again and relaunches the game. Needed after the server has refused an expired token,
  // because no user is signed in then, and the game cannot just reconnect.
  static void SignInAgain();
  static void ApplyLinkUser(const net::LoginUserInfo& userInfo);

 private:
  static void OnNetworkError(const std::string& error);
  static void RemindGuest(const core::EventHomeLoadEnd&);
  static engine::Task<> SignIn();
  static void LoginDone();
  static void SwitchFrom(const std::optional<net::LoginUserInfo>& before,
                         const std::optional<net::LoginUserInfo>& now);
};

// Shows AccountSDK's questions to the player in message boxes.
class AccountIntegrator : public IAccountIntegrator {
 public:
  void OnAutoLinkUser(const net::LoginUserInfo& userInfo) override;
  void WaitGuestBindChoose(int authType, Action positive, Action negative) override;
  void WaitAccountSwitch(int authType, Action positive, Action negative) override;
  bool FBClassicLoginEnable() override;
  static std::string GetAuthTypeStr(int authType);
};

}  // namespace racer::launch
