/*
 * Declares a dialog with a panel for the applications to the clan named in its context, and with a
 * guard whose callback closes the dialog.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "social/clan/clan_screens.h"
#include "social/groups/group_application_panel.h"
#include "social/groups/membership_guard.h"

namespace racer::social {

class ClanApplicationDialog : public core::Dialog<ClanApplicationCtx> {
 public:
  void Show() override;

 private:
  engine::Ref<GroupApplicationPanel> panel;
  MembershipGuard membershipGuard;

  BOOST_DESCRIBE_CLASS(ClanApplicationDialog, (Dialog<ClanApplicationCtx>), (), (), (panel))
};

}  // namespace racer::social
