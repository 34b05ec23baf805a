/*
 * Checks signing in, from the stored user record up to the events and dialogs around an account
 * switch. AccountTest works on LoginHelper and AccountSDK, with a test server answering over HTTP,
 * and AccountFlowTest adds an event bus and a listener for AccountFlow. LoginHelper and AccountSDK
 * are called statically, so their state outlives a single call. Tests therefore clear the user
 * explicitly and call Startup again to play another device or other platform identities. The
 * signed-in user and the guest are separate records, and many expectations depend on which of them
 * is left.
 */
#include <boost/asio.hpp>
#include <boost/beast.hpp>
#include <thread>

#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/reconnect_dialog.h"
#include "core/events/event_bus.h"
#include "core/loading/loading_panel.h"
#include "core/platform/reg.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/data/templates.h"
#include "engine/host/device.h"
#include "engine/scene/copy.h"
#include "engine/task/completion.h"
#include "launch/account/account_events.h"
#include "launch/account/account_extension.h"
#include "launch/account/account_flow.h"
#include "launch/account/account_sdk.h"
#include "launch/account/network_settings.h"
#include "launch/debug/launcher_debug_panel.h"
#include "net/account/login_helper.h"
#include "net/ws/ws_client.h"
#include "support/engine_test.h"
#include "support/tested_server.h"

namespace racer::launch {
namespace {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using engine::Device;
using engine::Preferences;

// A player who gives the same answer to all questions.
struct Player : IAccountIntegrator {
  bool answer = true;
  // Keeps the questions in order, each with its platform type, such as "switch 2".
  std::vector<std::string> asked;

  // Calls the chosen continuation before returning, so a test gets through a question without any
  // dialog.
  void Answer(const char* question, int authType, const Action& positive, const Action& negative) {
    asked.push_back(fmt::format("{} {}", question, authType));
    answer ? positive() : negative();
  }
  void OnAutoLinkUser(const net::LoginUserInfo& user) override {
    // No test expects an "owner" entry, so an unexpected call would break the comparisons with the
    // recorded questions.
    asked.push_back(fmt::format("owner {}", user.userId));
  }
  void WaitGuestBindChoose(int authType, Action positive, Action negative) override {
    Answer("join guest", authType, positive, negative);
  }
  void WaitAccountSwitch(int authType, Action positive, Action negative) override {
    Answer("switch", authType, positive, negative);
  }
  bool FBClassicLoginEnable() override { return true; }
};

class AccountTest : public test::EngineTest {
 protected:
  // Clears the user on both sides of a test, so that none is signed in through the record of
  // another.
  AccountTest() { net::LoginHelper::DeleteUserInfo(); }
  ~AccountTest() override { net::LoginHelper::DeleteUserInfo(); }

  // The id stands for the platform account: two devices that pass the same id act for the same
  // person.
  static net::ThirdBindInfo MakeIdentity(int authType, const std::string& id) {
    net::ThirdBindInfo identity;
    identity.id = identity.name = id;
    identity.authType = authType;
    identity.credential = "proof";
    return identity;
  }
  // The device name decides which guest the server hands out, so "first" and "second" get
  // different accounts. Without identities, the player is signed in to no platform.
  void Start(const std::string& device, std::map<int, net::ThirdBindInfo> identities = {}) {
    const net::HttpSettings settings = NetworkSettings::NewNetworkSetting(server.GetHttpUrl());
    AccountSDK::Startup(settings, settings, {device, std::move(identities), player});
  }
  template <class T>
  T Await(engine::Task<T> task) {
    engine::Completion<T> result = engine::RunConcurrently(std::move(task));
    // Lets the program run until the task is done. On a timeout it throws, because there is no T
    // to return, and the test fails instead of hanging.
    if (!WaitFor([&] { return result.IsDone(); })) throw std::runtime_error("no answer in time");
    return result.Get();
  }
  // Simulates a restart of the program: only the stored record is left.
  static void Restart() {
    // The record must be read first, because DeleteUserInfo removes it along with the user in
    // memory. Writing it back leaves the record without the user, as at the start of a program.
    const std::string stored = Preferences::GetString(net::LoginHelper::PREF_KEY);
    net::LoginHelper::DeleteUserInfo();
    Preferences::SetString(net::LoginHelper::PREF_KEY, stored);
  }
  // Returns an empty string as long as no user has been loaded or signed in.
  std::string GetId() { return net::LoginHelper::GetUserId(); }

