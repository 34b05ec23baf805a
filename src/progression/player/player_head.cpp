/*
 * Loads a face into an image, with the sprite found there at creation, or else the "account" icon,
 * as its placeholder.
 */
#include "progression/player/player_head.h"

#include "ui/images/image_util.h"

namespace racer::progression {

RACER_COMPONENT(PlayerHead);

void PlayerHead::OnCreated() {
  unknownHead = playerHead->GetSprite();
  if (!unknownHead) unknownHead = &ui::ImageUtil::GetAssetIcon("account");
}

void PlayerHead::SetPlayerHead(const std::string& faceUrl) {
  ui::ImageUtil::SetWebSpriteAuto(*playerHead, faceUrl, unknownHead);
}

}  // namespace racer::progression
