/*
 * Hands one user to the avatar, name and online state, and opens that player's card on a tap.
 */
#include "social/profile/player_view.h"

#include "social/hub/hub_screens.h"

namespace racer::social {

RACER_COMPONENT(PlayerView);
RACER_COMPONENT(ApplicationPlayerView);

void PlayerView::Setup(const net::LocalUser& user) {
  ViewModel = user;
  // Each part is optional, so a template may leave it out.
  if (userHead) userHead->Setup(user);
  if (userName) userName->Setup(user);
  if (userOnlineState) userOnlineState->Setup(user.UserID);
}

void PlayerView::OnClickEvent() {
  core::Open<PlayerInfoDialog>(PlayerInfoContext{{}, ViewModel.UserID});
}

}  // namespace racer::social
