#include "social/clan/clan_member_operate.h"

#include "engine/data/localisation.h"
#include "social/base/ask.h"
#include "social/groups/group.h"

namespace racer::social {

using engine::Localise;

void ClanMemberOperate::ShowTransferDialog(const std::string& groupId, const net::LocalUser& user) {
  Ask(Localise("label_club_transfer"),
      Localise("label_confirm_transfer_manager", user.GetDisplayName()),
      [groupId, userId = user.UserID] {
        SocialController::Get<Group>().TransferGroup(groupId, userId);
      });
}

void ClanMemberOperate::ShowKickOutDialog(const std::string& groupId, const net::LocalUser& user) {
  Ask(Localise("label_club_remove"), Localise("label_confirm_remove_club", user.GetDisplayName()),
      [groupId, userId = user.UserID] {
        SocialController::Get<Group>().KickGroupUser(groupId, {userId});
      });
}

}  // namespace racer::social
