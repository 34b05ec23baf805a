/*
 * Runs a stored action, after showing a tip, when the group with the stored ID leaves the player's
 * joined groups.
 */
#include "social/groups/membership_guard.h"

#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "social/base/social_controller.h"

namespace racer::social {

void MembershipGuard::Begin(std::string group, std::function<void()> action) {
  groupId = std::move(group);
  onLeft = std::move(action);
  core::Context::Services<SocialController>().group.listener.OnJoinedGroupDeleted +=
      engine::Bind<&MembershipGuard::OnJoinedGroupDeleted>(this);
}

void MembershipGuard::OnJoinedGroupDeleted(const LocalGroup& group) {
  if (group.GroupID != groupId || !onLeft) return;
  core::TipsDialog::ShowDialog(engine::Localise("tip_group_left"));
  // Empties the member before the call, so a repeated event for the same group finds no action and
  // returns early.
  std::exchange(onLeft, nullptr)();
}

}  // namespace racer::social
