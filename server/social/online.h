#pragma once

#include <vector>

#include "server/player.h"

// Which players are online, and whom they might want as friends.
namespace racer::server {

// The status of scripted players changes every hour.
bool IsOnline(const Player& player);
// Pushes the online status of the other player, with this type of notification.
void PushOnlineState(Player& player, const Player& other, std::int32_t notification);

constexpr int Neighbours = 60;
// Chooses one of the `neighbours` scripted players who are closest in trophies. Returns null if it
// finds none who is not a friend yet.
Player* FindNeighbour(Player& player, int neighbours = Neighbours);
// Returns players who are not friends yet: connected persons first, then scripted players with
// similar trophies.
std::vector<Player*> RecommendPlayers(Player& player, std::size_t count);

}  // namespace racer::server
