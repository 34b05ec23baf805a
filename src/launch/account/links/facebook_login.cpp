/*
 * Signs in with Facebook in the classic or the limited way and turns the answer into a
 * ThirdBindInfo. Login initializes the SDK if necessary, then DoLogin lets the integrator choose
 * the way. The classic way queries the profile from the Graph API, and the limited way reads it
 * from the SDK and checks the nonce. Both end in NotifySuccess or NotifyError, which call the
 * handlers set by the owner.
 */
#include "launch/account/links/facebook_login.h"

#include <openssl/rand.h>

#include <array>

#include "engine/base/delegate.h"
#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "engine/data/secrets.h"
#include "engine/loop/time_freeze.h"
#include "engine/task/waits.h"

namespace racer::launch {

using engine::Bind;

namespace {

constexpr const char* InitError = "Failed to Initialize the Facebook SDK!";
constexpr const char* Disconnected = "key_disconnect_reminder";
constexpr double SecondsToInitialize = 10;

const FacebookSdk::Permissions permissions = {"public_profile", "email", "gaming_profile",
                                              "gaming_user_picture"};

// The user's ID is not read from the query, because HandleProfile takes it from the access token.
struct GraphProfile {
  std::string name, email;
  BOOST_DESCRIBE_CLASS(GraphProfile, (), (name, email), (), ())
};

// Looks up Current at each call, so an implementation that a platform assigns later is used, too.
FacebookSdk& Sdk() { return *FacebookSdk::Current; }

// Turns 16 random bytes into 32 hexadecimal digits. The format keeps leading zeros, so the byte 7
// becomes "07" and the length never varies.
std::string MakeNonce() {
  std::array<unsigned char, 16> bytes;
  if (RAND_bytes(bytes.data(), static_cast<int>(bytes.size())) != 1) {
    throw std::runtime_error("no random numbers for a sign-in");
  }
  std::string text;
  for (const unsigned char byte : bytes) text += fmt::format("{:02x}", byte);
  return text;
}

// Fills the gaps that a profile may have: an empty name becomes the user's ID, and an empty e-mail
// becomes a made-up one that starts with "fb" and the ID. The domain "invalid" is reserved, so no
// mail can reach anyone there. `ext` is "1" for a classic sign-in and "2" for a limited one.
net::ThirdBindInfo Describe(const std::string& userId, const std::string& name,
                            const std::string& email, const std::string& credential,
                            FBLoginType type) {
  net::ThirdBindInfo info;
  info.id = userId;
  info.name = name.empty() ? userId : name;
  info.authType = net::AuthType::Facebook;
  info.email = email.empty() ? "fb" + userId + "@players.invalid" : email;
  info.credential = credential;
  info.picture = "https://graph.facebook.com/" + userId + "/picture?type=large";
  info.ext = std::to_string(static_cast<int>(type));
  return info;
}

// Stops the game's time while the SDK covers the game. The TimeFreeze is static, because the SDK
// may cover the game for longer than the FacebookLogin exists.
void StopWhileHidden(bool isGameShown) {
  static std::optional<engine::TimeFreeze> whileHidden;
  if (isGameShown) {
    whileHidden.reset();
  } else {
    // Replaces a TimeFreeze that is still there, so one call with `isGameShown` true is enough to
    // let time run again.
    whileHidden.emplace();
  }
}

// Takes the action by value, because the task must own it until the wait is over.
engine::Task<> RunLater(double seconds, std::function<void()> action) {
  co_await engine::Seconds(seconds);
  action();
}

void EndSession() {
  Sdk().ActivateApp();
  Sdk().LogOut();
}

}  // namespace

void FacebookLogin::Login() {
  if (Sdk().IsInitialized()) {
    FBInitCallback();
  } else {
    Sdk().Init(Bind<&FacebookLogin::FBInitCallback>(this),
               [check = Bind<&FacebookLogin::FailUnlessInitialized>(this)](bool isGameShown) {
                 StopWhileHidden(isGameShown);
                 // The SDK may never call back after the player returns to the game. Ten seconds
                 // after each return, the check reports a failure if the SDK is still not
                 // initialized, and otherwise does nothing.
                 if (isGameShown) engine::StartTask(RunLater(SecondsToInitialize, check));
               });
  }
}

// Static, so it needs no attempt and calls no handlers. The SDK must be initialized before its
// session can end, even if the player has not used Facebook since the game started.
void FacebookLogin::Logout() {
  if (Sdk().IsInitialized()) {
    EndSession();
  } else {
    Sdk().Init(&EndSession, &StopWhileHidden);
  }
}

// Also called directly by Login if the SDK is already initialized, so both cases activate the app
// before they sign in.
void FacebookLogin::FBInitCallback() {
  if (!Sdk().IsInitialized()) return NotifyError(InitError);
  Sdk().ActivateApp();
  DoLogin();
}

void FacebookLogin::FailUnlessInitialized() {
  if (!Sdk().IsInitialized()) NotifyError(InitError);
}

void FacebookLogin::DoLogin() {
  if (!Sdk().IsInitialized()) return NotifyError("Facebook SDK is not inited yet!");
  if (settings.integrator->FBClassicLoginEnable()) {
    Sdk().LogInWithReadPermissions(permissions, Bind<&FacebookLogin::ClassicCallback>(this));
    return;
  }
  // Each limited attempt gets a new nonce before the request. HandleLimitedProfile compares it
  // with the one in the answer.
  nonce = MakeNonce();
  Sdk().LogInWithLimitedTracking(permissions, nonce, Bind<&FacebookLogin::LimitedCallback>(this));
}

// The callback carries no result, so the SDK's state tells whether the sign-in succeeded. A
// cancelled one is reported as a disconnection.
void FacebookLogin::ClassicCallback() {
  Sdk().IsLoggedIn() ? RequestProfile() : NotifyError(Disconnected);
}

void FacebookLogin::RequestProfile() {
  Sdk().Query("/me?fields=id,first_name,last_name,name,email,picture",
              Bind<&FacebookLogin::HandleProfile>(this));
}

// Fails only if the query returned nothing. A name or e-mail missing from the profile does not
// stop the sign-in, because Describe replaces it.
void FacebookLogin::HandleProfile(std::optional<std::string> result) {
  if (!result) return NotifyError("No IResult!");
  GraphProfile profile;
  engine::ReadJsonOrLog(*result, profile, "a Facebook profile");
  const FacebookSdk::AccessToken token = Sdk().GetAccessToken();
  if (!token.tokenString.empty()) {
    engine::Preferences::SetString(KEY_ACCESS_TOKEN, engine::EncryptSecret(token.tokenString));
  }
  NotifySuccess(
      Describe(token.userId, profile.name, profile.email, token.tokenString, FBLoginType::Classic));
}

void FacebookLogin::LimitedCallback() {
  Sdk().IsLoggedIn() ? HandleLimitedProfile() : NotifyError(Disconnected);
}

void FacebookLogin::HandleLimitedProfile() {
  const std::optional<FacebookSdk::Profile> profile = Sdk().GetProfile();
  if (!profile) return NotifyError("No IResult!");
  const FacebookSdk::AuthenticationToken token = Sdk().GetAuthenticationToken();
  // A different nonce means that the token answers another request, so it must not be passed on as
  // this attempt's credential.
  if (token.nonce != nonce) return NotifyError(Disconnected);
  NotifySuccess(Describe(profile->userId, profile->name, profile->email, token.tokenString,
                         FBLoginType::Limited));
}

void FacebookLogin::NotifySuccess(net::ThirdBindInfo info) const {
  if (OnLoginSuccess) OnLoginSuccess(std::move(info));
}
void FacebookLogin::NotifyError(const char* error) const {
  if (OnLoginFail) OnLoginFail(error);
}

}  // namespace racer::launch
