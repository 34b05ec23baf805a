#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/math/random.h"
#include "proto/sync.pb.h"
#include "server/pace.h"
#include "server/players.h"
#include "server/ranking.h"
#include "server/store.h"
#include "server/timers.h"

namespace racer::server {

class Battles;
class GameSession;
class Connection;
struct PushReason;
struct ServerOptions;

// The open connections of a player's games.
struct PlayerConnections {
  int count = 0;                         // including dropped connections, which remain for a while
  std::weak_ptr<Connection> game, race;  // the connections that are in use
};

struct Table {
  std::shared_ptr<const std::string> content;  // the text to download
  int version = 1;
  int priority = 0;
};

// What all features of the server share. Used only on the server's thread.
struct World {
  explicit World(const ServerOptions& options);
  ~World();

  Store store;
  Players players;
  Timers timers;
  engine::Random random;  // tests choose its seed
  std::unique_ptr<Battles> battles;
  const std::function<void(Player&)> welcome;     // for new players; may be empty
  const bool keepsJournal;                        // of all requests, for tests
  Pace newPlayerLimit{std::chrono::seconds(10)};  // limits how many new players are created

  std::map<const Player*, PlayerConnections> connections;  // only of players who have any
  const Player* lastClient = nullptr;                      // whose request was handled last
  bool hasPushedToOthers = false;  // whether that request pushed anything to others

  engine::OrderedMap<std::string, Table> tables;
  std::map<std::string, std::shared_ptr<const std::string>> assetFiles;  // by name in downloads
  server_api_params::AssetSync assets;  // empty if the game's own assets are up to date
  std::string baseUrl;

  // How often the server was killed. It may then have lost its last changes, although games have
  // already received them.
  std::uint32_t crashCount = 0;

  // Faults that tests simulate.
  int lostPushes = 0, refusedDownloads = 0, refusalStatus = 0;
  bool isRepeating = false, isReordering = false, answersTwice = false, refusesAll = false;
  // For tests: called with all pushes for one reason. Must send them, and may change them before.
  std::function<void(GameSession&, const PushReason&,
                     std::vector<server_api_params::GeneralMsgData>)>
      varyPushes;
  // For tests: may change the bytes of a numbered push before it is stored.
  std::function<void(EventName event, std::string& bytes)> changeNumberedPush;

  // Returns the ranking that is stored under the name.
  Ranking& GetRanking(const std::string& name);
  void RemoveFromRankings(const std::string& id);
  // Deletes the rankings named "KIND NUMBER", one for each period, except for the newest few. The
  // newest rankings have the highest numbers. The clock is not used, because it may be wrong.
  // `take` is called before each deletion, to copy what is still needed.
  void ForgetRankings(std::string_view kind,
                      const std::function<void(std::int64_t number)>& take = {});

  // Writes all changes.
  void Save();
  // Called ten times a second. Each call writes only a part of the changes, because races wait for
  // it. Ten calls write all of them.
  void SaveInTurns();

  void Note(std::string line) {
    if (keepsJournal) journal.push_back(std::move(line));
  }
  std::vector<std::string> journal;  // the names of events and the paths of HTTP requests

 private:
  void CountCrashes();

  int turn = 0;
  std::map<std::string, Ranking> rankings;
};

// Runs once when the server starts. Features set their timers here.
//   const StartStep season(+[](World& world) { world.timers.Every(60, [&world] { … }); });
class StartStep {
 public:
  explicit StartStep(void (*action)(World&));
  static void RunAll(World& world);
};

// The answer to an HTTP request that is not a download. `body` is not encoded yet.
struct HttpAnswer {
  static constexpr int TooManyRequests = 429;  // ConnectionListener then tries again
  int status = 200;
  std::string body;
};
HttpAnswer AnswerAccountRequest(World& world, std::string_view target, std::string_view body);

}  // namespace racer::server
