#pragma once

#include <vector>

#include "net/config/boot_bundles.h"
#include "server/player.h"

// Who is whose friend: chats, visits and invitations ask.
namespace racer::server {

const net::SocialCfgBundle& GetSocialCfg();

bool AreFriends(Player& player, const Player& other);
// The oldest friendship first.
std::vector<Player*> GetFriends(Player& player);
// They see how the player is now: his name, picture and trophies.
void TellFriends(Player& player);
// The player would like to be the other one's friend. Scripted ones answer after a while. 0, or why
// it cannot be.
Refusal AskToBeFriends(Player& player, Player& other);
// Nobody has him as a friend any more.
void LeaveFriends(Player& player);

}  // namespace racer::server
