/*
 * Carries the results of Apple's sign-in from the native code to the game. A request stores its
 * callback in a static slot and calls AppleSdk::Current. The native code answers through a static
 * function, which empties the slot and runs the callback. The overloads without a callback occupy
 * the same slot and turn the answer into a queued event, which OnUpdate raises. AppleAccountLogin
 * uses the callback form and creates a scene object for each attempt.
 */
#include "launch/account/links/sign_in_with_apple.h"

#include "engine/base/delegate.h"

namespace racer::launch {

using engine::Bind;

RACER_COMPONENT(SignInWithApple);

void AppleSdk::Login() {
  SignInWithApple::LoginCompletedCallback(0, {.error = "not available on this device"});
}
void AppleSdk::GetCredentialState(const std::string&) {
  SignInWithApple::GetCredentialStateCallback(SignInWithApple::UserCredentialState::NotFound);
}

void SignInWithApple::Login() { Login(Bind<&SignInWithApple::TriggerOnLoginEvent>(this)); }

void SignInWithApple::Login(Callback callback) {
  if (s_LoginCompletedCallback) {
    throw std::logic_error("Login called while another login is in progress");
  }
  // The slot must be filled before the SDK is called, because the default AppleSdk answers from
  // within its own Login.
  s_LoginCompletedCallback = std::move(callback);
  AppleSdk::Current->Login();
}

void SignInWithApple::GetCredentialState(const std::string& userID) {
  GetCredentialState(userID, Bind<&SignInWithApple::TriggerCredentialStateEvent>(this));
}

void SignInWithApple::GetCredentialState(const std::string& userID, Callback callback) {
  if (userID.empty()) {
    throw std::invalid_argument("Credential state fetch called without a user id.");
  }
  if (s_CredentialStateCallback) {
    throw std::logic_error("Credential state fetch called while another request is in progress");
  }
  s_CredentialStateCallback = std::move(callback);
  AppleSdk::Current->GetCredentialState(userID);
}

void SignInWithApple::LoginCompletedCallback(int result, UserInfo info) {
  CallbackArgs args;
  if (result == 0) {
    args.error = info.error;
  } else {
    args.userInfo = std::move(info);
    // Success is recognized by an empty `error` in the arguments, which Trigger and OnLogin test.
    args.userInfo.error.clear();
  }
  // The slot is emptied before the callback runs, so the callback can start another login without
  // an exception.
  if (const Callback callback = std::exchange(s_LoginCompletedCallback, nullptr)) callback(args);
}

void SignInWithApple::GetCredentialStateCallback(UserCredentialState state) {
  const Callback callback = std::exchange(s_CredentialStateCallback, nullptr);
  if (callback) callback({.credentialState = state});
}

void SignInWithApple::TriggerOnLoginEvent(const CallbackArgs& args) { Trigger(onLogin, args); }
void SignInWithApple::TriggerCredentialStateEvent(const CallbackArgs& args) {
  Trigger(onCredentialState, args);
}
void SignInWithApple::Trigger(const SignInWithAppleEvent& event, const CallbackArgs& args) {
  // `told` refers to a member of this component. The Ref is tested first, so the event is dropped
  // if the component is gone by then.
  s_EventQueue.push_back([self = engine::Ref<SignInWithApple>(this),
                          &told = args.error.empty() ? event : onError, args] {
    if (self) told.Raise(args);
  });
}

void SignInWithApple::OnUpdate() {
  while (!s_EventQueue.empty()) {
    // Taken off the queue before it runs, so an action can add further events. This loop raises
    // those too.
    const std::function<void()> action = std::move(s_EventQueue.front());
    s_EventQueue.pop_front();
    action();
  }
}

void AppleAccountLogin::Login() {
  InitSignInWithApple();
  signInWithApple->Login(Bind<&AppleAccountLogin::OnLogin>(this));
}

void AppleAccountLogin::InitSignInWithApple() {
  ClearSignInWithApple();
  signInWithApple = &engine::SceneObject::Create("SignInWithApple").AddComponent<SignInWithApple>();
}

void AppleAccountLogin::ClearSignInWithApple() {
  if (signInWithApple) engine::Destroy(&signInWithApple->GetObject());
}

void AppleAccountLogin::OnLogin(const SignInWithApple::CallbackArgs& args) {
  ClearSignInWithApple();
  if (!args.error.empty()) {
    if (OnLoginFail) OnLoginFail("Errors occurred: " + args.error);
    return;
  }
  net::ThirdBindInfo info;
  info.id = args.userInfo.userId;
  info.name = args.userInfo.displayName;
  info.authType = net::AuthType::AppleId;
  info.credential = args.userInfo.idToken;
  info.email = args.userInfo.email;
  if (OnLoginSuccess) OnLoginSuccess(std::move(info));
}

}  // namespace racer::launch
