#pragma once

#include <vector>

#include "net/config/boot_bundles.h"
#include "server/player.h"

// Friendships between players.
namespace racer::server {

const net::SocialCfgBundle& GetSocialCfg();

bool AreFriends(Player& player, const Player& other);
// The oldest friendship first.
std::vector<Player*> GetFriends(Player& player);
// Pushes the player's current name, avatar and trophies to all friends.
void UpdateFriends(Player& player);
// Sends a friend request. Scripted players answer after a while. Returns 0, or why it is not
// possible.
Refusal AskToBeFriends(Player& player, Player& other);
// Removes the player from the friend lists of all others.
void LeaveFriends(Player& player);

}  // namespace racer::server
