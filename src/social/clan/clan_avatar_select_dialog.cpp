/*
 * Opens the avatar picker with the badges from the clan configuration, the current badge and the
 * caller's callback.
 */
#include "social/clan/clan_avatar_select_dialog.h"

#include "social/clan/clan_handler.h"

namespace racer::social {

RACER_COMPONENT(ClanAvatarSelectDialog);

void ClanAvatarSelectDialog::ShowDialog(std::string badgeUrl,
                                        std::function<void(const std::string& badge)> onConfirm) {
  AvatarSelectCtx ctx;
  ctx.AvatarUrl = std::move(badgeUrl);
  ctx.OnConfirm = std::move(onConfirm);
  // The badge type is not checked, so country badges are offered here, unlike in the random choice
  // for a new clan.
  for (const net::AvatarData& badge : ClanManager::GetConfig().ClanAvatar) {
    ctx.AvatarList.push_back(badge.Avatar);
  }
  core::Open<ClanAvatarSelectDialog>(std::move(ctx));
}

}  // namespace racer::social
