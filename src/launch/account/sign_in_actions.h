#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/task/task.h"
#include "launch/account/account_settings.h"
#include "launch/account/login_client.h"

// The steps of a login or link that wait for another platform or for the player.
namespace racer::launch {

// Lets the player sign in on another platform, and returns their identity there.
class ThirdAction {
 public:
  static constexpr std::int32_t NoIdentity = -1;  // the platform refused, or the player gave up
  struct ThirdLinkResult {
    std::int32_t code = 0;  // NoIdentity, or the service's code after an e-mail login
    std::string msg;
    std::optional<net::ThirdBindInfo> thirdInfo;
    bool IsSuccessful() const { return thirdInfo.has_value(); }
  };

  ThirdAction(const LoginClient& client, const AccountSettings& settings)
      : client(client), settings(settings) {}

  // Returns no identity for a type that has no platform.
  engine::Task<ThirdLinkResult> Login(int authType) const;
  engine::Task<ThirdLinkResult> FacebookLink() const;
  engine::Task<ThirdLinkResult> GoogleLink() const;
  engine::Task<ThirdLinkResult> AppleIdLink() const;
  engine::Task<ThirdLinkResult> GameCenterLink() const;
  engine::Task<ThirdLinkResult> EmailLogin(std::string email, std::string code) const;

 private:
  using OnSuccess = std::function<void(net::ThirdBindInfo)>;
  using OnFailure = std::function<void(std::string)>;
  using Start = std::function<void(OnSuccess, OnFailure)>;
  engine::Task<ThirdLinkResult> Link(int authType, Start start) const;

  const LoginClient& client;
  const AccountSettings& settings;
};

// Asks the player through the game's IAccountIntegrator.
class InputAction {
 public:
  explicit InputAction(const AccountSettings& settings) : settings(settings) {}

  // Whether to link the new identity to the stored guest's account.
  engine::Task<bool> HandleThirdPartWhenBind(net::ThirdBindInfo thirdInfo) const;
  // Whether to switch to the account that owns the identity.
  engine::Task<bool> WaitAccountSwitch(net::ThirdBindInfo thirdInfo) const;

 private:
  using Question = void (IAccountIntegrator::*)(int, IAccountIntegrator::Action,
                                                IAccountIntegrator::Action);
  engine::Task<bool> Ask(Question question, int authType) const;

  const AccountSettings& settings;
};

// Links a guest to the device's Google account without asking the player.
class AsyncLinkAction {
 public:
  // Set to 1 if another account owns the Google identity. The link is then not tried again.
  static constexpr const char* AutoBindPlatformKey = "auto_bind_platform";

  AsyncLinkAction(const LoginClient& client, const AccountSettings& settings)
      : client(client), settings(settings) {}

  void Link() const;
  static void AddAutoBindState();

 private:
  engine::Task<> Bind(net::ThirdBindInfo identity, net::LoginUserInfo current) const;

  const LoginClient& client;
  const AccountSettings& settings;
};

}  // namespace racer::launch
