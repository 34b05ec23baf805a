/*
 * Shows a player's picture from the game's own sprites.
 */
#include "economy/player/player_head.h"

#include "engine/data/assets.h"
#include "engine/render/texture.h"

namespace racer::economy {

RACER_COMPONENT(PlayerHead);

void PlayerHead::SetPlayerHead(const std::string& faceUrl) {
  constexpr std::string_view Local = "local://";
  if (!faceUrl.starts_with(Local)) return;
  playerHead->SetSprite(engine::FindAsset<engine::Sprite>(faceUrl.substr(Local.size())));
}

}  // namespace racer::economy
