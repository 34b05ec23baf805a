#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "proto/sync.pb.h"
#include "proto/ws.pb.h"

namespace racer::server {

// One of some sixty who are authored: assets/server/rivals.json.
struct Rival {
  server_api_params::UserInfo user;
  std::vector<server_api_params::AthleteInfo> athletes;
  server_api_params::HomeSelfLayout home;
  std::int64_t arenaScore = 0;
  int arenaMap = 0;
  std::vector<int> defence;  // there, by athlete
};
const std::vector<Rival>& GetRivals();

// Somebody who belongs to the world itself, with a name, a face, athletes and a home as persons
// have them: the rivals, and thousands more who live like them.
struct ScriptedPlayer {
  std::string userId, name;
  std::int64_t trophies = 0, arenaScore = 0;
  const Rival* model = nullptr;  // whose life he leads

  // What he begins with, if that push tells of his life.
  void Fill(google::protobuf::Message& push) const;
};

// The best first.
const std::vector<ScriptedPlayer>& GetScriptedPlayers();
// Null for persons.
const ScriptedPlayer* FindScriptedPlayer(std::string_view userId);

}  // namespace racer::server
