#pragma once

#include <cstdint>
#include <string_view>

namespace racer::net {

// Tells the player that a request has failed, and why. Called for each refusal by the server, after
// the screens have reverted what they had already shown. Requests that the game sends by itself
// fail silently; refusals.cpp lists them.
void ShowFailure(std::string_view request, std::int32_t errCode = 0);
// Tells the player that the server has not answered yet.
void ShowDelay(std::string_view request);
// Offers a relaunch, the only way left to learn the outcome of a request.
void OfferRelaunch();

}  // namespace racer::net
