#include <future>

#include "bench/measure.h"
#include "bench/race_players.h"
#include "engine/data/localisation.h"
#include "server/athletes.h"

// Checks whether all athletes have a chance. One athlete of each species, and one fox with each
// trait or badge, races against seven foxes of the same rating, stars and skill level on all
// tracks. In a perfect balance, each species would win one race in eight. Badges cost medals, so
// they may help more.
namespace racer {
namespace {

constexpr int Fox = 2102, Races = 416;
struct Stage {
  int stars, level;
};
constexpr Stage Stages[] = {{1, 8}, {4, 30}, {7, 60}};

// What distinguishes an athlete from the foxes. 0: no trait, no badge.
struct Kind {
  int model = Fox, trait = 0, badge = 0;
};

server::Entrant MakeAthlete(const Kind& kind, const Stage& stage) {
  server::Entrant entrant;
  server_api_params::AthleteInfo& athlete = entrant.athlete;
  athlete.set_lv(stage.level);
  athlete.add_skills();
  auto& basic = *athlete.mutable_athletebasicinfo();
  basic.set_modelid(kind.model);
  basic.set_star(stage.stars);
  if (kind.trait) basic.add_traitmap()->set_key(kind.trait);
  if (kind.badge) athlete.mutable_badgeinfo()->add_badge(kind.badge);
  server::UpdateStats(athlete);
  return entrant;
}

// Returns how many percent of the races the athlete wins.
double GetWins(const Kind& kind, const Stage& stage) {
  const auto& maps = server::RaceTables::Get().maps.MapData;
  const server::Entrant fox = MakeAthlete({}, stage);
  server::Entrant own = MakeAthlete(kind, stage);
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
  Line(std::string name, const Kind& kind) : name(std::move(name)) {
    for (const Stage& stage : Stages)
      wins.push_back(std::async(std::launch::async, &GetWins, kind, stage));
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

void Report(const char* what, const Extremes& extremes, double most = 25) {
  bench::Report(fmt::format("most victories of a {}, percent", what).c_str(), extremes.most, most);
  bench::Report(fmt::format("most defeats of a {}, percent", what).c_str(), 100 - extremes.fewest,
                95);
}

}  // namespace
}  // namespace racer

int main() {
  using namespace racer;
  bench::countsAllocations = false;
  std::vector<Line> species, traits, badges;
  for (const auto& [model, row] : server::RaceTables::Get().animals.AnimalBasic)
    species.emplace_back(engine::Localise(fmt::format("athlete_name_{}", model)), Kind{model});
  for (const auto& [trait, row] : server::RaceTables::Get().traits) {
    const int id = static_cast<int>(trait);
    traits.emplace_back(engine::Localise(fmt::format("trait_name_{}", id)), Kind{Fox, id});
  }
  for (const auto& [badge, effect] : server::BadgeEffects::Get().effect) {
    const std::string name = fmt::format("label_passive_type_{}", badge / 1000);
    badges.emplace_back(engine::Localise(name, badge % 10), Kind{Fox, 0, badge});
  }
  fmt::print("percent of victories with 1, 4 and 7 stars\n");
  Report("species", Print(std::move(species)));
  Report("trait", Print(std::move(traits)));
  Report("badge", Print(std::move(badges)), 70);
  return bench::isWithinLimits ? 0 : 1;
}
