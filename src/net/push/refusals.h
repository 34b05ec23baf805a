#pragma once

#include <cstdint>
#include <string_view>

namespace racer::net {

// Tells the player that something he asked for has not happened, and why. Each refusal of the
// server is told by itself, after the screens have taken back what they had shown already. What the
// game asks without the player fails in silence; a table in refusals.cpp names it.
void TellFailure(std::string_view request, std::int32_t errCode = 0);
// Tells him that the server has not answered yet.
void TellDelay(std::string_view request);
// Nothing that the server still tells will show what has become of it. A new launch brings all.
void OfferLaunch();

}  // namespace racer::net
