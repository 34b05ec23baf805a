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

// A player whom the server controls, with a name, a face, athletes and a home like a person. The
// scripted players are the rivals, and thousands of other players who are copied from the rivals.
struct ScriptedPlayer {
  std::string userId, name;
  std::int64_t trophies = 0, arenaScore = 0;
  const Rival* model = nullptr;  // the rival whose athletes and home the player has

  // Fills in the player's data in an initial push, for example trophies or athletes. Leaves pushes
  // without such data unchanged.
  void Fill(google::protobuf::Message& push) const;
};

// Sorted by trophies, the best first.
const std::vector<ScriptedPlayer>& GetScriptedPlayers();
// Returns null if the player is a person.
const ScriptedPlayer* FindScriptedPlayer(std::string_view userId);

}  // namespace racer::server
