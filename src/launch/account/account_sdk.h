#pragma once

#include <string_view>

#include "launch/account/sign_in_actions.h"

namespace racer::launch {

// Signs players in: as guests by their device, or with an identity of another platform. The game's
// AccountFlow stands before it. What fails on the way to the account service is thrown.
class AccountSDK {
 public:
  // Once, before all others. Sends nothing.
  static void Startup(net::HttpSettings settings, net::HttpSettings emailSettings,
                      AccountSettings acSettings);

  // The stored user, who may have to sign in on his platform again; else the stored guest, else the
  // guest of this device. Nothing when the service refuses that one, too.
  static engine::Task<std::optional<net::LoginUserInfo>> LaunchLogin();
  static engine::Task<net::LoginResult> Login(int authType);
  static engine::Task<net::LoginResult> EmailLogin(std::string email, std::string code);
  // Adds an identity to the user's account. When it has another owner and the player wants to
  // switch, the result holds that account.
  static engine::Task<net::BindResult> BindPlatform(int authType, net::LoginUserInfo userInfo);
  static engine::Task<net::BindResult> EmailBind(std::string email, std::string code,
                                                 net::LoginUserInfo userInfo);
  // Has a verification code sent.
  static engine::Task<net::Resp<>> EmailLogin(std::string email);
  static engine::Task<net::Resp<>> AccountDelete();
  static void Logout();
  static void AutoLink();

  // Whether that platform can tell here who the player is, or a development identity stands in for
  // it.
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
