#pragma once

#include "server/battle/lineup.h"
#include "server/battle/race_simulation.h"

// Simulated players, who race without the game and use the whistle by a fixed habit.
namespace racer::bench {

constexpr std::size_t PlayerPlace = 3;  // the player's starting position, in the middle

// What a player sees when deciding whether to blow the whistle.
struct WhistleSituation {
  float breath = 1;  // the share that the athlete has left
  bool isWhistling = false;
  race::PathSegmentType ground = race::PathSegmentType::Straight;
};

struct WhistleStrategy {
  const char* name;
  bool (*wantsWhistle)(const WhistleSituation& moment);
};
inline bool BlowInBursts(const WhistleSituation& moment) {
  return moment.breath > (moment.isWhistling ? 0.08f : 0.55f);
}
inline bool BlowOutsideOfCurves(const WhistleSituation& moment) {
  return moment.ground != race::PathSegmentType::Curve &&
         moment.breath > (moment.isWhistling ? 0.08f : 0.35f);
}
constexpr WhistleStrategy Never{"never presses", [](const WhistleSituation&) { return false; }};
constexpr WhistleStrategy Always{"presses always", [](const WhistleSituation&) { return true; }};
constexpr WhistleStrategy Bursts{"presses in bursts", &BlowInBursts};
constexpr WhistleStrategy Careful{"presses outside of curves", &BlowOutsideOfCurves};

// How far players and their rivals have come.
struct Level {
  const char* name;
  float power;
  int trophies;
};
constexpr Level Beginners{"beginners", 140, 0}, Advanced{"advanced", 900, 900},
    Experts{"experts", 1800, 2400};

// Returns equally strong athletes, one of them the player's. `advantage` is a factor on the stats
// of that one.
inline std::vector<server::Entrant> MakeEvenField(float advantage, engine::Random& random,
                                                  const Level& level = Advanced) {
  auto field = server::ChooseRivals(8, level.trophies, level.power, random);
  for (server::Entrant& entrant : field) {
    auto& basic = *entrant.athlete.mutable_athletebasicinfo();
    const bool isPlayer = &entrant == &field[PlayerPlace];
    const float share =
        level.power * 100 / static_cast<float>(basic.combatpower()) * (isPlayer ? advantage : 1);
    for (auto& stat : *basic.mutable_statscurrmap()) {
      stat.set_value(static_cast<int>(static_cast<float>(stat.value()) * share));
    }
  }
  field[PlayerPlace].hasPlayer = true;
  return field;
}

// Advances the race by one frame, and then uses the whistle by the player's habit.
inline void StepWithPlayer(server::RaceSimulation& race, const WhistleStrategy& habit) {
  server::Runner& own = *race.GetRunners()[PlayerPlace];
  const response::FrameState frame = race.Step();
  const auto& state = frame.unitstatemap(PlayerPlace).value();
  const response::ProgressState& breath = state.hpprogressstate();
  const WhistleSituation moment{
      static_cast<float>(breath.progressvalue() / breath.progressmaxvalue()),
      breath.arrowtype() < 0, own.around.ground};
  own.SetWhistle(habit.wantsWhistle(moment));
}

inline int GetPlayerRank(const server::RaceSimulation& race) {
  return race.GetRunners()[PlayerPlace]->rank;
}

}  // namespace racer::bench
