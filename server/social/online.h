#pragma once

#include <vector>

#include "server/player.h"

// Who plays at this moment, and who might be a friend of whom.
namespace racer::server {

// Scripted players come and go by the hour.
bool IsOnline(const Player& player);
// Tells the player about the other one's state, with that notification.
void TellState(Player& player, const Player& other, std::int32_t notification);

// A scripted player of about the same trophies who is no friend yet; null when none was found. Only
// they act by themselves.
constexpr int Neighbours = 60;
Player* FindNeighbour(Player& player, int neighbours = Neighbours);
// People whom the player might like to know: persons who are playing, then neighbours.
std::vector<Player*> RecommendPlayers(Player& player, std::size_t count);

}  // namespace racer::server
