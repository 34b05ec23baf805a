/*
 * Drives the clan and team screens as a player would, by filling named text inputs and raising
 * button clicks, and then compares the screens, the client's local groups and the server's stored
 * groups. The fixture gives the player funds first, and its helpers found a clan or ask to join
 * one through the dialogs themselves. To play the part of other members, tests change a server
 * group directly, save it and, where the client should hear of it, push or notify. Time has to be
 * played after such a step before the result is checked.
 */
#include "social/clan/clan_screens.h"

#include "app/screen_faults.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "engine/data/localisation.h"
#include "engine/text/text_input.h"
#include "engine/widgets/dropdown.h"
#include "engine/widgets/list_view.h"
#include "net/account/login_helper.h"
#include "net/config/boot_config_manager.h"
#include "server/items.h"
#include "server/social/groups.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/chat_screens.h"
#include "social/clan/clan_hall.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_members.h"
#include "social/clan/clan_rec_panel.h"
#include "social/clan/clan_role_dialog.h"
#include "social/groups/group_db.h"
#include "social/hub/home_tab_social_dialog.h"
#include "social/team/team_handler.h"
#include "social/team/team_screens.h"
#include "support/served_player_test.h"
#include "ui/widgets/animated_button.h"

namespace racer::social {
namespace {

// Ids under which the server books the balances. The test of creation reads the first one to see
// that founding a clan costs something.
constexpr int Gems = 901, Exp = 501;

// The screens of clans and teams, against the server.
class ClanScreensTest : public test::ServedPlayerTest {
 protected:
  // Grants 500 of one and 5000 of the other before a dialog opens, so that the player can pay for
  // a clan. Time is played afterwards so that the new balances can reach the client.
  ClanScreensTest() {
    server::Rewards gifts;
    server::AddReward(gifts, Gems, 500);
    server::AddReward(gifts, Exp, 5000);
    server::ChangeBalances(GetServerPlayer(), gifts);
    Play(0.1);
  }

