#pragma once

#include <cstdint>
#include <string_view>

namespace racer::net {

// Tells the player that a request has failed, and why. Called each time the server refuses a
// request, after the screens have reverted what they had already shown. Does nothing for requests
// that the game sends by itself; refusals.cpp lists them.
void ShowFailure(std::string_view request, std::int32_t errCode = 0);
// Tells the player that the server has not answered yet.
void ShowDelay(std::string_view request);
// Offers to relaunch the game. Call this if only a relaunch can show whether a request has
// succeeded.
void OfferRelaunch();

}  // namespace racer::net
