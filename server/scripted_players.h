#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "proto/sync.pb.h"
#include "proto/ws.pb.h"

namespace racer::server {

// A scripted player who is defined in assets/server/rivals.json.
struct Rival {
  server_api_params::UserInfo user;
  std::vector<server_api_params::AthleteInfo> athletes;
  server_api_params::HomeSelfLayout home;
  std::int64_t arenaScore = 0;
  int arenaMap = 0;
  std::vector<int> defence;  // ids of the athletes that defend in the arena
};
const std::vector<Rival>& GetRivals();

// A player whom the server controls, with a name, a face, athletes and a home like a person. These
// are the rivals, and thousands of others who are copied from them.
struct ScriptedPlayer {
  std::string userId, name;
  std::int64_t trophies = 0, arenaScore = 0;
  const Rival* model = nullptr;  // whose athletes and home they have

  // Fills in the initial state, if the push is one that describes a player.
  void Fill(google::protobuf::Message& push) const;
};

// Sorted by trophies, the best first.
const std::vector<ScriptedPlayer>& GetScriptedPlayers();
// Returns null if the player is a person.
const ScriptedPlayer* FindScriptedPlayer(std::string_view userId);

}  // namespace racer::server