  // Expects an object of this name below the screen that itself carries the TextInput.
  static void Type(const engine::Component& screen, std::string_view field, std::string_view text) {
    screen.GetObject().Find(field)->GetComponent<engine::TextInput>()->SetText(text);
  }
  // Raises the click event directly instead of simulating a pointer, then plays a short time so
  // that handlers and the server's answer can take effect before the caller checks. The named
  // object itself must carry the button.
  void Click(const engine::Component& screen, std::string_view button) {
    screen.GetObject().Find(button)->GetComponent<ui::AnimatedButton>()->onClick.Raise();
    Play(0.2);
  }
  // Goes through the dialog, so the name meets the checks of both the screen and the server. The
  // dialog stays open when creation is refused, and callers use this to tell the outcome.
  void Found(const std::string& name) {
    core::Dialog<>& dialog = *core::Open<ClanCreateDialog>();
    Play(0.5);
    Type(dialog, "nameInput", name);
    Click(dialog, "createBtn");
  }
  // Gives an empty text when no tip is open, so comparing with "" checks that nothing is being
  // reported.
  static std::string GetToast() {
    const auto* const toast = core::FindOpenNamed("TipsDialog");
    return toast ? toast->GetObject().Find("label")->GetComponent<engine::Text>()->GetText() : "";
  }
  // Asks to join another player's clan, which has this join rule.
  void AskToJoin(std::int32_t rule) {
    // The rule is saved on the server before the card opens, so the request is judged by it. In
    // these tests 0 admits the player at once, 1 files an application and 2 refuses.
    auto clan = server::Group::Find(GetServerPlayer().GetWorld(), "800103").value();
    clan.info.set_needverification(rule);
    clan.Save();
    LocalGroup shown;
    shown.GroupID = "800103";
    core::Dialog<>& card = *core::Open<ClanJoinDetailDialog>(ClanJoinDetailDialogCtx{{}, shown});
    Play(0.5);
    Click(card, "joinBtn");
  }
  // Looks the clan up anew on each call, so a check made after a click sees what the server holds
  // by then. Empty when the player is in no clan.
  std::optional<server::Group> GetServerClan() {
    return server::Group::FindOf(GetServerPlayer(), GroupType::Clan);
  }
};

// Opening the hub while it is already open must keep the search text and its empty result. Leaving
// the clan page or closing the hub must drop both and bring the suggestions back.
TEST_F(ClanScreensTest, SearchSurvivesReconnectButNotOtherTabs) {
  Show(R"(<Use template="Dialogs/HomeTabSocialDialog" name="hub"/>)");
  auto& hub = Find<HomeTabSocialDialog>("hub");
  hub.Open();
  Play(0.5);
  auto& panel = *hub.GetComponentInChildren<ClanRecPanel>();
  const auto& list = *panel.GetComponentInChildren<engine::ListView>();
  // Read before the first search, as the count to which the list must return after each round.
  const int suggestions = list.GetCount();
  const auto& text = *panel.GetComponentInChildren<engine::TextInput>();
  // Two ways of leaving the page and coming back: by another tab, and by closing the whole hub.
  // The second round starts from the state that the first one has restored.
  const std::function<void()> returns[] = {[&] {
                                             hub.SelectTab(SocialTabType::FriendsPage);
                                             hub.SelectTab(SocialTabType::ClanPage);
                                           },
                                           [&] {
                                             hub.Close();
                                             hub.Open();
                                           }};
  for (const auto& comeBack : returns) {
    Type(panel, "input", "Nobody's clan");
    Click(panel, "searchButton");
    EXPECT_EQ(list.GetCount(), 0);
    hub.Open();  // as after a reconnect
    Play(0.2);
    EXPECT_EQ(text.GetText(), "Nobody's clan");
    EXPECT_EQ(list.GetCount(), 0);
    comeBack();
    Play(0.2);
    EXPECT_EQ(text.GetText(), "");
    EXPECT_EQ(list.GetCount(), suggestions);
  }
}

TEST_F(ClanScreensTest, CreatingClanNeedsValidName) {
  Found("Lar");
  EXPECT_TRUE(core::IsOpen<ClanCreateDialog>()) << "must refuse a short name";
  // The refusal left the dialog open, so it is closed here; otherwise the check after the second
  // attempt could find the old one.
  core::Close<ClanCreateDialog>();
  // Read right before the second attempt, so that a drop can be put down to that clan alone.
  const std::int64_t before = server::GetBalance(GetServerPlayer(), Gems);
  // Seven characters that take 21 bytes in UTF-8, so a length limit would judge this name
  // differently if it counted bytes.
  Found("云上的跑步者们");
  EXPECT_FALSE(core::IsOpen<ClanCreateDialog>());
  ASSERT_TRUE(ClanHandler::IsInClan());
  // Only a drop is checked and not its size, because the price comes from the configuration.
  EXPECT_LT(server::GetBalance(GetServerPlayer(), Gems), before);
  EXPECT_EQ(ClanHandler::GetMemberRole(GetServerPlayer().GetUserId()), GroupRole::GroupOwner);
}

TEST_F(ClanScreensTest, ButtonSaysIfClanIsFree) {
  auto& table = net::BootConfigManager::Social;
  const auto earlier = table.GetValue();
  // A copy is emptied, not the shared bundle, so that the pointer kept in earlier still leads to
  // the real price. An empty price list is what makes a clan free.
  auto free = std::make_shared<net::SocialCfgBundle>(*earlier);
  free->ClanCfg.CreateClanSpend.clear();
  table.SetValue(free);
  // Opened after the configuration is swapped, so that the button is filled from the free one.
  const core::Dialog<>& dialog = *core::Open<ClanCreateDialog>();
  Play(0.5);
  const auto texts = app::GetVisibleTexts(*dialog.GetObject().Find("createBtn"));
  ASSERT_EQ(texts.size(), 1u);
  // Compares the end only, which lets other wording stand before the word for free.
  EXPECT_TRUE(texts[0].ends_with(engine::Localise("label_store_free")));
  table.SetValue(earlier);
}

TEST_F(ClanScreensTest, RefusedClanKeepsTypedName) {
  // Saving does not notify the client, so the dialog still sees a player without a clan and sends
  // its request. The refusal therefore comes from the server, and the dialog must stay open with
  // the name in it.
  pb::GroupInfo other;  // the game doesn't know of it
  other.set_grouptype(static_cast<std::int32_t>(GroupType::Clan));
  server::Group(GetServerPlayer(), other).Save();
  Found("Mud Larks");
  core::Dialog<>* const dialog = core::FindOpenNamed("ClanCreateDialog");
  ASSERT_TRUE(dialog);
  EXPECT_EQ(dialog->GetObject().Find("nameInput")->GetComponent<engine::TextInput>()->GetText(),
            "Mud Larks");
  EXPECT_EQ(GetToast(), engine::Localise("tip_own_club_already"));
}

TEST_F(ClanScreensTest, JoinRequestReportsItsOutcome) {
  AskToJoin(1);
  EXPECT_EQ(GetToast(), engine::Localise("label_friend_applied"));
  Play(5);
  AskToJoin(2);
  EXPECT_EQ(GetToast(), engine::Localise("tip_group_join_refused"));
  // Closed first, so that the text read at the end must belong to the request below.
  core::Close<core::TipsDialog>();
  // Goes to the service directly, which reaches the server with an id that no group has.
  core::Context::Services<SocialController>().group.JoinGroup("700001");  // no longer exists
  Play(0.2);
  EXPECT_EQ(GetToast(), engine::Localise("guild_not_exist"));
}

TEST_F(ClanScreensTest, ClanScreensCloseWhenPlayerIsRemoved) {
  Found("Mud Larks");
  const LocalGroup clan = ClanHandler::GetLocalClan().value();
  core::Open<ChatDialog>(
      ChatDialogCtx{{}, clan.GroupName, "", clan.GroupID, ChatConst::ClanChatType});
  core::Open<ClanApplicationDialog>(ClanApplicationCtx{{}, clan.GroupID});
  core::Dialog<>& roles = *core::Open<ClanRoleDialog>();
  Play(0.5);
  // Leaves an unsaved change in the role editor. Going back would then ask a question first, as
  // the test of the role editor shows, but a removal must not wait for an answer.
  roles.GetComponentInChildren<ClanRolePermEditorItem>()->OnToggleClick();
  auto group = GetServerClan();
  server::Kick(*group, GetServerPlayer());
  Play(0.2);
  EXPECT_FALSE(core::IsOpen<ChatDialog>());
  EXPECT_FALSE(core::IsOpen<ClanApplicationDialog>());
  EXPECT_FALSE(core::IsOpen<ClanRoleDialog>()) << "must close despite unsaved changes";
  // The one dialog left is the tip read in the next check. A leftover question about unsaved
  // changes would raise the count to 2.
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);
  EXPECT_EQ(GetToast(), engine::Localise("tip_group_left"));
}

TEST_F(ClanScreensTest, PromotionGrantsPermissionsImmediately) {
  // Joins with the rule that admits at once. The new member has no access to the settings yet,
  // which the hidden button confirms below.
  AskToJoin(0);
  core::Close<ClanJoinDetailDialog>();
  Show(R"(<Use template="clan/hall_within" name="hall"/>)");
  auto& hall = Find<ClanHallWithinV2>("hall");
  hall.Init();
  hall.ViewBase::Show();
  auto& menu = Find<ClanMainBubble>("clanMainBubble");
  menu.OnClickBubble();
  const auto& settings = Find<engine::RectTransform>("settingBtn").GetObject();
  EXPECT_FALSE(settings.IsActive());
  auto group = GetServerClan();
  pb::GroupMemberInfoSetTips changed;
  auto* const member = group->FindMember(GetServerPlayer().GetUserId());
  // The member points into the group, so this change is what Save stores, and the notification is
  // built from the same entry. Saving alone would leave the client with the old role.
  member->set_rolelevel(GroupRole::GroupManager);
  group->Save();
  *changed.mutable_changeduser() = group->MakeMember(*member);
  group->NotifyMembers(Constant::GroupMemberInfoSetNotification, changed);
  Play(0.2);
  // The menu has stayed open since before the promotion, so the button must appear without the
  // menu being opened again.
  EXPECT_TRUE(settings.IsActive());
  // Collects the role levels in the order of the rows. A lower number is a higher rank, so the
  // list is right when the levels never fall from one row to the next; equal levels may follow
  // each other.
  std::vector<std::int32_t> levels;
  for (const auto* row : hall.GetComponentsInChildren<ClanMemberItem>()) {
    levels.push_back(GroupDB::GetGroupMemberInfo("800103", row->GetUser().UserID)->RoleLevel);
  }
  EXPECT_TRUE(std::ranges::is_sorted(levels)) << "must list the leader and deputies first";
}

TEST_F(ClanScreensTest, SettingsCloseOnceServerConfirms) {
  Found("Mud Larks");
  core::Dialog<>& dialog =
      *core::Open<ClanSettingDialog>(ClanSettingCtx{{}, ClanHandler::GetLocalClan().value()});
  Play(0.5);
  Type(dialog, "nameInput", "Mud Kings");
  // Holds back the answer to the next request, so that the dialog can be observed while it waits.
  // RefuseIgnoredRequest delivers the answer later, and the click after it is served normally.
  ignoresRequests = true;
  Click(dialog, "confirmBtn");
  // News about the clan arrives while the save is still open. It is not the answer to the save, so
  // the dialog must neither close nor report anything.
  GetServerClan()->PushInfo();  // a member has won trophies
  Play(0.2);
  EXPECT_TRUE(core::IsOpen<ClanSettingDialog>());
  EXPECT_EQ(GetToast(), "");
  Play(11);  // longer than the timeout
  EXPECT_EQ(GetToast(), engine::Localise("tip_no_answer_yet"));
  // The refusal comes after the player was told of the delay, and it must still be reported. The
  // dialog has stayed open with the typed name, so confirming again is enough to save it.
  RefuseIgnoredRequest(server::Events::GroupInfoSet);
  EXPECT_EQ(GetToast(), engine::Localise("tip_group_card_refused"));
  Click(dialog, "confirmBtn");
  EXPECT_FALSE(core::IsOpen<ClanSettingDialog>());
  EXPECT_EQ(ClanHandler::GetLocalClan()->GroupName, "Mud Kings");
  EXPECT_EQ(ClanHandler::GetLocalClan()->Introduction, "") << "must not change the introduction";
}

TEST_F(ClanScreensTest, SavingSettingsKeepsChangesOfOthers) {
  Found("Mud Larks");
  // Changes the introduction as another member would. Save alters the server's group, and PushInfo
  // brings the change to the local clan from which the next dialog is opened.
  const auto introduce = [&](const std::string& introduction) {
    auto clan = GetServerClan();
    clan->info.set_introduction(introduction);
    clan->Save();
    clan->PushInfo();
    Play(0.2);
  };
  const std::string longText(150, 'o');  // longer than the dialog accepts
  introduce(longText);
  const auto open = [&]() -> core::Dialog<>& {
    core::Dialog<>& dialog =
        *core::Open<ClanSettingDialog>(ClanSettingCtx{{}, ClanHandler::GetLocalClan().value()});
    Play(0.5);
    return dialog;
  };
  // Only the name is edited here. The introduction of 150 characters must survive whole, so an
  // untouched field must not be written back from its input.
  core::Dialog<>& first = open();
  Type(first, "nameInput", "Mud Kings");
  Click(first, "confirmBtn");
  EXPECT_EQ(GetServerClan()->info.groupname(), "Mud Kings");
  EXPECT_EQ(GetServerClan()->info.introduction(), longText);

  core::Dialog<>& second = open();
  // Arrives while the dialog is open, so the introduction it was opened with is out of date by the
  // time of saving and must not overwrite this one.
  introduce("All welcome");
  Type(second, "nameInput", "Mud Queens");
  Click(second, "confirmBtn");
  EXPECT_EQ(GetServerClan()->info.groupname(), "Mud Queens");
  EXPECT_EQ(GetServerClan()->info.introduction(), "All welcome");
}

TEST_F(ClanScreensTest, LeavingRoleEditorAsksAboutUnsavedChanges) {
  Found("Mud Larks");
  core::Dialog<>& dialog = *core::Open<ClanRoleDialog>();
  Play(0.5);
  Click(dialog, "addRoleBtn");
  core::Dialog<>& editor = *core::FindOpenNamed("EditorNameDialog");
  Type(editor, "inputField", "Co<a>ch");
  Click(editor, "confirmBtn");
  // A new clan starts with three roles, so the added one is the fourth, at index 3. The part in
  // angle brackets is removed from its name, which turns "Co<a>ch" into "Coach".
  ASSERT_EQ(GetServerClan()->info.grouprole().roleinfo_size(), 4);
  EXPECT_EQ(GetServerClan()->info.grouprole().roleinfo(3).rolename(), "Coach");
  auto* const dropdown = dialog.GetComponentInChildren<engine::Dropdown>();
  EXPECT_EQ(dropdown->GetValue(), 3) << "must select the new role";

  dialog.GetComponentInChildren<ClanRolePermEditorItem>()->OnToggleClick();  // the right to accept
  dialog.BackBtnClick();
  EXPECT_TRUE(core::IsOpen<core::CommonMsgDialog>());
  EXPECT_TRUE(core::IsOpen<ClanRoleDialog>());
  core::Close<core::CommonMsgDialog>();
  // Choosing another role with a change pending asks as well. The negative answer means staying,
  // so the dropdown must go back from 1 to 3.
  dropdown->SetValue(1);
  core::FindOpen<core::CommonMsgDialog>()->OnNegativeBtnClick();
  Play(0.5);
  EXPECT_EQ(dropdown->GetValue(), 3);
  Click(dialog, "confirmPermBtn");
  auto clan = GetServerClan();
  EXPECT_EQ(clan->info.grouprole().roleinfo(3).rolepower(), 1u);

  // The server receives the next change, but its answer is lost with the connection.
  dialog.GetComponentInChildren<ClanRolePermEditorItem>()->OnToggleClick();
  // The second toggle takes the right away again, so 0 is the power the editor now shows. Once the
  // sync has brought the same value, nothing is unsaved and going back must close the dialog
  // without a question.
  clan->info.mutable_grouprole()->mutable_roleinfo(3)->set_rolepower(0);
  clan->Save();
  core::Context::Services<SocialController>().group.SyncGroupJoinedList();
  Play(0.2);
  core::Bus().Publish(core::EventStateReceived{});
  Play(0.1);
  dialog.BackBtnClick();
  EXPECT_FALSE(core::IsOpen<ClanRoleDialog>());
}

TEST_F(ClanScreensTest, OpenClanCanBeJoinedFromItsCard) {
  LocalGroup clan;
  clan.GroupID = "800103";
  core::Dialog<>& dialog = *core::Open<ClanJoinDetailDialog>(ClanJoinDetailDialogCtx{{}, clan});
  Play(0.5);
  Click(dialog, "membersTab");
  // The clan has ten members before the player joins, and the local count must be 11 right after.
  EXPECT_EQ(dialog.GetComponentInChildren<ClanMemberViewPanel>()
                ->GetComponentInChildren<engine::ListView>()
                ->GetCount(),
            10);
  Click(dialog, "joinBtn");
  EXPECT_TRUE(ClanHandler::IsInClan());
  EXPECT_EQ(GroupDB::GetGroupMemberCount("800103"), 11u);
  EXPECT_FALSE(core::IsOpen<ClanJoinDetailDialog>());
  EXPECT_EQ(GetToast(), engine::Localise("tip_group_joined"));
}

TEST_F(ClanScreensTest, TeamCanBeCreatedManagedAndLeft) {
  core::Dialog<>& dialog = *core::Open<TeamHallDialog>();
  Play(0.5);
  const engine::SceneObject& settings = *dialog.GetObject().Find("settingBtn");
  EXPECT_FALSE(settings.IsActive());
  // Clicks the first button found below the named parent, whereas Click needs the button on the
  // named object itself.
  const auto clickIn = [&](std::string_view parent) {
    dialog.GetObject().Find(parent)->GetComponentInChildren<ui::AnimatedButton>()->onClick.Raise();
    Play(0.2);
  };
  clickIn("createBtn");
  ASSERT_TRUE(TeamHandler::IsInTeam());
  EXPECT_TRUE(settings.IsActive());
  Click(dialog, "settingBtn");
  const engine::SceneObject& isQuiet = *dialog.GetObject().Find("mute")->Find("enableMark");
  // With the answer held back, the mark must appear at the click. The refusal then has to take it
  // away again.
  ignoresRequests = true;
  Click(dialog, "mute");
  EXPECT_TRUE(isQuiet.IsActive());
  RefuseIgnoredRequest(server::Events::GroupMuteSwitch);
  EXPECT_FALSE(isQuiet.IsActive()) << "must be reset after a refusal";
  const std::string teamId = TeamHandler::GetLocalTeam()->GroupID;
  core::Dialog<>& chat = *core::Open<TeamPreviewDialog>();
  Play(0.5);
  // Returns the newest stored message, not the text passed in. A refused message is not stored, so
  // writing "Go!" in the muted team yields "Ready?" once more.
  const auto write = [&](std::string_view text) {
    chat.GetComponentInChildren<engine::TextInput>()->SetText(text);
    Click(chat, "sendBtn");
    return ChatDbUtil::GetMessageList(teamId, ChatConst::TeamChatType, 1, 0).at(0).Content;
  };
  EXPECT_EQ(write("Ready?"), "Ready?");
  // The same button as before, but now the server answers, so the mute reaches the local team and
  // blocks the next message.
  Click(dialog, "mute");
  EXPECT_EQ(TeamHandler::GetLocalTeam()->MuteSwitch, 1);
  EXPECT_EQ(write("Go!"), "Ready?") << "must refuse messages in a muted team";
  chat.Close();
  clickIn("leaveBtn");
  EXPECT_FALSE(TeamHandler::IsInTeam());
  EXPECT_FALSE(settings.IsActive());
}

}  // namespace
}  // namespace racer::social
