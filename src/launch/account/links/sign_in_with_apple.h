#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/data/authored_event.h"
#include "net/account/account_records.h"

namespace racer::launch {

// The native side of Apple's sign-in. As it stands it answers like a machine without it; a platform
// that has it puts its own in Current, which answers through the callbacks of SignInWithApple.
class AppleSdk {
 public:
  virtual ~AppleSdk() = default;
  virtual bool IsAvailable() const { return false; }
  virtual void Login();
  virtual void GetCredentialState(const std::string& userID);

  static inline std::unique_ptr<AppleSdk> Current = std::make_unique<AppleSdk>();
};

// Speaks to Apple's sign-in as long as it stands in the scene. One login and one question about a
// user's state can be under way at a time.
class SignInWithApple : public engine::Component {
 public:
  enum class UserDetectionStatus { LikelyReal, Unknown, Unsupported };
  enum class UserCredentialState { Revoked, Authorized, NotFound };
  struct UserInfo {
    std::string userId, email, displayName;
    std::string idToken;  // never log or show it
    std::string error;
    UserDetectionStatus userDetectionStatus = UserDetectionStatus::LikelyReal;
  };
  struct CallbackArgs {
    UserCredentialState credentialState = UserCredentialState::Revoked;
    UserInfo userInfo;
    std::string error;  // empty when all went well
  };
  using Callback = std::function<void(const CallbackArgs&)>;
  using SignInWithAppleEvent = engine::AuthoredEvent<const CallbackArgs&>;

  // Throw while another one is under way. Without a callback the events below tell the outcome.
  void Login();
  void Login(Callback callback);
  void GetCredentialState(const std::string& userID);
  void GetCredentialState(const std::string& userID, Callback callback);
  static bool IsSupportSignInWithAppleLogin() { return AppleSdk::Current->IsAvailable(); }

  // For the native side; a result of 0 is a failure.
  static void LoginCompletedCallback(int result, UserInfo info);
  static void GetCredentialStateCallback(UserCredentialState state);

  SignInWithAppleEvent onLogin, onCredentialState, onError;

  void OnUpdate() override;

 private:
  void TriggerOnLoginEvent(const CallbackArgs& args);
  void TriggerCredentialStateEvent(const CallbackArgs& args);
  void Trigger(const SignInWithAppleEvent& event, const CallbackArgs& args);

  static inline Callback s_LoginCompletedCallback, s_CredentialStateCallback;
  static inline std::deque<std::function<void()>> s_EventQueue;

  BOOST_DESCRIBE_CLASS(SignInWithApple, (Component), (onLogin, onCredentialState, onError), (), ())
};

// One attempt to sign in with Apple. Set the handlers, then Login; one of them is called.
class AppleAccountLogin : public engine::Tracked {
 public:
  std::function<void(net::ThirdBindInfo)> OnLoginSuccess;
  std::function<void(std::string)> OnLoginFail;

  void Login();

 private:
  void OnLogin(const SignInWithApple::CallbackArgs& args);
  void InitSignInWithApple();
  void ClearSignInWithApple();

  engine::Ref<SignInWithApple> signInWithApple;
};

}  // namespace racer::launch
