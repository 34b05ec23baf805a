#include <future>

#include "bench/measure.h"
#include "bench/race_players.h"
#include "engine/data/localisation.h"
#include "server/athletes.h"

// Checks whether all athletes have a chance. One athlete of each species, and one fox with each
// trait, races against seven foxes of the same rating, stars and skill level on all tracks. In a
// perfect balance, each species would win one race in eight.
namespace racer {
namespace {

constexpr int Fox = 2102, Races = 416;
struct Stage {
  int stars, level;
};
constexpr Stage Stages[] = {{1, 8}, {4, 30}, {7, 60}};

server::Entrant MakeAthlete(int model, const Stage& stage, int trait = 0) {
  server::Entrant entrant;
  server_api_params::AthleteInfo& athlete = entrant.athlete;
  athlete.set_lv(stage.level);
  athlete.add_skills();
  auto& basic = *athlete.mutable_athletebasicinfo();
  basic.set_modelid(model);
  basic.set_star(stage.stars);
  if (trait) basic.add_traitmap()->set_key(trait);
  server::UpdateStats(athlete);
  return entrant;
}

// Returns how many percent of the races the athlete wins.
double GetWins(int model, const Stage& stage, int trait) {
  const auto& maps = server::RaceTables::Get().maps.MapData;
  const server::Entrant fox = MakeAthlete(Fox, stage);
  server::Entrant own = MakeAthlete(model, stage, trait);
  bench::SetRating(own, fox.athlete.athletebasicinfo().combatpower());
  int wins = 0;
  for (std::size_t i = 0; i < Races; ++i) {
    std::vector<server::Entrant> field(8, fox);
    const std::size_t lane = i / maps.size() % field.size();
    field[lane] = own;
    server::RaceSimulation race(maps[i % maps.size()], std::move(field), i + 1);
    while (race.GetFinishes().empty()) race.Step();
    wins += race.GetRunners()[lane]->rank == 1;
  }
  return 100.0 * wins / Races;
}

struct Extremes {
  double fewest = 100, most = 0;
};

// A line of the table: the percentages of victories in all stages.
struct Line {
  Line(const std::string& name, int model, int trait = 0) : name(engine::Localise(name)) {
    for (const Stage& stage : Stages)
      wins.push_back(std::async(std::launch::async, &GetWins, model, stage, trait));
  }
  std::string name;
  std::vector<std::future<double>> wins;
};

Extremes Print(std::vector<Line> lines) {
  Extremes extremes;
  for (Line& line : lines) {
    fmt::print("{:<20}", line.name);
    for (auto& result : line.wins) {
      const double percent = result.get();
      extremes = {std::min(extremes.fewest, percent), std::max(extremes.most, percent)};
      fmt::print("{:8.1f}", percent);
    }
    fmt::print("\n");
  }
  return extremes;
}

void Report(const char* what, const Extremes& extremes) {
  bench::Report(fmt::format("most victories of a {}, percent", what).c_str(), extremes.most, 25);
  bench::Report(fmt::format("most defeats of a {}, percent", what).c_str(), 100 - extremes.fewest,
                95);
}

}  // namespace
}  // namespace racer

int main() {
  using namespace racer;
  bench::countsAllocations = false;
  std::vector<Line> species, traits;
  for (const auto& [model, row] : server::RaceTables::Get().animals.AnimalBasic)
    species.emplace_back(fmt::format("athlete_name_{}", model), model);
  for (const auto& [trait, row] : server::RaceTables::Get().traits) {
    const int id = static_cast<int>(trait);
    traits.emplace_back(fmt::format("trait_name_{}", id), Fox, id);
  }
  fmt::print("percent of victories with 1, 4 and 7 stars\n");
  Report("species", Print(std::move(species)));
  Report("trait", Print(std::move(traits)));
  return bench::isWithinLimits ? 0 : 1;
}
