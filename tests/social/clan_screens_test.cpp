#include "social/clan/clan_screens.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "engine/text/text_input.h"
#include "engine/widgets/dropdown.h"
#include "engine/widgets/list_view.h"
#include "net/account/login_helper.h"
#include "server/items.h"
#include "server/social/groups.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_members.h"
#include "social/clan/clan_role_dialog.h"
#include "social/groups/group_db.h"
#include "social/team/team_handler.h"
#include "social/team/team_screens.h"
#include "support/served_player_test.h"
#include "ui/widgets/animated_button.h"

namespace racer::social {
namespace {

constexpr int Gems = 901, Exp = 501;

// The screens of clans and teams, against the server.
class ClanScreensTest : public test::ServedPlayerTest {
 protected:
  ClanScreensTest() {
    server::Rewards gifts;
    server::AddReward(gifts, Gems, 500);
    server::AddReward(gifts, Exp, 5000);
    server::ChangeBalances(GetServerPlayer(), gifts);
    Play(0.1);
  }

  static void Type(core::Dialog<>& dialog, std::string_view field, std::string_view text) {
    dialog.GetObject().Find(field)->GetComponent<engine::TextInput>()->SetText(text);
  }
  void Click(core::Dialog<>& dialog, std::string_view button) {
    dialog.GetObject().Find(button)->GetComponent<ui::AnimatedButton>()->onClick.Raise();
    Play(0.2);
  }
  void Found(const std::string& name) {
    core::Dialog<>& dialog = *core::Open<ClanCreateDialog>();
    Play(0.5);
    Type(dialog, "nameInput", name);
    Click(dialog, "createBtn");
  }
  std::optional<server::Group> GetServerClan() {
    return server::Group::FindOf(GetServerPlayer(), GroupType::Clan);
  }
};

TEST_F(ClanScreensTest, AClanIsFoundedWithAProperName) {
  Found("Lar");
  EXPECT_TRUE(core::IsOpen<ClanCreateDialog>()) << "too short";
  core::Close<ClanCreateDialog>();
  const std::int64_t before = server::GetBalance(GetServerPlayer(), Gems);
  Found("云上的跑步者们");
  EXPECT_FALSE(core::IsOpen<ClanCreateDialog>());
  ASSERT_TRUE(ClanHandler::IsInClan());
  EXPECT_LT(server::GetBalance(GetServerPlayer(), Gems), before);
  EXPECT_EQ(ClanHandler::GetMemberRole(GetServerPlayer().GetUserId()), GroupRole::GroupOwner);
}

TEST_F(ClanScreensTest, SettingsCloseWhenTheServerHasThem) {
  Found("Mud Larks");
  core::Dialog<>& dialog =
      *core::Open<ClanSettingDialog>(ClanSettingCtx{{}, ClanHandler::GetLocalClan().value()});
  Play(0.5);
  Type(dialog, "nameInput", "Mud Kings");
  isDeaf = true;
  Click(dialog, "confirmBtn");
  EXPECT_TRUE(core::IsOpen<ClanSettingDialog>());
  Play(11);  // longer than anybody waits
  isDeaf = false;
  Click(dialog, "confirmBtn");
  EXPECT_FALSE(core::IsOpen<ClanSettingDialog>());
  EXPECT_EQ(ClanHandler::GetLocalClan()->GroupName, "Mud Kings");
  EXPECT_EQ(ClanHandler::GetLocalClan()->Introduction, "") << "nothing was written";
}

TEST_F(ClanScreensTest, RolesAreMadeAndChangesAreNotLost) {
  Found("Mud Larks");
  core::Dialog<>& dialog = *core::Open<ClanRoleDialog>();
  Play(0.5);
  Click(dialog, "addRoleBtn");
  core::Dialog<>& editor = *core::FindOpenNamed("EditorNameDialog");
  Type(editor, "inputField", "Co<a>ch");
  Click(editor, "confirmBtn");
  ASSERT_EQ(GetServerClan()->info.grouprole().roleinfo_size(), 4);
  EXPECT_EQ(GetServerClan()->info.grouprole().roleinfo(3).rolename(), "Coach");
  auto* const dropdown = dialog.GetComponentInChildren<engine::Dropdown>();
  EXPECT_EQ(dropdown->GetValue(), 3) << "the new one is chosen";

  dialog.GetComponentInChildren<ClanRolePermEditorItem>()->OnToggleClick();  // lets people in
  dialog.Close();
  EXPECT_TRUE(core::IsOpen<core::CommonMsgDialog>());
  EXPECT_TRUE(core::IsOpen<ClanRoleDialog>());
  core::Close<core::CommonMsgDialog>();
  dropdown->SetValue(1);
  core::FindOpen<core::CommonMsgDialog>()->OnNegativeBtnClick();
  Play(0.5);
  EXPECT_EQ(dropdown->GetValue(), 3);
  Click(dialog, "confirmPermBtn");
  EXPECT_EQ(GetServerClan()->info.grouprole().roleinfo(3).rolepower(), 1u);
  dialog.Close();
  EXPECT_FALSE(core::IsOpen<ClanRoleDialog>());
}

TEST_F(ClanScreensTest, AnOpenClanIsJoinedFromItsCard) {
  LocalGroup clan;
  clan.GroupID = "800103";
  core::Dialog<>& dialog = *core::Open<ClanJoinDetailDialog>(ClanJoinDetailDialogCtx{{}, clan});
  Play(0.5);
  const engine::SceneObject& join = *dialog.GetObject().Find("joinBtn");
  EXPECT_TRUE(join.IsActive());
  Click(dialog, "membersTab");
  EXPECT_EQ(dialog.GetComponentInChildren<ClanMemberViewPanel>()
                ->GetComponentInChildren<engine::ListView>()
                ->GetCount(),
            10);
  Click(dialog, "joinBtn");
  EXPECT_TRUE(ClanHandler::IsInClan());
  EXPECT_EQ(GroupDB::GetGroupMemberCount("800103"), 11u);
  EXPECT_FALSE(join.IsActive());
}

TEST_F(ClanScreensTest, ATeamIsStartedRuledAndLeft) {
  core::Dialog<>& dialog = *core::Open<TeamHallDialog>();
  Play(0.5);
  const engine::SceneObject& settings = *dialog.GetObject().Find("settingBtn");
  EXPECT_FALSE(settings.IsActive());
  const auto clickIn = [&](std::string_view parent) {
    dialog.GetObject().Find(parent)->GetComponentInChildren<ui::AnimatedButton>()->onClick.Raise();
    Play(0.2);
  };
  clickIn("createBtn");
  ASSERT_TRUE(TeamHandler::IsInTeam());
  EXPECT_TRUE(settings.IsActive());
  Click(dialog, "settingBtn");
  const std::string teamId = TeamHandler::GetLocalTeam()->GroupID;
  core::Dialog<>& chat = *core::Open<TeamPreviewDialog>();
  Play(0.5);
  const auto write = [&](std::string_view text) {
    chat.GetComponentInChildren<engine::TextInput>()->SetText(text);
    Click(chat, "sendBtn");
    return ChatDbUtil::GetMessageList(teamId, ChatConst::TeamChatType, 1, 0).at(0).Content;
  };
  EXPECT_EQ(write("Ready?"), "Ready?");
  Click(dialog, "mute");
  EXPECT_EQ(TeamHandler::GetLocalTeam()->MuteSwitch, 1);
  EXPECT_EQ(write("Go!"), "Ready?") << "it is quiet now";
  chat.Close();
  clickIn("leaveBtn");
  EXPECT_FALSE(TeamHandler::IsInTeam());
  EXPECT_FALSE(settings.IsActive());
}

}  // namespace
}  // namespace racer::social
