#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "net/account/account_records.h"

namespace racer::launch {

// What the account library leaves to the game: questions to the player, and one choice. Exactly one
// of the two actions runs later, on the main thread.
class IAccountIntegrator {
 public:
  using Action = std::function<void()>;

  virtual ~IAccountIntegrator() = default;
  // The automatic link found that the player's other identity belongs to this account.
  virtual void OnAutoLinkUser(const net::LoginUserInfo& userInfo) = 0;
  // Whether a new identity joins the guest's account (positive) or gets one of its own.
  virtual void WaitGuestBindChoose(int authType, Action positive, Action negative) = 0;
  // Whether to switch to the account that owns the identity (positive) or to stay.
  virtual void WaitAccountSwitch(int authType, Action positive, Action negative) = 0;
  // Which of Facebook's two sign-ins is used.
  virtual bool FBClassicLoginEnable() = 0;
};

struct AccountSettings {
  static constexpr int thirdLoginNoAccCode = 303;  // nobody has an account with that identity

  std::string deviceId;  // opens the guest's account: never log or show it
  // Identities for development, by AuthType. When there are any, they stand in for all platforms.
  std::map<int, net::ThirdBindInfo> testUserInfo;
  std::shared_ptr<IAccountIntegrator> integrator;
};

}  // namespace racer::launch
