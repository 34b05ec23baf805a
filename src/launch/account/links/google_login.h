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

// The calls of Google Play Games that the game makes. As it stands it answers like a machine
// without it; a platform that has it puts its own in Current.
class PlayGamesSdk {
 public:
  virtual ~PlayGamesSdk() = default;
  virtual bool IsAvailable() const { return false; }
  // Once a process. Asks for codes for the account service, without a forced refresh.
  virtual void Activate() {}
  virtual bool IsAuthenticated() const { return false; }
  virtual void Authenticate(SignInInteractivity, std::function<void(SignInStatus)> done) {
    done(SignInStatus::Failed);
  }
  virtual void SignOut() {}
  virtual std::string GetUserId() const { return {}; }
  virtual std::string GetUserDisplayName() const { return {}; }
  virtual std::string GetServerAuthCode() const { return {}; }
  // A further one, without signing in again.
  virtual void GetAnotherServerAuthCode(std::function<void(std::string)> done) { done({}); }

  static inline std::unique_ptr<PlayGamesSdk> Current = std::make_unique<PlayGamesSdk>();
};

class GoogleLogin {
 public:
  // One of the handlers is called; the second may be empty.
  static void Login(std::function<void(net::ThirdBindInfo)> onLoginSuccess,
                    std::function<void(SignInStatus)> onLoginFail, SignInInteractivity signInType);
  static void Logout() { PlayGamesSdk::Current->SignOut(); }
  static bool IsPlayServicesAvailable() { return PlayGamesSdk::Current->IsAvailable(); }

 private:
  static void Activate();
  static inline bool isActivate = false;
};

}  // namespace racer::launch
