#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "net/account/account_records.h"

namespace racer::launch {

// What AccountSDK leaves to the game: questions to the player, and a setting. One of the two
// actions of a question must be called later, on the main thread.
class IAccountIntegrator {
 public:
  using Action = std::function<void()>;

  virtual ~IAccountIntegrator() = default;
  // An automatic link has found that this account already owns the player's other identity.
  virtual void OnAutoLinkUser(const net::LoginUserInfo& userInfo) = 0;
  // Asks whether to link a new identity to the guest's account (positive) or to a new account.
  virtual void WaitGuestBindChoose(int authType, Action positive, Action negative) = 0;
  // Asks whether to switch to the account that owns the identity (positive) or to stay.
  virtual void WaitAccountSwitch(int authType, Action positive, Action negative) = 0;
  // Whether to use Facebook's classic sign-in instead of the limited one.
  virtual bool FBClassicLoginEnable() = 0;
};

struct AccountSettings {
  static constexpr int thirdLoginNoAccCode = 303;  // no account has that identity

  std::string deviceId;  // grants access to the guest's account; never log or show it
  // Identities for development, by AuthType. If there are any, they replace all platforms.
  std::map<int, net::ThirdBindInfo> testUserInfo;
  std::shared_ptr<IAccountIntegrator> integrator;
};

}  // namespace racer::launch
