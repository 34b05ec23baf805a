#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace racer::server {

class Player;

// Finds another player with a defense and a score in or near this range. Skips the players in
// `except`, and scripted players whose athletes equal those of a player in `except`. Returns null
// if the arena is almost empty.
Player* FindArenaRival(Player& player, std::int64_t lowest, std::int64_t highest,
                       const std::vector<Player*>& except = {});
// Whether the player can race against this rival now.
bool IsOnOffer(Player& player, std::string_view rivalId);
// Offers new rivals, without using one of the player's refreshes.
void OfferRivals(Player& player);
// Pushes the rivals again to the connected players who are offered this one. Call it when the
// rival's map or lineup changes, or the account is deleted.
void UpdateOffers(Player& rival);

}  // namespace racer::server
