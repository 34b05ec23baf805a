#include <filesystem>

#include "bench/measure.h"
#include "bench/race_players.h"
#include "server/local_server.h"
#include "server/world.h"

// Checks whether it pays off to use the whistle well. Compares the ranks of players with different
// habits, in a new player's first race and among equal rivals on all tracks.
namespace racer {
namespace {

using bench::WhistleStrategy;
using Field = std::vector<server::Entrant>;

constexpr int Races = 400, FirstTrack = 101;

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
  std::map<std::string, Places> first, even;
  for (const WhistleStrategy& habit : bench::WhistleStrategies) {
    first[habit.name] = Race(
        habit, [&](auto& random) { return MakeFirstField(newcomer, random); }, true);
    even[habit.name] = Race(
        habit, [](auto& random) { return bench::MakeEvenField(1, random); }, false);
    fmt::print(
        "a player who {}: place {:.2f} in the first race, {:.2f} among equals, with {} of 100 "
        "won\n",
        habit.name, first[habit.name].mean, even[habit.name].mean, even[habit.name].wins);
  }
  std::filesystem::remove_all(folder);
  bench::Report("place of a new player who always presses", first["presses always"].mean, 3);
  bench::Report("place among equals of a player who does not press in curves",
                even["presses outside of curves"].mean, even["presses in bursts"].mean - 0.7);
  return bench::isWithinLimits ? 0 : 1;
}
