#include "engine/data/preferences.h"
#include "engine/data/secrets.h"
#include "launch/account/account_extension.h"
#include "launch/account/account_panel.h"
#include "launch/account/account_sdk.h"
#include "launch/account/links/facebook_login.h"
#include "launch/account/links/game_center_verify.h"
#include "launch/account/links/google_login.h"
#include "launch/account/links/sign_in_with_apple.h"
#include "support/engine_test.h"

namespace racer::launch {
namespace {

// A Facebook SDK that answers within the call. The defaults describe a successful login, and a
// test changes single fields to make one step of it go wrong.
struct FakeFacebook : FacebookSdk {
  // Starts as not ready, so a login has to call Init before it can go on.
  bool isReady = false, isLoggedIn = true;
  // No value stands for a query that brought no result, which differs from an empty JSON object.
  std::optional<std::string> answer = R"({"name":"Robin","email":"robin@example.com"})";
  Profile profile{"77", "", ""};
  AuthenticationToken token{"proof", ""};
  bool keepsNonce = true;

  bool IsInitialized() const override { return isReady; }
  void Init(Done done, std::function<void(bool)>) override {
    isReady = true;
    done();
  }
  void LogInWithLimitedTracking(const Permissions&, const std::string& nonce, Done done) override {
    // The token normally carries the nonce of the request. With keepsNonce off it carries a
    // different one, like a token issued for another login.
    token.nonce = keepsNonce ? nonce : "another";
    done();
  }
  bool IsLoggedIn() const override { return isLoggedIn; }
  void Query(const std::string&, std::function<void(std::optional<std::string>)> done) override {
    done(answer);
  }
  AccessToken GetAccessToken() const override { return {"proof", "77"}; }
  AuthenticationToken GetAuthenticationToken() const override { return token; }
  std::optional<Profile> GetProfile() const override { return profile; }
};

// Only the choice between classic and limited login matters here. The other methods ignore their
// callbacks, so a flow that waited for one would not continue.
struct Choices : IAccountIntegrator {
  bool isClassic = true;
  void OnAutoLinkUser(const net::LoginUserInfo&) override {}
  void WaitGuestBindChoose(int, Action, Action) override {}
  void WaitAccountSwitch(int, Action, Action) override {}
  bool FBClassicLoginEnable() override { return isClassic; }
};

class PlatformSignInTest : public test::EngineTest {
 protected:
  // Removes the identities of other tests.
  PlatformSignInTest() { AccountSDK::Startup({}, {}, {"device", {}, nullptr}); }
  // Puts the plain SDKs back, because a fake left in Current would be used by the tests that
  // follow.
  ~PlatformSignInTest() override {
    FacebookSdk::Current = std::make_unique<FacebookSdk>();
    PlayGamesSdk::Current = std::make_unique<PlayGamesSdk>();
  }
  // Joins six fields with single spaces. An empty field shows as two spaces in a row, or as a
  // trailing space if it is the last.
  static std::string Describe(const net::ThirdBindInfo& info) {
    return fmt::format("{} {} {} {} {} {}", info.authType, info.id, info.name, info.email,
                       info.credential, info.ext);
  }
};

TEST_F(PlatformSignInTest, FacebookReturnsIdentityOrError) {
  const auto choices = std::make_shared<Choices>();
  const AccountSettings settings{"", {}, choices};
  // Runs one login with a new fake and returns what was reported. The fake is changed before it is
  // handed over, as Current owns it afterwards.
  const auto login = [&](bool isClassic, std::function<void(FakeFacebook&)> change) {
    auto sdk = std::make_unique<FakeFacebook>();
    change(*sdk);
    FacebookSdk::Current = std::move(sdk);
    // The settings share this object, so the change reaches the login without building them again.
    choices->isClassic = isClassic;
    std::string outcome;
    FacebookLogin attempt(settings);
    // Both handlers append to the same text, so a second report, or a success followed by an
    // error, would spoil the comparison.
    attempt.OnLoginSuccess = [&](const net::ThirdBindInfo& info) { outcome += Describe(info); };
    attempt.OnLoginFail = [&](const std::string& error) { outcome += error; };
    attempt.Login();
    return outcome;
  };
  const auto asItIs = [](FakeFacebook&) {};
  EXPECT_EQ(login(true, asItIs), "1 77 Robin robin@example.com proof 1");
  const std::string kept = engine::Preferences::GetString(FacebookLogin::KEY_ACCESS_TOKEN);
  // The stored token must not be readable as it is, but decrypting it has to give back the
  // original.
  EXPECT_EQ(kept.find("proof"), kept.npos);
  EXPECT_EQ(engine::DecryptSecret(kept), "proof");
  // Without a name in the answer the id 77 takes its place, and the address is built from the id.
  EXPECT_EQ(login(true, [](auto& sdk) { sdk.answer = "{}"; }),
            "1 77 77 fb77@players.invalid proof 1");
  // The limited login takes name and email from the profile. Both are empty there, so the same
  // replacements appear, and the last field is 2 instead of 1.
  EXPECT_EQ(login(false, asItIs), "1 77 77 fb77@players.invalid proof 2");
  EXPECT_EQ(login(false, [](auto& sdk) { sdk.keepsNonce = false; }), "key_disconnect_reminder");
  EXPECT_EQ(login(true, [](auto& sdk) { sdk.isLoggedIn = false; }), "key_disconnect_reminder");
  EXPECT_EQ(login(true, [](auto& sdk) { sdk.answer.reset(); }), "No IResult!");
}

struct FakePlayGames : PlayGamesSdk {
  explicit FakePlayGames(SignInStatus status) : status(status) {}
  SignInStatus status;
  bool isSignedIn = false;
  int codes = 0;

