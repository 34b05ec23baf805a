/*
 * Draws a player's avatar and name, and a clan's badge. ProfileView stores the player and then
 * calls the subclass's SetView. A profile update from the event bus goes through the same Setup if
 * it contains the stored player's ID, so first display and later changes are drawn alike.
 */
#include "social/profile/user_head_frame.h"

#include "core/events/event_bus.h"
#include "social/user/user_db.h"
#include "social/user/user_mgr.h"
#include "ui/images/image_util.h"

namespace racer::social {

using ui::ImageUtil;

RACER_COMPONENT(UserHeadFrame);
RACER_COMPONENT(UserNameText);
RACER_COMPONENT(ClanAvatarFrame);

void ProfileView::OnCreated() {
  core::Bus().Subscribe(engine::Bind<&ProfileView::OnUserInfoUpdate>(this));
}

void ProfileView::Setup(const std::string& userId) { Setup(UserDB::GetUserInfo(userId)); }

void ProfileView::Setup(const net::LocalUser& playerData) {
  DisplayPlayer = playerData;
  SetView();
}

void ProfileView::OnUserInfoUpdate(const EventUserInfoUpdate& update) {
  // Without an ID there is no player to follow, as after SetNameText.
  if (DisplayPlayer.UserID.empty()) return;
  if (const net::LocalUser* user = update.TryGetLocalUser(DisplayPlayer.UserID)) Setup(*user);
}

void UserHeadFrame::SetView() {
  const std::string face = UserMgr::GetFace(DisplayPlayer);
  if (face.empty()) {
    Reset();
  } else {
    ImageUtil::SetWebSpriteAuto(*headImg, face, &ImageUtil::GetAssetIcon("account"));
  }
  if (grounds.empty()) return;
  // The same ID gives the same background on each redraw within a run. A hash of 17 with 5
  // backgrounds selects index 2. The check above prevents a division by zero.
  const std::size_t chosen = std::hash<std::string>()(DisplayPlayer.UserID) % grounds.size();
  ground->SetFill(grounds[chosen]);
}

void UserHeadFrame::Reset() { ImageUtil::SetWebSpriteAuto(*headImg, "local://account"); }

void UserNameText::SetView() {
  nameText->SetText(DisplayPlayer.UserID.empty() ? "" : DisplayPlayer.GetDisplayName());
}

void UserNameText::SetNameText(const std::string& userName) {
  // Clears the ID as well, so that a later profile update cannot overwrite this text.
  DisplayPlayer = {};
  nameText->SetText(userName);
}

void ClanAvatarFrame::Setup(const std::string& faceUrl) {
  ImageUtil::SetWebSpriteAuto(*headImg, faceUrl.empty() ? "local://clan" : faceUrl,
                              &ImageUtil::GetAssetIcon("clan"));
}

}  // namespace racer::social
