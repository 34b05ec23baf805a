/*
 * Opens the clan dialogs with sample data. Samples that depend on membership first join a sample
 * clan or team through SampleGroups, because the dialogs look up group data while they open; the
 * others need only a context or nothing at all.
 */
#include "core/dialog/samples.h"
#include "engine/data/localisation.h"
#include "social/clan/clan_avatar_select_dialog.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_role_dialog.h"
#include "social/clan/clan_screens.h"
#include "social/clan/clan_setting_dialog.h"
#include "social/groups/group_db.h"
#include "social/groups/group_samples.h"

namespace racer::social {
namespace {

RACER_SAMPLE(ClanCreateDialog) { core::Open<ClanCreateDialog>(); }
RACER_SAMPLE(ClanSearchDialog) { core::Open<ClanSearchDialog>(); }
RACER_SAMPLE(ClanAvatarSelectDialog) {
  // Uses the second avatar of the configuration; at() throws if there are fewer than two.
  ClanAvatarSelectDialog::ShowDialog(ClanManager::GetConfig().ClanAvatar.at(1).Avatar, {});
}
RACER_SAMPLE(ClanJoinDetailDialog) {
  LocalGroup clan;
  clan.GroupID = "800104";
  clan.GroupName = "Pond Patrol";
  clan.FaceURL = "local://avatar_animal_1602";
  clan.Introduction = "Hop in!";
  clan.Lang = "en";
  clan.MemberCount = 4;
  core::Open<ClanJoinDetailDialog>(ClanJoinDetailDialogCtx{{}, clan});
}
RACER_SAMPLE(ClanSettingDialog) {
  core::Open<ClanSettingDialog>(ClanSettingCtx{{}, SampleGroups::JoinClan(GroupRole::GroupOwner)});
}
RACER_SAMPLE(ClanSettingDialog, Rules) {
  core::Open<ClanSettingDialog>(ClanSettingCtx{{}, SampleGroups::JoinClan(GroupRole::GroupOwner)});
  // The rules tab is chosen in a deferred step, on the dialog opened above.
  core::Later<ClanSettingDialog>([](ClanSettingDialog& dialog) { dialog.OnSelectVerification(); });
}
RACER_SAMPLE(ClanApplicationDialog) {
  SampleGroups::JoinClan(GroupRole::GroupOwner);
  core::Open<ClanApplicationDialog>(ClanApplicationCtx{{}, SampleGroups::ClanId});
}
RACER_SAMPLE(ClanApplicationDialog, Empty) {
  SampleGroups::JoinTeam();
  core::Open<ClanApplicationDialog>(ClanApplicationCtx{{}, SampleGroups::TeamId});
}
RACER_SAMPLE(ClanRoleDialog) {
  SampleGroups::JoinClan(GroupRole::GroupOwner);
  core::Open<ClanRoleDialog>();
  const engine::Ref dialog = core::FindOpen<ClanRoleDialog>();
  // Moves the dropdown to its third entry, so the sample clan needs at least three roles.
  engine::Ref(dialog->GetComponentInChildren<engine::Dropdown>())->SetValue(2);
}
RACER_SAMPLE(ClanRoleGrandDialog) {
  SampleGroups::JoinClan(GroupRole::GroupOwner);
  // The clan must be joined first and contain this member, since value() throws on an empty
  // optional.
  core::Open<ClanRoleGrandDialog>(ClanRoleGrandDialogContext{
      {}, GroupDB::GetGroupMemberInfo(SampleGroups::ClanId, "200041").value()});
}
RACER_SAMPLE(EditorNameDialog) {
  // "Coach" is the initial content; the last two empty values leave both callbacks unset.
  core::Open<EditorNameDialog>(EditorNameContext{
      {}, engine::Localise("role"), engine::Localise("rename_check_error"), "Coach", {}, {}});
}

}  // namespace
}  // namespace racer::social
