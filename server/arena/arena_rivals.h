#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace racer::server {

class Player;

// Somebody else with a defence and a score between the two, or next to them; null when the arena is
// as good as empty. Those in `except` do not count, nor does who looks just like one of them.
Player* FindArenaRival(Player& player, std::int64_t lowest, std::int64_t highest,
                       const std::vector<Player*>& except = {});
// Whether the player may race against that one now.
bool IsOnOffer(Player& player, std::string_view rivalId);
// Others than before; it counts as none of the player's own refreshes.
void OfferRivals(Player& player);

}  // namespace racer::server
