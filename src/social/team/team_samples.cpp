/*
 * Registers samples that open the team and group dialogs in chosen states. A sample that needs a
 * team or clan joins it through SampleGroups before it opens the dialog, because the team's chat,
 * for one, reads the database as it opens. Steps inside a panel follow through Later.
 */
#include "core/dialog/samples.h"
#include "social/groups/group_samples.h"
#include "social/team/team_hall_dialog.h"
#include "social/team/team_screens.h"

namespace racer::social {
namespace {

RACER_SAMPLE(TeamHallDialog) {
  SampleGroups::AddFriends();
  SampleGroups::JoinTeam();
  core::Open<TeamHallDialog>();
}
RACER_SAMPLE(TeamHallDialog, Alone) { core::Open<TeamHallDialog>(); }
RACER_SAMPLE(TeamHallDialog, Member) {
  SampleGroups::JoinTeam();
  core::Open<TeamHallDialog>();
  core::Later<TeamHallSelfPanel>([](TeamHallSelfPanel& panel) {
    // Takes the second member in the list, so the sample team needs at least two.
    panel.OnMemberClick(panel.GetComponentsInChildren<TeamHallSelfMember>().at(1));
  });
}
RACER_SAMPLE(TeamHallDialog, Rules) {
  SampleGroups::JoinTeam();
  core::Open<TeamHallDialog>();
  const engine::Ref dialog = core::FindOpen<TeamHallDialog>();
  // Tab 0 has the friends, as in ShowFriends, so the settings panel needs another tab.
  engine::Ref(dialog->GetComponentInChildren<ui::TabButtonHub>())->Select(1);
  core::Later<TeamHallSettingPanel>([](TeamHallSettingPanel& panel) { panel.Show(); });
}
RACER_SAMPLE(TeamPreviewDialog) {
  SampleGroups::JoinTeam();
  core::Open<TeamPreviewDialog>();
}
RACER_SAMPLE(TeamPreviewDialog, Empty) { core::Open<TeamPreviewDialog>(); }
RACER_SAMPLE(GroupApplicationDialog) {
  SampleGroups::JoinClan(GroupRole::GroupOwner);
  core::Open<GroupApplicationDialog>(GroupApplicationDialogCtx{{}, SampleGroups::ClanId});
}

}  // namespace
}  // namespace racer::social
