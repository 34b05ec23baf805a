/*
 * Declares a dialog for choosing a member's role, and the row used for a single choice. The rows
 * only hold a role and show a mark; which one is chosen is known to the dialog alone, which passes
 * the mark on to them.
 */
#pragma once

#include <optional>

#include "core/dialog/dialog.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "social/clan/clan_screens.h"
#include "social/groups/membership_guard.h"
#include "social/profile/user_head_frame.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::social {

// A role to choose. Template: clan/role_toggle.
class ClanRoleToggleItem : public engine::Component {
 public:
  void Setup(const LocalGroupRole& role);
  void SetMark(bool isMarked);
  const LocalGroupRole& GetRole() const { return RoleInfo; }

 private:
  engine::Ref<engine::Text> nameText;
  engine::Ref<engine::Shape> body;
  engine::Ref<engine::SceneObject> toggleMark;
  // A copy of the role, which the dialog reads back when the row is tapped or marked.
  LocalGroupRole RoleInfo;

  BOOST_DESCRIBE_CLASS(ClanRoleToggleItem, (Component), (), (), (nameText, body, toggleMark))
};

// Gives a member another role, or makes the member the leader.
class ClanRoleGrandDialog : public core::Dialog<ClanRoleGrandDialogContext> {
 public:
  void Show() override;
  void OnRoleClick(engine::Ref<ClanRoleToggleItem> item);
  void OnConfirmClick();

 private:
  void SetMarks();

  engine::Ref<UserHeadFrame> userHead;
  engine::Ref<UserNameText> userName;
  engine::Ref<engine::Text> currentRoleText;
  engine::Ref<engine::SceneObject> roleItemParent;
  engine::Ref<ClanRoleToggleItem> roleToggleItemPre;
  // Empty until Show creates it from the row template, so SetMarks must not run earlier.
  std::optional<ui::InstantiatePool<ClanRoleToggleItem>> roleItemPool;
  // Role ids: the member's role on opening, and the one picked now.
  std::int32_t CurRole = 0, MarkedRole = 0;
  MembershipGuard membershipGuard;

  BOOST_DESCRIBE_CLASS(ClanRoleGrandDialog, (Dialog<ClanRoleGrandDialogContext>),
                       (OnRoleClick, OnConfirmClick), (),
                       (userHead, userName, currentRoleText, roleItemParent, roleToggleItemPre))
};

}  // namespace racer::social
