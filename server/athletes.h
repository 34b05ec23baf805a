#pragma once

#include <optional>
#include <set>
#include <span>

#include "proto/socket_event.h"
#include "proto/sync.pb.h"

// What all that creates or changes athletes has in common.
namespace racer::server {

class Player;

// The strengths that follow from model, level and star.
void UpdateStats(server_api_params::AthleteInfo& athlete);
// A new athlete of that model, with a trait by chance, joins the player's roster; his game knows of
// it before it hears anything else. Gives the athlete's id.
int AddAthlete(Player& player, int modelId);

// Which kinds the player has.
std::set<int> GetModels(Player& player);
// None when the player has no such athlete.
std::optional<server_api_params::AthleteInfo> FindAthlete(Player& player, int athleteId);
// Replaces the athlete in the roster, and tells the game by that event, if it is given one.
void KeepAthlete(Player& player, const server_api_params::AthleteInfo& athlete);
void KeepAthlete(Player& player, const server_api_params::AthleteInfo& athlete,
                 const SocketEvent<No, server_api_params::AthleteInfoResp>& event);
// They leave for good.
void RemoveAthletes(Player& player, std::span<const int> athleteIds);
// Lives in the player's home or defends him in the arena.
bool IsAthleteBusy(Player& player, int athleteId);

// One more race in the athlete's career, with its place and its pace in hundredths of a metre a
// second.
void AddToCareer(Player& player, int athleteId, int rank, int pace);

}  // namespace racer::server
