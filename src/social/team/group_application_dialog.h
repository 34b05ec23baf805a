/*
 * Declares a dialog that joins a group's application panel with a membership guard.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "social/groups/group_application_panel.h"
#include "social/groups/membership_guard.h"
#include "social/team/team_screens.h"

namespace racer::social {

class GroupApplicationDialog : public core::Dialog<GroupApplicationDialogCtx> {
 public:
  void Show() override;

 private:
  engine::Ref<GroupApplicationPanel> panel;
  // Given a callback that captures this dialog, so it is a member and ends with it.
  MembershipGuard membershipGuard;

  BOOST_DESCRIBE_CLASS(GroupApplicationDialog, (Dialog<GroupApplicationDialogCtx>), (), (), (panel))
};

}  // namespace racer::social
