#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/object.h"
#include "launch/account/account_settings.h"

namespace racer::launch {

// The functions of Facebook's SDK that the game uses. By default they behave as on a device without
// the SDK. A platform that has it assigns its own implementation to Current.
class FacebookSdk {
 public:
  using Done = std::function<void()>;
  using Permissions = std::vector<std::string>;
  struct AccessToken {
    std::string tokenString, userId;
  };
  struct AuthenticationToken {
    std::string tokenString, nonce;
  };
  struct Profile {
    std::string userId, name, email;
  };

  virtual ~FacebookSdk() = default;
  virtual bool IsAvailable() const { return false; }
  virtual bool IsInitialized() const { return false; }
  // The second function is called whenever the SDK covers the game or uncovers it.
  virtual void Init(Done done, std::function<void(bool isGameShown)>) { done(); }
  virtual void ActivateApp() {}
  virtual void LogInWithReadPermissions(const Permissions&, Done done) { done(); }
  virtual void LogInWithLimitedTracking(const Permissions&, const std::string& /*nonce*/,
                                        Done done) {
    done();
  }
  virtual bool IsLoggedIn() const { return false; }
  virtual void LogOut() {}
  // Queries the Graph API. The reply is JSON, or nothing if the query fails.
  virtual void Query(const std::string&, std::function<void(std::optional<std::string>)> done) {
    done({});
  }
  virtual AccessToken GetAccessToken() const { return {}; }
  virtual AuthenticationToken GetAuthenticationToken() const { return {}; }
  virtual std::optional<Profile> GetProfile() const { return {}; }

  static inline std::unique_ptr<FacebookSdk> Current = std::make_unique<FacebookSdk>();
};

enum class FBLoginType { Classic = 1, Limited = 2 };

// One attempt to sign in with Facebook. Set both handlers, then call Login, which reports its
// result to one of them.
class FacebookLogin : public engine::Tracked {
 public:
  // The preference that keeps the access token of the last sign-in, encrypted.
  static constexpr const char* KEY_ACCESS_TOKEN = "asstkn";

  explicit FacebookLogin(const AccountSettings& settings) : settings(settings) {}

  std::function<void(net::ThirdBindInfo)> OnLoginSuccess;
  std::function<void(std::string)> OnLoginFail;

  void Login();
  static void Logout();

 private:
  void FBInitCallback();
  void FailUnlessInitialized();
  void DoLogin();
  void ClassicCallback();
  void RequestProfile();
  void HandleProfile(std::optional<std::string> result);
  void LimitedCallback();
  void HandleLimitedProfile();
  void NotifySuccess(net::ThirdBindInfo info) const;
  void NotifyError(const char* error) const;

  const AccountSettings& settings;
  std::string nonce;  // proves that the answer belongs to this attempt
};

}  // namespace racer::launch
