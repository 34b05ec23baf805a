#pragma once

#include "engine/task/task.h"
#include "launch/account/account_settings.h"

namespace racer::core {
struct EventHomeLoadEnd;
}

namespace racer::launch {

// The game's way to its accounts. Whenever somebody else is signed in, the bus tells it:
// EventLogout ends the running game, EventLoginDone launches it for the user whom LoginHelper names
// by then.
class AccountFlow {
 public:
  // Once, after NetworkSettings::SetDomain.
  static void OnInit();
  // Signs in whoever played last on this device, else its guest. What goes wrong ends at the
  // reconnect box, whose button tries again.
  static void LaunchLogin();

  // Adds a sign-in of the player to his account. The game starts anew when that one has another
  // account and he switches to it.
  static engine::Task<net::BindResult> BindPlatform(int acType);
  static engine::Task<net::LoginResult> Login(int accountType);
  static engine::Task<net::LoginResult> EmailLink(std::string email, std::string code);
  static engine::Task<net::BindResult> EmailBind(std::string email, std::string code,
                                                 net::LoginUserInfo userInfo);

  // Ends the running game; with clearData also signs out and forgets all that is stored under the
  // preferences.
  static void Logout(bool clearData);
  // Starts the game anew.
  static void ReLogin();
  // The same with a new login. The game's server refuses a token that has become void; nobody is
  // signed in then, and the next attempt to connect has to begin here.
  static void SignInAnew();
  static void ApplyLinkUser(const net::LoginUserInfo& userInfo);

 private:
  static void OnNetworkError(const std::string& error);
  static void RemindGuest(const core::EventHomeLoadEnd&);
  static engine::Task<> SignIn();
  static void LoginDone();
  static void SwitchFrom(const std::optional<net::LoginUserInfo>& before,
                         const std::optional<net::LoginUserInfo>& now);
};

// Asks the player in message boxes.
class AccountIntegrator : public IAccountIntegrator {
 public:
  void OnAutoLinkUser(const net::LoginUserInfo& userInfo) override;
  void WaitGuestBindChoose(int authType, Action positive, Action negative) override;
  void WaitAccountSwitch(int authType, Action positive, Action negative) override;
  bool FBClassicLoginEnable() override;
  static std::string GetAuthTypeStr(int authType);
};

}  // namespace racer::launch
