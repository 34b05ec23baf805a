/*
 * Builds the player's own ranking row from the local user and clan data; a source that is missing
 * leaves its fields unset.
 */
#include "modes/shared/rank_info_utils.h"

#include "social/clan/clan_handler.h"
#include "social/user/user_db.h"

namespace racer::modes {

pb::RankUserInfo RankInfoUtils::GetSelfRankInfo() {
  pb::RankUserInfo row;
  pb::UserInfo& info = *row.mutable_userinfo();
  if (const auto user = social::UserDB::GetSelfUserInfo()) {
    info.set_nickname(user->GetDisplayName());
    info.set_faceurl(user->FaceURL);
    info.set_userid(user->UserID);
    info.set_pvpstage(social::UserDBCache::GetUserInfoEx(user->UserID).PvpStage);
  }
  // Accessing mutable_groupinfo creates the submessage, so has_groupinfo, which PlayerRankItem
  // checks, is true only if there is a clan.
  if (const auto clan = social::ClanHandler::GetLocalClan()) {
    info.mutable_groupinfo()->set_groupname(clan->GroupName);
    info.mutable_groupinfo()->set_faceurl(clan->FaceURL);
  }
  return row;
}

}  // namespace racer::modes
