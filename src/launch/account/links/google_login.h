#pragma once

#include <functional>
#include <memory>
#include <string>

#include "net/account/account_records.h"

namespace racer::launch {

enum class SignInInteractivity { NoPrompt, CanPromptAlways, CanPromptOnce };
enum class SignInStatus {
  Success,
  UiSignInRequired,
  DeveloperError,
  NetworkError,
  InternalError,
  Canceled,
  AlreadyInProgress,
  Failed,
  NotAuthenticated
};
BOOST_DESCRIBE_ENUM(SignInStatus, Success, UiSignInRequired, DeveloperError, NetworkError,
                    InternalError, Canceled, AlreadyInProgress, Failed, NotAuthenticated)
inline const char* GetName(SignInStatus status) {
  return boost::describe::enum_to_string(status, "Unknown");
}

// The functions of Google Play Games that the game uses. By default they behave as on a device
// without Play Games. A platform with Play Games assigns its own implementation to Current.
class PlayGamesSdk {
 public:
  virtual ~PlayGamesSdk() = default;
  virtual bool IsAvailable() const { return false; }
  // Called once per process, before the first sign-in. From then on, each sign-in also requests a
  // code for the account service, but does not force a new refresh token.
  virtual void Activate() {}
  virtual bool IsAuthenticated() const { return false; }
  virtual void Authenticate(SignInInteractivity, std::function<void(SignInStatus)> done) {
    done(SignInStatus::Failed);
  }
  virtual void SignOut() {}
  virtual std::string GetUserId() const { return {}; }
  virtual std::string GetUserDisplayName() const { return {}; }
  virtual std::string GetServerAuthCode() const { return {}; }
  // Requests another code for the account service without signing in again.
  virtual void GetAnotherServerAuthCode(std::function<void(std::string)> done) { done({}); }

  static inline std::unique_ptr<PlayGamesSdk> Current = std::make_unique<PlayGamesSdk>();
};

class GoogleLogin {
 public:
  // Reports the result to one of the handlers. `onLoginFail` may be empty.
  static void Login(std::function<void(net::ThirdBindInfo)> onLoginSuccess,
                    std::function<void(SignInStatus)> onLoginFail, SignInInteractivity signInType);
  static void Logout() { PlayGamesSdk::Current->SignOut(); }
  static bool IsPlayServicesAvailable() { return PlayGamesSdk::Current->IsAvailable(); }

 private:
  static void Activate();
  static inline bool isActivate = false;
};

}  // namespace racer::launch