  test::TestedServer server{{.dataFolder = Device::GetDataFolder(), .keepsJournal = true}};
  std::shared_ptr<Player> player = std::make_shared<Player>();
};

TEST_F(AccountTest, StoredUserPersistsWithEncryptedToken) {
  net::LoginUserInfo user;
  user.userId = 42;
  user.token = "open sesame";
  net::LoginHelper::SaveUserInfo(user);
  net::LoginHelper::SaveGuestUserInfo(user);
  Restart();
  // After a restart the id stays empty until GetLoginUserInfo has read the record, so these two
  // checks must come before that call.
  EXPECT_EQ(GetId(), "");
  EXPECT_TRUE(net::LoginHelper::IsSelf(""));
  EXPECT_EQ(net::LoginHelper::GetLoginUserInfo()->token, "open sesame");
  EXPECT_EQ(GetId(), "42");
  // Writes the preferences out, so that the search below covers what is really stored.
  Preferences::Save();
  for (const auto& file : std::filesystem::recursive_directory_iterator(Device::GetDataFolder())) {
    if (!file.is_regular_file()) continue;
    // Looks for a part of the token in every regular file of the data folder, whichever file the
    // record went to.
    EXPECT_EQ(engine::ReadFile(file)->find("sesame"), std::string::npos) << file.path();
  }

  // Deletes the signed-in user but not the guest, whose record must still give the token.
  net::LoginHelper::DeleteUserInfo();
  EXPECT_FALSE(net::LoginHelper::GetLoginUserInfo());
  EXPECT_EQ(net::LoginHelper::GetGuestUserInfo()->token, "open sesame");
  // A record from before tokens were encrypted, a record without a user, a record without a token,
  // and a damaged record.
  const std::pair<const char*, std::string> stored[] = {
      {R"({"userId":7,"token":"plain"})", "7 plain"},
      {R"({"userId":0,"token":"x"})", ""},
      {R"({"userId":7})", ""},
      {"{\"userId\":7,", ""}};
  for (const auto& [text, expected] : stored) {
    // Removes the user read in the previous round, which could otherwise be returned in place of
    // the new record.
    net::LoginHelper::DeleteUserInfo();
    Preferences::SetString(net::LoginHelper::PREF_KEY, text);
    const auto read = net::LoginHelper::GetLoginUserInfo();
    EXPECT_EQ(read ? fmt::format("{} {}", read->userId, read->token) : "", expected) << text;
  }
}

TEST_F(AccountTest, LaunchLoginRegistersAGuestOnce) {
  Start("device");
  const auto first = Await(AccountSDK::LaunchLogin());
  ASSERT_TRUE(first && first->IsValid());
  EXPECT_EQ(server.TakeRequestLog(), std::vector<std::string>{"/passport/guest/register"});
  Restart();
  EXPECT_EQ(Await(AccountSDK::LaunchLogin())->userId, first->userId);
  // With the user deleted, the login falls back on the guest record. Neither this login nor the
  // one after the restart may send a request, so the log stays empty.
  net::LoginHelper::DeleteUserInfo();
  EXPECT_EQ(Await(AccountSDK::LaunchLogin())->token, first->token);
  EXPECT_EQ(server.TakeRequestLog(), std::vector<std::string>());
  // If the servers refuse the token, the game gets a token from the account service again, for the
  // same account.
  net::LoginHelper::ForgetUser();
  // Unlike DeleteUserInfo, ForgetUser leads to a new request. The device name is unchanged, so the
  // server returns the same account.
  EXPECT_EQ(Await(AccountSDK::LaunchLogin())->userId, first->userId);
  EXPECT_EQ(server.TakeRequestLog(), std::vector<std::string>{"/passport/guest/register"});
}

// A server on loopback that answers each request with the next of the given texts.
class Answers {
 public:
  explicit Answers(std::vector<std::string> texts) {
    // The members are complete before this body runs, so the thread can use the acceptor at once.
    thread = std::thread([this, texts = std::move(texts)] {
      // Serves one connection per text, whatever the request asks for. The socket closes at the
      // end of each round, and the thread ends after the last text.
      for (const std::string& text : texts) {
        asio::ip::tcp::socket socket = acceptor.accept();
        boost::beast::flat_buffer buffer;
        http::request<http::string_body> request;
        http::read(socket, buffer, request);
        http::response<http::string_body> response(http::status::ok, 11, text);
        // Sets the content length, which tells the client where the body ends.
        response.prepare_payload();
        http::write(socket, response);
      }
    });
  }
  // Waits until every text has been fetched, so a test must send at least as many requests as
  // there are texts.
  ~Answers() { thread.join(); }
  std::string GetUrl() const {
    return fmt::format("http://127.0.0.1:{}", acceptor.local_endpoint().port());
  }

