#pragma once

#include <optional>
#include <set>
#include <span>

#include "proto/socket_event.h"
#include "proto/sync.pb.h"

// Functions for all features that create or change athletes.
namespace racer::server {

class Player;

// Recalculates what depends on model, level and star, such as stats and power.
void UpdateStats(server_api_params::AthleteInfo& athlete);
// Adds a new athlete of the model, with a random trait, to the player's roster. Pushes the athlete
// at once, so that the game knows it before other pushes mention it. Returns the athlete's id.
int AddAthlete(Player& player, int modelId);

// Returns the models of all athletes that the player has.
std::set<int> GetModels(Player& player);
// Returns nothing if the player has no such athlete.
std::optional<server_api_params::AthleteInfo> FindAthlete(Player& player, int athleteId);
// Stores the changed athlete in the roster. The second version also pushes the athlete with the
// event.
void StoreAthlete(Player& player, const server_api_params::AthleteInfo& athlete);
void StoreAthlete(Player& player, const server_api_params::AthleteInfo& athlete,
                  const SocketEvent<No, server_api_params::AthleteInfoResp>& event);
// Removes the athletes from the roster and pushes the change.
void RemoveAthletes(Player& player, std::span<const int> athleteIds);
// Whether the athlete lives in the player's home or defends the player in the arena.
bool IsAthleteBusy(Player& player, int athleteId);

// Adds a race to the athlete's career. `pace` is in hundredths of a meter per second.
void AddToCareer(Player& player, int athleteId, int rank, int pace);

}  // namespace racer::server
