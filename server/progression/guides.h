#pragma once

#include "net/config/player_records.h"

namespace racer::server {

class Player;

// He needs to be led nowhere any more.
void FinishGuides(Player& player);
// It leads him once more.
void ForgetGuide(Player& player, net::GuidePipelineType guide);

}  // namespace racer::server