 private:
  asio::io_context context;
  // Port 0 lets the system pick a free port, which GetUrl then reads back. The context must be
  // declared before the acceptor that is built on it.
  asio::ip::tcp::acceptor acceptor{context, {asio::ip::address_v4::loopback(), 0}};
  std::thread thread;
};

TEST_F(AccountTest, AnswersWithoutUserDoNotSignIn) {
  // Each answer lacks one thing: the data, a user id other than 0, a token, or a successful code.
  const std::vector<std::string> texts{R"({"code":200})",
                                       R"({"code":200,"data":{"userId":0,"token":"t"}})",
                                       R"({"code":200,"data":{"userId":5,"token":""}})",
                                       R"({"code":400,"data":{"userId":5,"token":"t"}})"};
  const Answers service(texts);
  const net::HttpSettings settings = NetworkSettings::NewNetworkSetting(service.GetUrl());
  AccountSDK::Startup(settings, settings, {"device", {}, player});
  for (const std::string& text : texts) {
    EXPECT_FALSE(Await(AccountSDK::LaunchLogin())) << text;
    // A stored guest would also let the next login succeed without a request, and the following
    // text would not be fetched.
    EXPECT_FALSE(net::LoginHelper::GetGuestUserInfo()) << text;
  }
}

TEST_F(AccountTest, BindingLinksPlatformOrSwitchesToItsAccount) {
  const std::map<int, net::ThirdBindInfo> identities{
      {net::AuthType::Google, MakeIdentity(2, "robin")}};
  Start("first", identities);
  const net::LoginUserInfo owner = *Await(AccountSDK::LaunchLogin());
  // The identity belongs to no account yet, so it is linked without a question.
  net::BindResult bound = Await(AccountSDK::BindPlatform(net::AuthType::Google, owner));
  EXPECT_TRUE(bound.isBind);
  EXPECT_TRUE(net::LoginHelper::IsLogin(net::AuthType::Google));
  EXPECT_FALSE(net::LoginHelper::IsLogin(net::AuthType::Facebook));
  // The guest record must keep the platforms it had before the binding.
  EXPECT_EQ(net::LoginHelper::GetGuestUserInfo()->login_auth_types, owner.login_auth_types);

  net::LoginHelper::ForgetUser();
  // The new device gets its own guest, but "robin" already belongs to the first account. Binding
  // therefore has to ask whether to switch.
  Start("second", identities);
  const net::LoginUserInfo other = *Await(AccountSDK::LaunchLogin());
  ASSERT_NE(other.userId, owner.userId);
  player->answer = false;
  bound = Await(AccountSDK::BindPlatform(net::AuthType::Google, other));
  // A refusal leaves the player in the account of the second device.
  EXPECT_FALSE(bound.isBind);
  EXPECT_EQ(GetId(), std::to_string(other.userId));
  player->answer = true;
  bound = Await(AccountSDK::BindPlatform(net::AuthType::Google, other));
  // Consent counts as bound, although it is the signed-in user that changes, from the new guest to
  // the owner.
  EXPECT_TRUE(bound.isBind);
  EXPECT_EQ(GetId(), std::to_string(owner.userId));
  EXPECT_EQ(player->asked, (std::vector<std::string>{"switch 2", "switch 2"}));
  // If the servers refuse the token, the player must not end up in the guest's account.
  net::LoginHelper::ForgetToken();
  EXPECT_FALSE(net::LoginHelper::IsLogin(net::AuthType::None));
  // The device is still "second", whose guest is the other account, so getting the owner shows
  // that the login did not fall back on the guest.
  EXPECT_EQ(Await(AccountSDK::LaunchLogin())->userId, owner.userId);
  // Binding fails if the player has no identity on the platform, or the device does not support the
  // platform.
  EXPECT_FALSE(Await(AccountSDK::BindPlatform(net::AuthType::Facebook, other)).isBind);
  Start("second");
  // Without any identities, binding must fail for each of these types, whether or not it names a
  // platform.
  for (const int type : {0, 1, 2, 3, 4, 5, 10}) {
    EXPECT_FALSE(Await(AccountSDK::BindPlatform(type, other)).isBind) << type;
  }
}

TEST_F(AccountTest, UnknownIdentitiesGetAnAccount) {
  // Starts the same device again with another Facebook identity and returns the account it ends up
  // in.
  const auto login = [&](const char* id) {
    Start("device", {{net::AuthType::Facebook, MakeIdentity(net::AuthType::Facebook, id)}});
    const net::LoginResult result = Await(AccountSDK::Login(net::AuthType::Facebook));
    EXPECT_TRUE(result.successful) << id;
    return result.userInfo->userId;
  };
  const int alone = login("alone");  // there is no guest to ask about
  EXPECT_EQ(player->asked, std::vector<std::string>());
  const net::LoginResult guest = Await(AccountSDK::Login(net::AuthType::Guest));
  // The server does not know this identity and there is now a guest, so the player is asked and,
  // answering yes, joins the guest's account.
  EXPECT_EQ(login("joins"), guest.userInfo->userId);
  player->answer = false;
  const int own = login("own");
  EXPECT_NE(own, guest.userInfo->userId);
  // A known identity goes back to its account without a question, even though a guest exists. That
  // leaves two questions in the list, for "joins" and for "own".
  EXPECT_EQ(login("alone"), alone);
  EXPECT_EQ(player->asked, (std::vector<std::string>{"join guest 1", "join guest 1"}));

  // Deletes the account signed in last, "alone". The guest's record must survive this.
  EXPECT_TRUE(Await(AccountSDK::AccountDelete()).IsSuccessful());
  EXPECT_FALSE(net::LoginHelper::GetLoginUserInfo());
  EXPECT_EQ(net::LoginHelper::GetGuestUserInfo()->userId, guest.userInfo->userId);
}

#ifdef RACER_DEVELOPMENT
TEST_F(AccountTest, DebugPanelSavesALoginAndServers) {
  const auto* source = engine::FindTemplate<LauncherDebugPanel>("launch/DebugPanel");
  LauncherDebugPanel& panel = engine::Instantiate(*source);
  panel.GetObject().SetActive(true);
  // Fills in the panel, confirms, and reports the stored user as "id token", or an empty string if
  // there is none.
  const auto confirm = [&](const char* token, const char* userId) {
    panel.Setup({});
    const auto type = [&](const char* field, const char* text) {
      panel.GetObject().Find(field)->GetComponent<engine::TextInput>()->SetText(text);
    };
    type("token", token);
    type("userId", userId);
    panel.OnConfirmClick();
    const auto user = net::LoginHelper::GetLoginUserInfo();
    return user ? fmt::format("{} {}", user->userId, user->token) : "";
  };
  // An id without a token saves nothing, as no earlier user could supply one.
  EXPECT_EQ(confirm("", "5"), "");
  EXPECT_EQ(confirm("secret", "5"), "5 secret");
  // An empty id keeps the one saved before, so the new token is stored for user 5.
  EXPECT_EQ(confirm("other", ""), "5 other");
  // The hint shown in place of a token must not be saved as one. The earlier token stays and the
  // id alone changes.
  EXPECT_EQ(confirm(LauncherDebugPanel::notLoginTips, "6"), "6 other");
  const DomainData& chosen = NetworkSettings::Instance().DebugDomain;
  EXPECT_EQ(chosen, DomainData::Of("http://127.0.0.1:8080"));
  // Confirming stores the chosen servers in DebugDomain, while Domain() still returns others at
  // this point.
  EXPECT_NE(chosen, NetworkSettings::Domain());
}
#endif

// Records logins and logouts.
struct Listener : engine::Tracked {
  // Both handlers append to one string, so it shows the order of the events as well: "out in " is
  // a logout followed by a login.
  void OnLoginDone(const EventLoginDone&) { received += "in "; }
  void OnLogout(const EventLogout&) { received += "out "; }
  std::string received;
};

// Adds what AccountFlow needs beyond the SDK: a bus for its events, a listener to record them, and
// dialogs that are closed after each test.
class AccountFlowTest : public AccountTest {
 protected:
  AccountFlowTest() {
    engine::SceneObject& bus = engine::SceneObject::Create("bus");
    // The bus must be in place before core::Bus() is used for the subscriptions below.
    bus.AddComponent<core::EventBusObj>().MyEventBus = &bus.AddComponent<core::EngineEventBus>();
    core::Bus().Subscribe(engine::Bind<&Listener::OnLoginDone>(&listener));
    core::Bus().Subscribe(engine::Bind<&Listener::OnLogout>(&listener));
  }
  ~AccountFlowTest() override { core::Dialog<>::CloseAllDialogs(); }