  bool IsAvailable() const override { return true; }
  bool IsAuthenticated() const override { return isSignedIn; }
  // Stays signed in only after Success, so the second login with the same object finds the player
  // already signed in.
  void Authenticate(SignInInteractivity, std::function<void(SignInStatus)> done) override {
    isSignedIn = status == SignInStatus::Success;
    done(status);
  }
  void SignOut() override { isSignedIn = false; }
  std::string GetUserId() const override { return "g1"; }
  // The two sources of a code return different words, so the outcome shows which one a login used.
  std::string GetServerAuthCode() const override { return "first"; }
  void GetAnotherServerAuthCode(std::function<void(std::string)> done) override { done("next"); }
};

TEST_F(PlatformSignInTest, GoogleKeepsSignInAndRequestsFreshCode) {
  EXPECT_FALSE(AccountExtension::IsPlatformSupported(net::AuthType::Google));
  EXPECT_FALSE(AccountPanel::HasPlatforms());
  std::string outcome;
  const auto login = [&] {
    GoogleLogin::Login([&](const net::ThirdBindInfo& info) { outcome += info.credential + " "; },
                       [&](SignInStatus status) { outcome += GetName(status); },
                       SignInInteractivity::CanPromptAlways);
  };
  PlayGamesSdk::Current = std::make_unique<FakePlayGames>(SignInStatus::Success);
  EXPECT_TRUE(AccountExtension::IsPlatformSupported(net::AuthType::Google));
  EXPECT_TRUE(AccountPanel::HasPlatforms());
  login();
  login();
  PlayGamesSdk::Current = std::make_unique<FakePlayGames>(SignInStatus::Canceled);
  login();
  // The first login signs in and gets "first", the second is already signed in and asks for
  // another code, "next", and the third meets the SDK that cancels.
  EXPECT_EQ(outcome, "first next Canceled");
}

TEST_F(PlatformSignInTest, AppleHandlesOneRequestAtATime) {
  // Never completes a request, so the first login stays pending while the second is tried.
  struct Silent : AppleSdk {
    void Login() override {}
  };
  AppleSdk::Current = std::make_unique<Silent>();
  std::string outcome;
  AppleAccountLogin first, second;
  first.OnLoginSuccess = [&](const net::ThirdBindInfo& info) { outcome += Describe(info); };
  first.OnLoginFail = [&](const std::string& error) { outcome += error; };
  first.Login();
  EXPECT_THROW(second.Login(), std::logic_error);
  // Delivers the result by hand in place of the SDK. It must reach the login that is waiting,
  // which is the first one.
  SignInWithApple::LoginCompletedCallback(1, {.userId = "a1", .email = "e", .idToken = "proof"});
  // Name and last field are empty, hence the two spaces after a1 and the one at the end.
  EXPECT_EQ(outcome, "3 a1  e proof ");
  outcome.clear();
  AppleSdk::Current = std::make_unique<AppleSdk>();
  // The finished request no longer blocks, so the same object can log in again.
  first.Login();
  EXPECT_EQ(outcome, "Errors occurred: not available on this device");

  const auto create = [] {
    return &engine::SceneObject::Create("Apple").AddComponent<SignInWithApple>();
  };
  SignInWithApple* const gone = create();
  gone->Login();
  // Destroyed while its login has not been reported yet, so the result must not be delivered to
  // the old object.
  engine::Destroy(&gone->GetObject());
  create();
  RunFrames(1);  // the new object receives the failure of the destroyed object

  outcome.clear();
  GameCenterVerify::Instance().Login({}, [&](const std::string& error) { outcome += error; });
  EXPECT_EQ(outcome, "not available on this device");
}

}  // namespace
}  // namespace racer::launch
