/*
 * Fills the name and avatar in the lobby from the user's own record, once on creation and again at
 * each user info event.
 */
#include "home/lobby/home_profile.h"

#include "core/events/event_bus.h"
#include "engine/text/text.h"
#include "progression/player/player_head.h"
#include "social/user/user_db.h"
#include "social/user/user_mgr.h"

namespace racer::home {

RACER_COMPONENT(HomeProfile);

void HomeProfile::OnCreated() {
  core::Bus().Subscribe<social::EventUserInfoUpdate>(
      engine::Bind<&HomeProfile::OnUserInfoUpdate>(this));
  ShowPlayer();
}

void HomeProfile::ShowPlayer() {
  const auto user = social::UserDB::GetSelfUserInfo();
  // Without a record, the name and avatar stay as they were.
  if (!user) return;
  nameTxt->SetText(user->GetDisplayName());
  playerHead->SetPlayerHead(social::UserMgr::GetFace(*user));
}

}  // namespace racer::home
