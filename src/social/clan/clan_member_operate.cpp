/*
 * Asks the player to confirm before a clan is handed over or a member is removed. The request to
 * the group service is sent from the callback, not when the question is opened.
 */
#include "social/clan/clan_member_operate.h"

#include "core/dialog/ask_to_confirm.h"
#include "engine/data/localisation.h"
#include "social/base/social_controller.h"

namespace racer::social {

using core::AskToConfirm;
using engine::Localise;

void ClanMemberOperate::ShowTransferDialog(const std::string& groupId, const net::LocalUser& user) {
  // The callback runs later, when the references may no longer be valid, so it copies both IDs.
  AskToConfirm(Localise("label_club_transfer"),
               Localise("label_confirm_transfer_manager", user.GetDisplayName()),
               [groupId, userId = user.UserID] {
                 core::Context::Services<SocialController>().group.TransferGroup(groupId, userId);
               });
}

void ClanMemberOperate::ShowKickOutDialog(const std::string& groupId, const net::LocalUser& user) {
  AskToConfirm(Localise("label_club_remove"),
               Localise("label_confirm_remove_club", user.GetDisplayName()),
               [groupId, userId = user.UserID] {
                 // The call takes a list of users, and this one holds a single ID.
                 core::Context::Services<SocialController>().group.KickGroupUser(groupId, {userId});
               });
}

}  // namespace racer::social
