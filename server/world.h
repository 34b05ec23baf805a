#pragma once

#include <boost/json/object.hpp>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "proto/sync.pb.h"
#include "server/accounts.h"

namespace racer::server {

class Battles;
class GameSession;

struct Table {
  std::string content;  // what a download gives
  int version = 1;
  int priority = 0;
};

// What all connections of the server share. Only the server's thread touches it, but for the
// journal.
struct World {
  explicit World(const std::filesystem::path& dataFolder);
  ~World();

  Accounts accounts;
  engine::OrderedMap<std::string, Table> tables;
  std::map<std::string, std::string> assetFiles;  // by their names in downloads
  server_api_params::AssetSync assets;  // empty: nothing newer than what came with the game
  std::string baseUrl;
  std::set<GameSession*> sessions;  // of those who are connected
  std::unique_ptr<Battles> battles;

  int withheld = 0, refusalStatus = 0;
  bool isRepeating = false, isReordering = false, refusesDownloads = false;

  void Note(std::string line);
  std::vector<std::string> TakeJournal();

 private:
  std::mutex mutex;
  std::vector<std::string> journal;
};

// The answer to an HTTP request that is no download; scrambled bodies are plain here.
struct HttpAnswer {
  int status = 200;
  std::string body;
};
HttpAnswer AnswerAccountRequest(World& world, std::string_view path, std::string_view query,
                                std::string_view body);

}  // namespace racer::server
