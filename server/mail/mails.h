#pragma once

#include <boost/json/object.hpp>

#include "server/items.h"
#include "server/player.h"

namespace racer::server {

// A letter for the player, whether he plays or not: "type", "contentMap" and "itemList" as a
// MailItem has them, and for how many "days" it stays. The presents join those of the letter.
void SendMail(Player& player, const boost::json::object& letter, const Rewards& presents = {});

}  // namespace racer::server
