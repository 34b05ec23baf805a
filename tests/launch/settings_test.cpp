
/*
 * Checks the dialogs for settings, renaming, language and avatars by clicking through them and
 * reading back their texts, buttons and tips. The fixture signs a player in, and its pushes take
 * the place of a server. One test instead logs in to a local server and waits for real answers
 * over the socket. Dialogs are looked up by name after they are opened, and time passes only when
 * a test runs frames. Dialogs, options, language and the socket are shared through static
 * functions or single instances, so a change made by one test can reach the next unless it is
 * undone.
 */
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/loading/loading_panel.h"
#include "core/platform/desktop_native.h"
#include "core/services/player_services.h"
#include "core/settings/game_options.h"
#include "engine/data/localisation.h"
#include "engine/host/device.h"
#include "engine/task/completion.h"
#include "launch/account/account_sdk.h"
#include "launch/account/network_settings.h"
#include "launch/settings/language_dialog.h"
#include "launch/settings/setting_dialog.h"
#include "launch/settings/setting_rename_dialog.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "net/push/push_msg_controller.h"
#include "net/ws/ws_client.h"
#include "server/local_server.h"
#include "social/user/avatar_select_dialog.h"
#include "social/user/user_db.h"
#include "social/user/user_mgr.h"
#include "support/sign_in.h"
#include "support/widget_test.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::launch {
namespace {

using core::Dialog;
using core::LoadingPanel;
using social::AvatarSelectDialog, social::AvatarSelectDialogItem;

// A signed-in player. The test sends the server's pushes.
class SettingDialogsTest : public test::EngineTest {
 protected:
  // The pushed state must follow the sign-in. Tests can rely on user 7 named Robin, and they use
  // id 8 for somebody else.
  SettingDialogsTest() {
    test::SignIn();
    PushState("Robin");
  }
  // The list of showing dialogs is static, so a dialog left open would still be found by name in
  // the next test.
  ~SettingDialogsTest() override { Dialog<>::CloseAllDialogs(); }

