#pragma once

#include <string_view>

#include "launch/account/sign_in_actions.h"

namespace racer::launch {

// Signs players in as the guest of their device or with an identity of another platform. The game
// calls it through AccountFlow. Functions throw if the account service cannot be reached.
class AccountSDK {
 public:
  // Call once, before all other functions. Sends nothing.
  static void Startup(net::HttpSettings settings, net::HttpSettings emailSettings,
                      AccountSettings acSettings);

  // Returns the stored user, after a new sign-in if the token has expired. Otherwise returns the
  // guest of this device, or nothing if the service refuses the guest, too.
  static engine::Task<std::optional<net::LoginUserInfo>> LaunchLogin();
  static engine::Task<net::LoginResult> Login(int authType);
  static engine::Task<net::LoginResult> EmailLogin(std::string email, std::string code);
  // Links an identity to the user's account. If another account owns the identity, the result has
  // that account, and `isBind` is true if the player wants to switch to it.
  static engine::Task<net::BindResult> BindPlatform(int authType, net::LoginUserInfo userInfo);
  static engine::Task<net::BindResult> EmailBind(std::string email, std::string code,
                                                 net::LoginUserInfo userInfo);
  // Requests an e-mail with a verification code.
  static engine::Task<net::Resp<>> EmailLogin(std::string email);
  static engine::Task<net::Resp<>> AccountDelete();
  static void Logout();
  static void AutoLink();

  // Whether players can sign in with the platform on this device. Also true if a development
  // identity replaces the platform.
  static bool HasPlatform(int authType);
  static void Log(std::string_view text);

 private:
  using LinkResult = ThirdAction::ThirdLinkResult;

  static engine::Task<std::optional<net::LoginUserInfo>> LoginAgain(net::LoginUserInfo lost);
  static engine::Task<net::LoginResult> LoginGame(int authType, LinkResult linkResult);
  static engine::Task<net::LoginResult> LoginFailedToGetNew(net::ThirdBindInfo thirdInfo);
  static engine::Task<net::LoginResult> ThirdPartBind(net::ThirdBindInfo thirdInfo,
                                                      net::LoginUserInfo userInfo);
  static engine::Task<net::LoginResult> ThirdPartRegister(net::ThirdBindInfo info);
  static engine::Task<std::optional<net::ThirdBindInfo>> Refresh(net::ThirdBindInfo thirdInfo);
  static engine::Task<net::BindResult> ThirdBindGame(LinkResult linkResult,
                                                     net::LoginUserInfo userInfo);
  static engine::Task<net::BindResult> BindGame(net::ThirdBindInfo thirdInfo,
                                                net::LoginUserInfo userInfo);
  static void LogOutThirdPart(int authType);
  static void SaveUserInfo(const net::LoginUserInfo& userInfo);
};

}  // namespace racer::launch
