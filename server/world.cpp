/*
 * Sets up the state that the server's features share, loads the tables that games download, and
 * spreads saving over many calls. Player states are handed over by KeepStates before the store
 * writes, so that the store has their latest form.
 */
#include "server/world.h"

#include <boost/json.hpp>

#include "engine/base/failure.h"
#include "engine/data/asset_files.h"
#include "engine/data/text_form.h"
#include "net/config/content_version.h"
#include "server/battle/battles.h"
#include "server/local_server.h"
#include "server/player_data.h"

namespace racer::server {
namespace {

constexpr std::string_view TablesFolder = "tables/";
// For the resource tables, which games download first.
constexpr int UrgentPriority = 10;

// A static inside a function, because StartStep objects in other files may be constructed before
// this file's globals.
std::vector<void (*)(World&)>& StartSteps() {
  static std::vector<void (*)(World&)> steps;
  return steps;
}

}  // namespace

StartStep::StartStep(void (*action)(World&)) { StartSteps().push_back(action); }

void StartStep::RunAll(World& world) {
  for (const auto action : StartSteps()) {
    engine::Guard("the local server's start", [&] { action(world); });
  }
}

// A seed of 0 asks for a random one.
World::World(const ServerOptions& options)
    : store(options.dataFolder),
      players(*this),
      random(options.seed ? options.seed : std::random_device()()),
      battles(std::make_unique<Battles>(*this)),
      welcome(options.welcome),
      keepsJournal(options.keepsJournal) {
  CountCrashes();
  CheckPushes();
  for (const std::string& file : engine::ListAssetFiles("tables", ".json")) {
    // Turns "tables/badgeCfg.json" into "badgeCfg".
    std::string name = file.substr(TablesFolder.size());
    name.resize(name.size() - std::string_view(".json").size());
    const bool isUrgent = name.starts_with("resourceCfg") || name.starts_with("basicResourceCfg");
    const auto content = std::make_shared<std::string>(engine::ReadAssetFile(file).value_or(""));
    tables[name] = {content, net::GetContentVersion(*content), isUrgent ? UrgentPriority : 0};
  }
}

World::~World() {
  players.KeepStates();
  store.Get("world", "life").erase("isRunning");
}

void World::CountCrashes() {
  boost::json::object& life = store.Get("world", "life");
  if (const auto* known = life.if_contains("brokenEnds"))
    crashCount = known->to_number<std::uint32_t>();
  // The destructor erases the mark, so finding it here means that the last run ended without the
  // destructor.
  if (life.contains("isRunning")) life["brokenEnds"] = ++crashCount;
  life["isRunning"] = true;
  // Saved at once, so that the mark is stored even if this run is killed early.
  store.Save();
}

void World::Save() {
  players.KeepStates();
  store.Save();
}

void World::SaveInTurns() {
  constexpr int Turns = 10;
  // Calls 0, 10, 20 and so on begin a new round; the nine calls between them continue it.
  if (turn++ % Turns == 0) {
    players.KeepStates();
    store.BeginSaving();
  } else {
    store.ContinueSaving(std::chrono::milliseconds(2));
  }
}

Ranking& World::GetRanking(const std::string& name) {
  return rankings.try_emplace(name, store, name).first->second;
}

void World::RemoveFromRankings(const std::string& id) {
  // Uses the stored names, because `rankings` has only those that were already requested in this
  // run.
  for (const std::string& name : store.GetNames(Ranking::Kind)) GetRanking(name).Remove(id);
}

void World::ForgetRankings(std::string_view kind,
                           const std::function<void(std::int64_t number)>& take) {
  constexpr std::size_t Kept = 8;
  const std::string beginning = fmt::format("{} ", kind);
  // Sorted as numbers, so 9 comes before 10, unlike in the order of the names.
  std::map<std::int64_t, std::string> names;  // the oldest first
  for (const std::string& name : store.GetNames(Ranking::Kind)) {
    std::int64_t number = 0;
    if (name.starts_with(beginning) &&
        engine::ParseText(std::string_view(name).substr(beginning.size()), number))
      names[number] = name;
  }
  for (; names.size() > Kept; names.erase(names.begin())) {
    const auto& [number, name] = *names.begin();
    if (take) take(number);
    rankings.erase(name);
    store.Get(Ranking::Kind, name).clear();
  }
}

}  // namespace racer::server
