/*
 * Simulates series of races in which one runner follows a whistle strategy, and compares the
 * average places and victories with limits. Race runs a series; its callers supply a function that
 * makes the field for each race and, for trophy races, one that reacts to the result. The limits
 * for one strategy are partly derived from the results of another, so those must be measured
 * first. All series with a stored player share one player in a temporary world. The trophy races
 * change that player and therefore come after the first races.
 */
#include <filesystem>

#include "bench/measure.h"
#include "bench/race_players.h"
#include "server/battle/battle_room.h"
#include "server/battle/match_requests.h"
#include "server/battle/race_rules.h"
#include "server/battle/race_state.h"
#include "server/items.h"
#include "server/local_server.h"
#include "server/player_data.h"
#include "server/world.h"

// Checks whether it pays off to use the whistle well. Compares the places of players with different
// strategies, in a new player's first race and against equal rivals on all tracks. Also checks that
// trophy races stay open later on.
namespace racer {
namespace {

using bench::WhistleStrategy;
using Field = std::vector<server::Entrant>;

constexpr int Races = 260, FirstMap = 101;

struct Places {
  double mean = 0;
  int wins = 0;  // percent
};

// Every call starts with the same random seed and numbers its races alike, so that strategies
// compared with the same kind of field meet the same conditions. A lower mean is better, as 1 is
// the winner's place.
Places Race(
    const WhistleStrategy& strategy, const std::function<Field(engine::Random&)>& makeField,
    bool isFirst, const std::function<void(bool hasWon)>& finish = [](bool) {}) {
  engine::Random random(5);
  const auto& maps = server::RaceTables::Get().maps.MapData;
  int sum = 0, wins = 0;
  for (int i = 0; i < Races; ++i) {
    const net::MapData& map =
        isFirst ? *server::RaceTables::Get().FindMap(FirstMap) : maps[i % maps.size()];
    server::RaceSimulation race(map, makeField(random), static_cast<std::uint64_t>(i + 1));
    while (!race.IsOver()) bench::StepWithPlayer(race, strategy);
    const int rank = bench::GetPlayerRank(race);
    sum += rank;
    wins += rank == 1;
    // Called before the next field is made, so the result can influence the next rivals.
    finish(rank == 1);
  }
  // The percentage is rounded down: 100 wins in 260 races give 38.
  return {static_cast<double>(sum) / Races, 100 * wins / Races};
}

// Returns the runners of a first race: the player's first athlete, and rivals that are as weak as
// in the game.
Field MakeFirstField(server::Player& player, engine::Random& random) {
  const server::Entrant own = server::MakePlayerEntrant(player, 0);
  Field field =
      server::ChooseRivals(7, 0, server::RaceRules::Get().firstRace.rivalPower, random, {}, &own);
  // Seven rivals and the player make eight runners. The player must be at this index, where
  // RaceForTrophies puts the player as well.
  field.insert(field.begin() + bench::PlayerLane, own);
  return field;
}

// Runs trophy races in a row with equally strong athletes. The rivals follow the results. Players
// win more often if they train between the races.
Places RaceForTrophies(server::Player& player, const bench::Level& level) {
  server::Rewards trophies;
  // Adds the difference to the current balance, which may be negative, so the player ends up with
  // the level's trophies whatever earlier races left.
  server::AddReward(trophies, core::ResType::Trophy,
                    level.trophies - server::GetBalance(player, core::ResType::Trophy));
  server::ChangeBalances(player, trophies);
  server::RaceState::Of(player).count = Races;  // no longer a beginner
  const auto& ticket = server::GetPush(player, server::Events::PvpMapScenesSync).matchinfo(0);
  // Shared by both functions below: makeField stores the entrants, and after the race
  // OfferNextRace gets the plan with the same entrants.
  server::RoomPlan plan;
  const auto makeField = [&](engine::Random& random) {
    // Read again for each race, because the ticket is a reference and the recommended power can
    // change between races.
    const auto power = static_cast<float>(ticket.recommendpower());
    plan.entrants = server::ChooseRivals(8, level.trophies, power, random);
    // Turns one of the eight chosen rivals into the player. Rating and combat power get the same
    // value, so that they do not contradict each other.
    server::Entrant& own = plan.entrants[bench::PlayerLane];
    own.hasPlayer = true;
    bench::SetRating(own, level.power * 100);
    own.athlete.mutable_athletebasicinfo()->set_combatpower(static_cast<int>(level.power * 100));
    return plan.entrants;
  };
  return Race(bench::ExceptInCurves, makeField, false,
              [&](bool hasWon) { server::OfferNextRace(player, plan, hasWon); });
}

}  // namespace
}  // namespace racer

int main() {
  using namespace racer;
  const auto folder = std::filesystem::temp_directory_path() / "racer-whistle-bench";
  // The folder's name is fixed, so data of an interrupted run could still be there and the player
  // would not be new.
  std::filesystem::remove_all(folder);
  server::World world({folder, 0, 1});
  server::Player& newPlayer = world.players.Create("bench");
  const auto race = [](const char* group, const WhistleStrategy& strategy, const auto& makeField,
                       bool isFirst) {
    const Places places = Race(strategy, makeField, isFirst);
    fmt::print("{:<12} {:<26} place {:.2f}, wins {} of 100\n", group, strategy.name, places.mean,
               places.wins);
    return places.mean;
  };
  const auto first = [&](const WhistleStrategy& strategy) {
    return race(
        "first race", strategy,
        [&](engine::Random& random) { return MakeFirstField(newPlayer, random); }, true);
  };
  bench::Report("place of a new player who always whistles", first(bench::Always), 3);
  bench::Report("place of a new player who never whistles", first(bench::Never), 6);
  for (const bench::Level& level : {bench::Beginners, bench::Advanced, bench::Experts}) {
    const auto place = [&](const WhistleStrategy& strategy) {
      return race(
          level.name, strategy,
          [&](engine::Random& random) { return bench::MakeEvenField(1, random, level); }, false);
    };
    // These two come first because they set the limits below. If players who never whistle reach
    // place 5.5 on average, those who always do must reach 4.5 or better.
    const double never = place(bench::Never), always = place(bench::Always);
    const double bursts = place(bench::Bursts), careful = place(bench::ExceptInCurves);
    bench::Report("place of players who always whistle", always, never - 1);
    bench::Report("place of players who whistle in bursts", bursts, always);
    bench::Report("place of players who whistle except in curves", careful, always - 0.8);
  }
  for (const bench::Level& level : {bench::Experts, bench::Level{"veterans", 2200, 6200}}) {
    const Places places = RaceForTrophies(newPlayer, level);
    fmt::print("{:<12} in trophy races            place {:.2f}\n", level.name, places.mean);
    // Together, both limits keep the victories between 35 and 55 of 100. Every place but the first
    // counts as a defeat.
    bench::Report("victories in 100 trophy races", places.wins, 55);
    bench::Report("defeats in 100 trophy races", 100 - places.wins, 65);
  }
  std::filesystem::remove_all(folder);
  return bench::isWithinLimits ? 0 : 1;
}
