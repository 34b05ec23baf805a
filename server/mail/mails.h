#pragma once

#include <boost/json/object.hpp>

#include "server/items.h"
#include "server/player.h"

namespace racer::server {

// Sends a mail, even if the player is offline. `letter` has "type", "contentMap" and "itemList" as
// in MailItem, and the number of "days" until it expires. `presents` are added to its items.
void SendMail(Player& player, const boost::json::object& letter, const Rewards& presents = {});

}  // namespace racer::server
