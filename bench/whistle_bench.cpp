#include <filesystem>

#include "bench/measure.h"
#include "bench/race_players.h"
#include "server/local_server.h"
#include "server/world.h"

// Checks whether it pays off to use the whistle well. Compares the places of players with different
// habits, in a new player's first race and among equal rivals on all tracks.
namespace racer {
namespace {

using bench::WhistleStrategy;
using Field = std::vector<server::Entrant>;

constexpr int Races = 260, FirstTrack = 101;

struct Places {
  double mean = 0;
  int wins = 0;  // percent
};

Places Race(const WhistleStrategy& habit, const std::function<Field(engine::Random&)>& makeField,
            bool isFirst) {
  engine::Random random(5);
  const auto& maps = server::RaceTables::Get().maps.MapData;
  int sum = 0, wins = 0;
  for (int i = 0; i < Races; ++i) {
    const net::MapData& map =
        isFirst ? *server::RaceTables::Get().FindMap(FirstTrack) : maps[i % maps.size()];
    server::RaceSimulation race(map, makeField(random), static_cast<std::uint64_t>(i + 1));
    while (!race.IsOver()) bench::StepWithPlayer(race, habit);
    sum += bench::GetPlayerRank(race);
    wins += bench::GetPlayerRank(race) == 1;
  }
  return {static_cast<double>(sum) / Races, 100 * wins / Races};
}

// Returns a new player with the first athlete, among rivals that are as weak as in a real first
// race.
Field MakeFirstField(server::Player& player, engine::Random& random) {
  constexpr float RivalPower = 120;
  const server::Entrant own = server::MakePlayerEntrant(player, 0);
  Field field = server::ChooseRivals(7, 0, RivalPower, random, {}, &own);
  field.insert(field.begin() + bench::PlayerPlace, own);
  return field;
}

}  // namespace
}  // namespace racer

int main() {
  using namespace racer;
  const auto folder = std::filesystem::temp_directory_path() / "racer-whistle-bench";
  std::filesystem::remove_all(folder);
  server::World world({folder, 0, 1});
  server::Player& newcomer = world.players.Create("bench");
  const auto race = [](const char* where, const WhistleStrategy& habit, const auto& makeField,
                       bool isFirst) {
    const Places places = Race(habit, makeField, isFirst);
    fmt::print("{:<12} {:<26} place {:.2f}, wins {} of 100\n", where, habit.name, places.mean,
               places.wins);
    return places.mean;
  };
  const double first = race(
      "first race", bench::Always,
      [&](engine::Random& random) { return MakeFirstField(newcomer, random); }, true);
  bench::Report("place of a new player who presses always", first, 3);
  for (const bench::Level& level : {bench::Beginners, bench::Advanced, bench::Experts}) {
    const auto place = [&](const WhistleStrategy& habit) {
      return race(
          level.name, habit,
          [&](engine::Random& random) { return bench::MakeEvenField(1, random, level); }, false);
    };
    const double never = place(bench::Never), always = place(bench::Always);
    const double bursts = place(bench::Bursts), careful = place(bench::Careful);
    bench::Report("place of players who press always", always, never - 1);
    bench::Report("place of players who press in bursts", bursts, always);
    bench::Report("place of players who spare curves", careful, always - 0.8);
  }
  std::filesystem::remove_all(folder);
  return bench::isWithinLimits ? 0 : 1;
}
