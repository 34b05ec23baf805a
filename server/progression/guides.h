#pragma once

#include "net/config/player_records.h"

namespace racer::server {

class Player;

// Marks all guides as finished.
void FinishGuides(Player& player);
// Makes the guide start again.
void ForgetGuide(Player& player, net::GuidePipelineType guide);

}  // namespace racer::server