  Listener listener;
};

TEST_F(AccountFlowTest, SwitchingAccountsRelaunchesGame) {
  const std::map<int, net::ThirdBindInfo> identities{
      {net::AuthType::Google, MakeIdentity(2, "robin")}};
  const auto start = [&](const char* device) {
    const net::HttpSettings settings = NetworkSettings::NewNetworkSetting(server.GetHttpUrl());
    AccountSDK::Startup(settings, settings,
                        {device, identities, std::make_shared<AccountIntegrator>()});
    // Drops the previous user, so that the login asks for the guest of the given device.
    net::LoginHelper::ForgetUser();
    return Await(AccountSDK::LaunchLogin())->userId;
  };
  const int owner = start("first");
  EXPECT_TRUE(Await(AccountFlow::BindPlatform(net::AuthType::Google)).isBind);
  // Binding without a change of account must not announce a logout or a login.
  EXPECT_EQ(listener.received, "");
  const int other = start("second");
  // Refuses first, because consent changes the signed-in user and would leave nothing to switch to
  // in a second round.
  for (const bool isWanted : {false, true}) {
    engine::Completion<net::BindResult> result =
        engine::RunConcurrently(AccountFlow::BindPlatform(net::AuthType::Google));
    // The loading panel must be up as soon as the call returns, and gone again once the question
    // is shown, so that the player can answer it.
    EXPECT_TRUE(core::LoadingPanel::IsShowLoading());
    const auto findBox = [] {
      return dynamic_cast<core::CommonMsgDialog*>(
          core::Dialog<>::GetShowingDialog("CommonMsgDialog"));
    };
    ASSERT_TRUE(WaitFor([&] { return findBox() != nullptr; }));
    EXPECT_FALSE(core::LoadingPanel::IsShowLoading());
    isWanted ? findBox()->OnPositiveBtnClick() : findBox()->OnNegativeBtnClick();
    EXPECT_TRUE(WaitFor([&] { return result.IsDone(); }));
    // After a refusal the id and the events are unchanged. After consent the owner is signed in
    // and "out in " has been received.
    EXPECT_EQ(GetId(), std::to_string(isWanted ? owner : other));
    EXPECT_EQ(listener.received, isWanted ? "out in " : "");
  }
  EXPECT_FALSE(Await(AccountFlow::BindPlatform(net::AuthType::Facebook)).isBind);
  EXPECT_FALSE(core::Dialog<>::CheckDialogShowing("TipsDialog"))
      << "the platform reports this itself";
  // Nothing is expected to listen on this port, so the request itself fails. Unlike a platform
  // without an identity, this must be reported with a tip.
  const net::HttpSettings nobody = NetworkSettings::NewNetworkSetting("http://127.0.0.1:1");
  AccountSDK::Startup(nobody, nobody, {"second", identities, nullptr});
  EXPECT_FALSE(Await(AccountFlow::BindPlatform(net::AuthType::Google)).isBind);
  EXPECT_TRUE(core::Dialog<>::CheckDialogShowing("TipsDialog"));
}

TEST_F(AccountFlowTest, FailedLaunchLoginShowsReconnectDialog) {
  // Gives null while the dialog is not showing, which serves as the condition both before and
  // after the retry.
  const auto findBox = [] {
    return dynamic_cast<core::ReconnectDialog*>(
        core::Dialog<>::GetShowingDialog("ReconnectDialog"));
  };
  core::Reg::PlatformAPI().Initialize();
  // The address is set before OnInit here and again below, so that the flow starts up with the
  // current one.
  NetworkSettings::SetDomain(DomainData::Of("http://127.0.0.1:1"));
  AccountFlow::OnInit();
  AccountFlow::LaunchLogin();
  // A second attempt while the first is under way must not lead to a second dialog. The ten frames
  // below give one time to appear.
  AccountFlow::LaunchLogin();
  ASSERT_TRUE(WaitFor([&] { return findBox() != nullptr; }));
  RunFrames(10);
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);
  NetworkSettings::SetDomain(DomainData::Of(server.GetHttpUrl()));
  AccountFlow::OnInit();
  // Retries the login from the dialog, now with a server that answers.
  findBox()->RefreshClick();
  EXPECT_TRUE(WaitFor([&] { return listener.received == "in "; }));
  AccountFlow::ReLogin();
  // Checked without waiting: ReLogin must have announced the logout and the new login by the time
  // it returns.
  EXPECT_EQ(listener.received, "in out in ");
  EXPECT_FALSE(findBox());

  // The game forgets a token that the game's server refuses.
  const std::string id = GetId();
  net::WsClient& socket = net::WsClient::Instance();
  const auto connect = [&] {
    socket.Launch(net::LoginHelper::GetUserToken(), NetworkSettings::Domain().UrlWs, "1", "info");
  };
  const auto waitForSocket = [&](const std::function<bool()>& condition) {
    return WaitFor([&] {
      // The test updates the socket itself on each poll, before it looks at the condition, so that
      // news of the connection gets handled.
      socket.OnUpdate();
      return condition();
    });
  };
  // The server turns the connection away with 403, upon which the client must drop its user and
  // the id becomes empty.
  server.Refuse(403);
  connect();
  EXPECT_TRUE(waitForSocket([&] { return GetId().empty(); }));
  server.Refuse(0);
  // With the refusal lifted, signing in must lead back to the same account, and its token must be
  // accepted by the socket.
  AccountFlow::SignInAgain();
  EXPECT_TRUE(WaitFor([&] { return GetId() == id; }));
  connect();
  EXPECT_TRUE(waitForSocket([&] { return socket.IsConnected(); }));
  socket.Close();
}

}  // namespace
}  // namespace racer::launch
