/*
 * Shows the chat of the player's team, or an empty panel if there is none. SetView chooses between
 * them when the dialog opens and again when the shown team is deleted. It passes the group's ID to
 * the chat panel, which checks the group before it sends a message.
 */
#include "social/team/team_preview_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/base/social_helper.h"
#include "social/groups/group_db.h"
#include "social/team/team_handler.h"
#include "social/user/user_db.h"

namespace racer::social {

RACER_COMPONENT(GroupChatPanel);
RACER_COMPONENT(TeamPreviewDialog);

void GroupChatPanel::Init(const std::string& groupId, std::int32_t sessionType) {
  GroupId = groupId;
  chatField->Enter(groupId, sessionType, UserDB::GetUserInfo(SocialHelper::UserId()));
}

void GroupChatPanel::OnSendClick() {
  // Read again for each message, because the player may have left the group or the group may have
  // been muted since Init. The missing group is tested first, as it has no MuteSwitch to read.
  const auto group = GroupDB::GetJoinedGroup(GroupId);
  const char* error = !group                                    ? "guild_not_exist"
                      : group->MuteSwitch == Constant::SwitchOn ? "group_mute_switch_on"
                                                                : nullptr;
  if (error) return core::TipsDialog::ShowDialog(engine::Localise(error));
  chatField->OnSendMessage();
}

// Entering the chat also marks it as read.
void TeamPreviewDialog::Show() {
  Dialog::Show();
  core::Context::Services<SocialController>().group.listener.OnJoinedGroupDeleted +=
      engine::Bind<&TeamPreviewDialog::OnJoinedGroupDeleted>(this);
  SetView();
}

void TeamPreviewDialog::SetView() {
  const auto team = TeamHandler::GetLocalTeam();
  groupID = team ? team->GroupID : "";
  emptyPanel->SetActive(!team);
  chatPanel->GetObject().SetActive(team.has_value());
  if (team) chatPanel->Init(groupID, ChatConst::TeamChatType);
}

void TeamPreviewDialog::OnJoinedGroupDeleted(const LocalGroup& group) {
  // Losing another group, such as a clan, must not enter the chat again.
  if (group.GroupID == groupID) SetView();
}

void TeamPreviewDialog::OnTeamUpClick() {
  Close();
  core::Open<TeamHallDialog>();
}

}  // namespace racer::social
