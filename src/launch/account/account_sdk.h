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

  // The stored user, else the stored guest, else the guest of this device. Nothing when the service
  // refuses.
  static engine::Task<std::optional<LoginUserInfo>> LaunchLogin();
  static engine::Task<LoginResult> Login(int authType);
  static engine::Task<LoginResult> EmailLogin(std::string email, std::string code);
  // Adds an identity to the user's account. When it has another owner and the player wants to
  // switch, the result holds that account.
  static engine::Task<BindResult> BindPlatform(int authType, LoginUserInfo userInfo);
  static engine::Task<BindResult> EmailBind(std::string email, std::string code,
                                            LoginUserInfo userInfo);
  // Has a verification code sent.
  static engine::Task<net::Resp<>> EmailLogin(std::string email);
  static engine::Task<net::Resp<>> AccountDelete();
  static void Logout();
  static void AutoLink();

  // Whether a development identity stands in for that platform.
  static bool HasTestUser(int authType);
  static void Log(std::string_view text);

 private:
  using LinkResult = ThirdAction::ThirdLinkResult;

  static engine::Task<LoginResult> LoginGame(int authType, LinkResult linkResult);
  static engine::Task<LoginResult> LoginFailedToGetNew(ThirdBindInfo thirdInfo);
  static engine::Task<LoginResult> ThirdPartBind(ThirdBindInfo thirdInfo, LoginUserInfo userInfo);
  static engine::Task<LoginResult> ThirdPartRegister(ThirdBindInfo info);
  static engine::Task<std::optional<ThirdBindInfo>> Refresh(ThirdBindInfo thirdInfo);
  static engine::Task<BindResult> ThirdBindGame(LinkResult linkResult, LoginUserInfo userInfo);
  static engine::Task<BindResult> BindGame(ThirdBindInfo thirdInfo, LoginUserInfo userInfo);
  static void LogOutThirdPart(int authType);
  static void SaveUserInfo(const LoginUserInfo& userInfo);
};

}  // namespace racer::launch
