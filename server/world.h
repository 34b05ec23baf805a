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
class Line;
struct Occasion;
struct ServerOptions;

// What a player's games have open.
struct PlayerLines {
  int count = 0;                   // with those that broke off, which stay for a while
  std::weak_ptr<Line> game, race;  // in which he plays
};

struct Table {
  std::shared_ptr<const std::string> content;  // what a download gives
  int version = 1;
  int priority = 0;
};

// All that the features of the server share. Only the server's thread touches it.
struct World {
  explicit World(const ServerOptions& options);
  ~World();

  Store store;
  Players players;
  Timers timers;
  engine::Random random;  // tests choose its seed
  std::unique_ptr<Battles> battles;
  const std::function<void(Player&)> welcome;  // of new players; may be empty
  const bool keepsJournal;                     // of all that is asked; for tests
  Pace newcomers{std::chrono::seconds(10)};    // of persons who have never played here

  std::map<const Player*, PlayerLines> lines;  // of who has any
  const Player* speaker = nullptr;             // who has asked for something last
  bool tellsOthers = false;                    // others have heard of it

  engine::OrderedMap<std::string, Table> tables;
  std::map<std::string, std::shared_ptr<const std::string>>
      assetFiles;                       // by their names in downloads
  server_api_params::AssetSync assets;  // empty: nothing newer than what came with the game
  std::string baseUrl;

  // How often it was stopped without ending: its last changes may be lost, though players have
  // heard of them.
  std::uint32_t brokenEnds = 0;

  // What tests disturb.
  int withheld = 0, refusedDownloads = 0, refusalStatus = 0;
  bool isRepeating = false, isReordering = false, answersTwice = false, refusesAll = false;
  // Writes what a player is told in one go, in its own words.
  std::function<void(GameSession&, const Occasion&, std::vector<server_api_params::GeneralMsgData>)>
      narrate;
  // Chooses the words of what is kept for him and told again until he has heard it.
  std::function<void(EventName event, std::string& bytes)> word;

  // Kept under the name, like all in the store.
  Ranking& GetRanking(const std::string& name);
  void RemoveFromRankings(const std::string& id);
  // Those called "KIND NUMBER", one for each period, but for the newest few: the clock, which may
  // be wrong, has no say in it. Whoever still needs something of one takes it then.
  void ForgetRankings(std::string_view kind,
                      const std::function<void(std::int64_t number)>& take = {});

  // What has changed is to be written.
  void Save();
  // The same once a second, when called ten times in it: a part each time, because races wait
  // meanwhile.
  void SaveInTurns();

  void Note(std::string line) {
    if (keepsJournal) journal.push_back(std::move(line));
  }
  std::vector<std::string> journal;  // the names of events and the paths of HTTP requests

 private:
  void CountBrokenEnds();

  int turn = 0;
  std::map<std::string, Ranking> rankings;
};

// Runs once when the server starts: features set their timers here.
//   const StartStep season(+[](World& world) { world.timers.Every(60, [&world] { … }); });
class StartStep {
 public:
  explicit StartStep(void (*action)(World&));
  static void RunAll(World& world);
};

// The answer to an HTTP request that is no download; scrambled bodies are plain here.
struct HttpAnswer {
  static constexpr int TooManyCome = 429;  // to be asked again
  int status = 200;
  std::string body;
};
HttpAnswer AnswerAccountRequest(World& world, std::string_view target, std::string_view body);

}  // namespace racer::server
