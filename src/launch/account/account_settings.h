#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "net/account/account_records.h"

namespace racer::launch {

// Implemented by the game for AccountSDK. Each question has two actions. Call one of them on the
// main thread when the player has answered.
class IAccountIntegrator {
 public:
  using Action = std::function<void()>;

  virtual ~IAccountIntegrator() = default;
  // Called if the player's Google identity was not linked automatically, because the account in
  // `userInfo` already owns it.
  virtual void OnAutoLinkUser(const net::LoginUserInfo& userInfo) = 0;
  // Asks whether to link a new identity to the guest's account (positive) or to a new account.
  virtual void WaitGuestBindChoose(int authType, Action positive, Action negative) = 0;
  // Asks whether to switch to the account that owns the identity (positive) or to stay.
  virtual void WaitAccountSwitch(int authType, Action positive, Action negative) = 0;
  // Whether to use Facebook's classic sign-in instead of the limited one.
  virtual bool FBClassicLoginEnable() = 0;
};

struct AccountSettings {
  static constexpr int thirdLoginNoAccCode = 303;  // no account is linked to the identity

  std::string deviceId;  // grants access to the guest's account; never log or show it
  // Identities for development, by AuthType. Unless the map is empty, sign-ins use it instead of
  // the platforms.
  std::map<int, net::ThirdBindInfo> testUserInfo;
  std::shared_ptr<IAccountIntegrator> integrator;
};

}  // namespace racer::launch
