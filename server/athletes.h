#pragma once

#include "proto/sync.pb.h"

// What all that creates or changes athletes has in common.
namespace racer::server {

class Player;

// The strengths that follow from model, level and star.
void UpdateStats(server_api_params::AthleteInfo& athlete);
// A new athlete of that model, with a trait by chance, joins the player's roster; his game knows of
// it before it hears anything else. Gives the athlete's id.
int AddAthlete(Player& player, int modelId);

}  // namespace racer::server