  // The praise count travels as JSON inside `ext`, not as a field of its own. The card is expected
  // to show it as "86".
  static pb::UserInfo MakeProfile(const std::string& id, const std::string& name) {
    pb::UserInfo profile;
    profile.set_userid(id);
    profile.set_nickname(name);
    profile.set_faceurl("local://a");
    profile.set_ext(R"({"PraiseNum":86})");
    return profile;
  }
  static void PushState(const std::string& name) {
    pb::SyncUserInfoResp sync;
    *sync.mutable_userinfo() = MakeProfile("7", name);
    Push("game.user.info.sync", sync);
  }
  // Delivers one push by both routes: first to the controller, then to listeners of the socket's
  // own event. A dialog that waits for an answer thus sees it after the controller has handled it.
  // A `code` other than 0 marks a failed request, such as the 400 used for a refused name.
  static void Push(const char* event, const google::protobuf::Message& message, int code = 0) {
    pb::GeneralMsgData push;
    push.set_event(event);
    push.set_data(message.SerializeAsString());
    push.set_errcode(code);
    net::PushMsgController::Instance().HandlePushMsg(push);
    net::WsClient::Instance().EventReceiveBytesMsg.Raise(push);
  }
  // Sends the complete list, not an addition to the previous one. To add an avatar, a test repeats
  // the old ones.
  static void PushAvatars(std::initializer_list<const char*> avatars) {
    pb::UserAvatarList list;
    for (const char* avatar : avatars) list.add_avatarlist(avatar);
    Push("game.user.avatar.list.sync", list);
  }
  template <class T>
  static T* FindDialog(const char* name) {
    // The result is null if the dialog is not showing or has another type, so tests also use it to
    // check that a dialog has closed.
    return dynamic_cast<T*>(Dialog<>::GetShowingDialog(name));
  }
  // Returns the text of the first object of that name in the dialog.
  static std::string Read(const Dialog<>& dialog, const char* name) {
    return dialog.GetObject().Find(name)->GetComponent<engine::Text>()->GetText();
  }
  // Returns the visible rows of a dialog's list.
  template <class Item>
  static std::vector<engine::Ref<Item>> GetItems(const Dialog<>& dialog) {
    std::vector<engine::Ref<Item>> items;
    // `at(0)` throws if the dialog has no list. Rows exist only after the list has been laid out,
    // so callers run some frames first.
    for (const auto& row : dialog.GetComponentsInChildren<engine::ListView>().at(0)->GetRows()) {
      items.push_back(row.object->template GetComponent<Item>());
    }
    return items;
  }
};

TEST_F(SettingDialogsTest, NamesAreCheckedBeforeTheyAreSent) {
  // The cases mark both limits of the length. Latin names need 4 to 12 letters, so 3 and 13 are
  // refused. A Chinese character counts twice: six make 12 and pass, seven make 14 and fail. The
  // last name has a valid length and is refused for its content.
  const std::pair<const char*, bool> names[] = {{"abc", false},           {"abcd", true},
                                                {"abcdefghijklm", false}, {"abcdefghijkl", true},
                                                {"六个汉字名字", true},   {"七个汉字的名字", false},
                                                {"fuck", false}};
  for (const auto& [name, isAllowed] : names) {
    core::Open<SettingRenameDialog>();
    auto* dialog = FindDialog<SettingRenameDialog>("SettingRenameDialog");
    dialog->GetComponentsInChildren<engine::TextInput>().at(0)->SetText(name);
    dialog->ContinueClick();
    // The loading panel shows that the name has been sent, the tip that it was refused. Exactly
    // one of them must appear for each name.
    EXPECT_EQ(LoadingPanel::IsShowLoading(), isAllowed) << name;
    EXPECT_EQ(Dialog<>::CheckDialogShowing("TipsDialog"), !isAllowed) << name;
    Dialog<>::CloseAllDialogs();
    // Closing the dialogs must also end the wait for an answer that will not come. A panel left
    // over would spoil the check of the next name.
    EXPECT_FALSE(LoadingPanel::IsShowLoading()) << name;
  }
}

// Players who have not chosen a name need not delete the default one.
TEST_F(SettingDialogsTest, RenamingStartsWithTheChosenName) {
  for (const char* nickname : {"Clover", ""}) {
    net::LocalUser self;
    self.UserID = "7";
    self.Nickname = nickname;
    // Must be written before the dialog opens, since the dialog takes its initial text from the
    // stored user.
    social::UserDB::WriteSelfLocalUser(self);
    core::Open<SettingRenameDialog>();
    auto* dialog = FindDialog<SettingRenameDialog>("SettingRenameDialog");
    EXPECT_EQ(dialog->GetComponentsInChildren<engine::TextInput>().at(0)->GetText(), nickname);
    // An unchanged name closes the dialog without any answer from the server. This holds for the
    // empty name too, which would otherwise be too short.
    dialog->ContinueClick();
    EXPECT_FALSE(FindDialog<SettingRenameDialog>("SettingRenameDialog"));
  }
}

TEST_F(SettingDialogsTest, RenamingWaitsForServerUntilTimeout) {
  PushState("Bramble");
  core::Open<SettingRenameDialog>();
  // Held by `Ref` because the dialog may be destroyed during the test. The reference then tests as
  // false, where a plain pointer would dangle.
  const engine::Ref<SettingRenameDialog> dialog =
      FindDialog<SettingRenameDialog>("SettingRenameDialog");
  const auto send = [&] {
    dialog->GetComponentsInChildren<engine::TextInput>().at(0)->SetText("Clover");
    dialog->ContinueClick();
    EXPECT_TRUE(LoadingPanel::IsShowLoading());
  };
  // Two ways to fail. Either the server answers with an error, or the connection is lost and the
  // state received afterwards still has the old name. In the second case the order matters: the
  // dialog can judge the outcome only once the new state has arrived.
  const std::function<void()> failures[] = {[&] { Push("user.update.name", pb::UserInfo(), 400); },
                                            [&] {
                                              net::WsClient::Instance().EventConnectionLost.Raise();
                                              PushState("Bramble");  // the previous name
                                              core::Bus().Publish(core::EventStateReceived{});
                                            }};
  for (const auto& fail : failures) {
    send();
    fail();
    EXPECT_FALSE(LoadingPanel::IsShowLoading());
    EXPECT_TRUE(Dialog<>::CheckDialogShowing("TipsDialog"));
    // The dialog must survive a failure, so that the player can try again. The next round and the
    // third attempt below use the same dialog.
    EXPECT_TRUE(dialog);
  }
  send();
  // A new name for user 8 is not the answer to the request of user 7, so the dialog keeps waiting.
  Push("user.update.name", MakeProfile("8", "Clover"));
  EXPECT_TRUE(dialog);
  // Removes the tip left by the failures above. Otherwise the check after the timeout would
  // succeed without a new tip.
  core::Close<core::TipsDialog>();
  // Goes just past the time limit for answers, which must end the loading and show a tip but leave
  // the dialog open.
  Run(net::AwaitedAnswer::AnswerTime + 0.1);
  EXPECT_FALSE(LoadingPanel::IsShowLoading());
  EXPECT_TRUE(Dialog<>::CheckDialogShowing("TipsDialog"));
  // A late answer still counts after the timeout. It is matched by user id, since the name differs
  // from the one that was sent.
  Push("user.update.name", MakeProfile("7", "C***er"));  // the server has censored the name
  EXPECT_FALSE(dialog);
  EXPECT_FALSE(LoadingPanel::IsShowLoading());
}

// The counterpart of the lost connection above: here the state after reconnecting already has the
// new name, so the request must have succeeded although its answer never came.
TEST_F(SettingDialogsTest, LostRenamingAnswerIsInferredFromState) {
  core::Open<SettingDialog>();
  core::Open<SettingRenameDialog>();
  auto* const dialog = FindDialog<SettingRenameDialog>("SettingRenameDialog");
  dialog->GetComponentsInChildren<engine::TextInput>().at(0)->SetText("Clover");
  dialog->ContinueClick();
  net::WsClient::Instance().EventConnectionLost.Raise();
  PushState("Clover");
  core::Bus().Publish(core::EventStateReceived{});
  EXPECT_FALSE(Dialog<>::CheckDialogShowing("SettingRenameDialog"));
  EXPECT_FALSE(Dialog<>::CheckDialogShowing("TipsDialog"));
  // Gives the card behind the renaming dialog time to take over the new name.
  Run(0.1);
  EXPECT_EQ(Read(*FindDialog<SettingDialog>("SettingDialog"), "PName"), "Clover");
}

TEST_F(SettingDialogsTest, ServerAcceptsNameAndAvatar) {
  server::LocalServer server({engine::Device::GetDataFolder()});
  const net::HttpSettings settings = NetworkSettings::NewNetworkSetting(server.GetHttpUrl());
  AccountSDK::Startup(settings, settings, {"device", {}, nullptr});
  net::PushMsgController::Instance().OnInit();
  net::WsClient& socket = net::WsClient::Instance();
  // Polls for up to 1000 rounds. Each round gives other threads 2 ms, then lets the socket deliver
  // its messages and runs the game on this thread. Without these calls the condition could not
  // become true. It is evaluated once more at the end, so a success in the last round counts.
  const auto waitFor = [&](const std::function<bool()>& condition) {
    for (int i = 0; i < 1000 && !condition(); ++i) {
      test::WaitForOtherThreads(std::chrono::milliseconds(2));
      socket.OnUpdate();
      Run(0);
    }
    return condition();
  };
  // A user id left from an earlier sign-in would satisfy the wait below before the login has
  // finished.
  net::LoginHelper::DeleteUserInfo();
  engine::RunConcurrently(AccountSDK::LaunchLogin());
  ASSERT_TRUE(waitFor([] { return !net::LoginHelper::GetUserId().empty(); }));
  // The database belongs to one user, so it can be opened only when the login has supplied the id.
  net::DB::New(net::LoginHelper::GetUserId());
  socket.Launch(net::LoginHelper::GetUserToken(), DomainData::Of(server.GetHttpUrl()).UrlWs, "1",
                "");
  auto* const users = core::Context::FindService<social::UserMgr>();
  // With at least two avatars, the last one chosen below is not also the first.
  ASSERT_TRUE(waitFor([&] { return users->GetUserNewAvatar().size() > 1; }));

  core::Open<SettingRenameDialog>();
  auto* rename = FindDialog<SettingRenameDialog>("SettingRenameDialog");
  rename->GetComponentsInChildren<engine::TextInput>().at(0)->SetText("Clover");
  rename->ContinueClick();
  EXPECT_TRUE(waitFor([] { return !Dialog<>::CheckDialogShowing("SettingRenameDialog"); }));
  const std::string avatar = users->GetUserNewAvatar().back().Avatar;
  users->ModifyUserAvatar(avatar);
  EXPECT_TRUE(waitFor([&] { return social::UserDB::GetSelfUserInfo()->FaceURL == avatar; }));
  // Checked after the avatar has changed, to show that this update keeps the new name.
  EXPECT_EQ(social::UserDB::GetSelfUserInfo()->Nickname, "Clover");
  // The socket is a single instance and outlives `server`, which is destroyed when the test ends.
  socket.Close();
}

TEST_F(SettingDialogsTest, CardShowsProfileAndTogglesOptions) {
  core::Open<SettingDialog>();
  const auto isVibrationOffered = [] {
    return FindDialog<SettingDialog>("SettingDialog")->GetObject().Find("vibration")->IsActive();
  };
  EXPECT_FALSE(isVibrationOffered()) << "desktops cannot vibrate";
  Dialog<>::CloseAllDialogs();
  // Must exist before the card is opened again, and stays in force until the test ends.
  const core::FakePhone phone;
  core::Open<SettingDialog>();
  EXPECT_TRUE(isVibrationOffered());
  auto* dialog = FindDialog<SettingDialog>("SettingDialog");
  // News about another user must not change the card, which still shows the name, id and likes of
  // user 7.
  Push("user.update.name", MakeProfile("8", "Somebody"));
  EXPECT_EQ(Read(*dialog, "PName"), "Robin");
  EXPECT_EQ(Read(*dialog, "IDText"), "ID: 7");
  EXPECT_EQ(Read(*dialog, "likeNum"), "86");
  Push("user.update.name", MakeProfile("7", "Clover"));
  RunFrames(3);
  EXPECT_EQ(Read(*dialog, "PName"), "Clover");

  auto& options = core::GameOptions::Instance();
  // The options outlive the test, so the test compares with the value it finds and restores it at
  // the end. If vibration was on, the switch starts on, is turned off, and the option must read
  // off.
  const bool wasOn = options.IsVibrateOn();
  auto* vibration = dialog->GetObject().Find("vibration")->GetComponentInChildren<engine::Switch>();
  EXPECT_EQ(vibration->IsOn(), wasOn);
  vibration->SetIsOn(!wasOn);
  EXPECT_EQ(options.IsVibrateOn(), !wasOn);
  options.SetIsVibrateOn(wasOn);
}

TEST_F(SettingDialogsTest, NewAvatarsAreMarkedUntilTapped) {
  const auto getDots = [] {
    auto* const dots = core::Context::FindService<ui::RedDotManager>();
    return dots->GetDotNum(ui::RedDotConst::HomeSettingAvatar);
  };
  PushAvatars({"local://a", "local://b"});
  EXPECT_EQ(getDots(), 0);
  PushAvatars({"local://a", "local://b", "local://c"});
  EXPECT_EQ(getDots(), 1);

  AvatarSelectDialog::ShowUserSetting();
  auto* dialog = FindDialog<AvatarSelectDialog>("AvatarSelectDialog");
  Run(0.3);
  const auto items = GetItems<AvatarSelectDialogItem>(*dialog);
  ASSERT_EQ(items.size(), 3u);
  const auto isConfirmShown = [&] { return dialog->GetObject().Find("confirmBtn")->IsActive(); };
  EXPECT_FALSE(isConfirmShown());
  dialog->ItemClick(items[2]);
  EXPECT_TRUE(isConfirmShown());
  // The tap alone removes the mark. The player need not confirm the new avatar.
  EXPECT_EQ(getDots(), 0);
  dialog->ItemClick(items[0]);
  EXPECT_FALSE(isConfirmShown());
}

TEST_F(SettingDialogsTest, LanguageChangesImmediately) {
  core::Open<SettingDialog>();
  LanguageDialog::ShowSettingDialog();
  auto* dialog = FindDialog<LanguageDialog>("LanguageDialog");
  Run(0.3);
  const auto items = GetItems<LanguageDialogItem>(*dialog);
  ASSERT_EQ(items.size(), engine::GetLanguages().size());
  // Tapping the first row must leave the dialog open, while the second row changes the language
  // and closes it.
  dialog->ItemClick(items[0]);
  EXPECT_TRUE(Dialog<>::CheckDialogShowing("LanguageDialog"));
  dialog->ItemClick(items[1]);
  EXPECT_FALSE(Dialog<>::CheckDialogShowing("LanguageDialog"));
  Run(0);
  // The card was opened before the change, so its label must be translated in place.
  EXPECT_EQ(Read(*FindDialog<SettingDialog>("SettingDialog"), "label"), "音乐");
  // The language is shared by later tests, which expect English texts.
  engine::Localisation::Instance().SetLanguage("en");
  // A language code without a display name is shown as it is.
  EXPECT_EQ(LanguageDialogItem::GetDisplayText("xx"), "xx");
}

}  // namespace
}  // namespace racer::launch
