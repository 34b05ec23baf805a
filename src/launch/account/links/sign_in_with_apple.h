#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/data/template_event.h"
#include "net/account/account_records.h"

namespace racer::launch {

// The native code of Apple's sign-in. By default it behaves as on a device without this sign-in. A
// platform that has it assigns an implementation to Current, which reports results to
// LoginCompletedCallback and GetCredentialStateCallback.
class AppleSdk {
 public:
  virtual ~AppleSdk() = default;
  virtual bool IsAvailable() const { return false; }
  virtual void Login();
  virtual void GetCredentialState(const std::string& userID);

  static inline std::unique_ptr<AppleSdk> Current = std::make_unique<AppleSdk>();
};

// Signs in with Apple. One login and one request for a credential state can be under way at a time.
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
    std::string error;  // empty on success
  };
  using Callback = std::function<void(const CallbackArgs&)>;
  using SignInWithAppleEvent = engine::TemplateEvent<const CallbackArgs&>;

  // Throw if a request of the same kind is under way. The overloads without a callback raise the
  // events below.
  void Login();
  void Login(Callback callback);
  void GetCredentialState(const std::string& userID);
  void GetCredentialState(const std::string& userID, Callback callback);
  static bool IsSupportSignInWithAppleLogin() { return AppleSdk::Current->IsAvailable(); }

  // Called by native code. A result of 0 means failure.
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

// One attempt to sign in with Apple. Set both handlers, then call Login, which reports its result
// to one of them.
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
