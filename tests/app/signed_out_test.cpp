/*
 * Checks which account the game ends up with when the server stops accepting the token of a player
 * who signed in with Google. The fixture starts from a guest account, signs in to a separate one
 * and remembers both ids as guest and owner. LoseToken then brings the game to the box that offers
 * to sign in again, and each test chooses how Google or the server behaves before it answers that
 * box. The user id at home tells which account won.
 */
#include "app/played_game.h"
#include "launch/account/account_flow.h"
#include "launch/account/links/google_login.h"
#include "server/player.h"
#include "server/world.h"

namespace racer::app {
namespace {

using launch::SignInStatus;

// Simulates the phone's Google sign-in, with a fixed answer.
struct Google : launch::PlayGamesSdk {
  explicit Google(SignInStatus answer) : answer(answer) {}
  const SignInStatus answer;

  bool IsAvailable() const override { return true; }
  void Authenticate(launch::SignInInteractivity, std::function<void(SignInStatus)> done) override {
    // Answers at once, within the call. As the answer is constant, SetGoogle replaces the whole
    // object to change it.
    done(answer);
  }
  std::string GetUserId() const override { return "robin"; }
  std::string GetServerAuthCode() const override { return "code"; }
};

// A device with a guest account, on which a player has signed in with Google.
class SignedOutTest : public PlayedGameTest {
 protected:
  // The base class has already brought the game home, so this is the id of the guest.
  SignedOutTest() : guest(net::LoginHelper::GetUserId()) {
    // Must come before Login, which asks the current SDK.
    SetGoogle(SignInStatus::Success);
    engine::StartTask(Login());
    Answer("CommonMsgDialog/negativeBtn");  // a separate account
    EXPECT_TRUE(Await([this] { return IsHomeOfOther(guest); }));
    owner = net::LoginHelper::GetUserId();
  }
  ~SignedOutTest() override {
    // The SDK is global, so the simulated one must not stay for later tests.
    launch::PlayGamesSdk::Current = std::make_unique<launch::PlayGamesSdk>();
  }

  static void SetGoogle(SignInStatus answer) {
    launch::PlayGamesSdk::Current = std::make_unique<Google>(answer);
  }
  static engine::Task<> Login() { co_await launch::AccountFlow::Login(net::AuthType::Google); }
  // Takes the id of the account to get away from, because the new id may not be known yet. Tests
  // compare the exact id afterwards.
  static bool IsHomeOfOther(const std::string& userId) {
    return IsHome() && IsConnected() && ui::HomeUI::InsHome() &&
           net::LoginHelper::GetUserId() != userId;
  }
  // Waits until the box has stopped moving, then taps the button.
  void Answer(const char* button) {
    EXPECT_TRUE(Await([&] { return FindTouchPoint(button).has_value(); }, 20));
    RunFor(0.5);
    Tap(button);
  }
  // The server no longer accepts the player's token.
  void LoseToken() {
    // Refusal comes before the disconnection, so that the attempt to reconnect meets the 401. Once
    // the login is gone, the server accepts requests again; otherwise the next sign-in would be
    // refused too. The caller still has to answer the box that follows.
    server->Refuse(401);
    server->Disconnect(0);
    Answer(TryAgain);
    ASSERT_TRUE(Await([] { return !net::LoginHelper::IsLogin(net::AuthType::None); }, 20));
    server->Refuse(0);
  }

  static constexpr const char* TryAgain = "CommonMsgDialog/positiveBtn";
  const std::string guest;
  std::string owner;
};

TEST_F(SignedOutTest, SignsInAgainOrContinuesAsGuest) {
  LoseToken();
  Answer(TryAgain);
  EXPECT_TRUE(Await([&] { return IsHomeOfOther(guest); }, 20));
  EXPECT_EQ(net::LoginHelper::GetUserId(), owner);

  LoseToken();
  // A cancelled sign-in leads back to the guest's account, and the box after it opens the
  // settings.
  SetGoogle(SignInStatus::Canceled);
  Answer(TryAgain);
  EXPECT_TRUE(Await([&] { return IsHomeOfOther(owner); }, 20));
  EXPECT_EQ(net::LoginHelper::GetUserId(), guest);
  Answer("CommonMsgDialog/positiveBtn");
  EXPECT_TRUE(core::Dialog<>::CheckDialogShowing("SettingDialog"));
}

// Without a connection, Google refuses every sign-in.
TEST_F(SignedOutTest, KeepsAccountWhileOffline) {
  LoseToken();
  SetGoogle(SignInStatus::NetworkError);
  // Destroying the server takes the game offline. It must run again before the refresh button is
  // tapped.
  server.reset();
  Answer(TryAgain);
  ASSERT_TRUE(Await([] { return core::Dialog<>::CheckDialogShowing("ReconnectDialog"); }, 20));
  SetGoogle(SignInStatus::Success);
  StartServer();
  Answer("ReconnectDialog/refreshBtn");
  EXPECT_TRUE(Await([&] { return IsHomeOfOther(guest); }, 20));
  EXPECT_EQ(net::LoginHelper::GetUserId(), owner);
}

TEST_F(SignedOutTest, OffersToLinkGuestIfAccountWasDeleted) {
  LoseToken();
  // Deletes the owner on the server only, so the game learns of it when it signs in. The id is
  // copied into the lambda.
  server->Do([id = owner](server::World& world) {
    world.players.Delete(world.players.Find(id)->GetToken());
  });
  Answer(TryAgain);
  Answer("CommonMsgDialog/positiveBtn");  // links the sign-in to the guest's account
  EXPECT_TRUE(Await([&] { return IsHomeOfOther(owner); }, 20));
  EXPECT_EQ(net::LoginHelper::GetUserId(), guest);
}

}  // namespace
}  // namespace racer::app
