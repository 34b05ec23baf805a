#pragma once

#include "server/battle/lineup.h"
#include "server/battle/race_simulation.h"

// Simulated players who race without the game. Each uses the whistle with a fixed strategy.
namespace racer::bench {

constexpr std::size_t PlayerLane = 3;  // in the middle of the eight runners

// What a player sees when deciding whether to blow the whistle.
struct WhistleMoment {
  float stamina = 1;  // the share that the athlete has left
  bool isWhistling = false;
  race::PathSegmentType ground = race::PathSegmentType::Straight;
};

struct WhistleStrategy {
  const char* name;
  bool (*wantsWhistle)(const WhistleMoment& moment);
};
inline bool WhistleInBursts(const WhistleMoment& moment) {
  return moment.stamina > (moment.isWhistling ? 0.08f : 0.55f);
}
inline bool WhistleExceptInCurves(const WhistleMoment& moment) {
  return moment.ground != race::PathSegmentType::Curve &&
         moment.stamina > (moment.isWhistling ? 0.08f : 0.35f);
}
constexpr WhistleStrategy Never{"never whistles", [](const WhistleMoment&) { return false; }};
constexpr WhistleStrategy Always{"always whistles", [](const WhistleMoment&) { return true; }};
constexpr WhistleStrategy Bursts{"whistles in bursts", &WhistleInBursts};
constexpr WhistleStrategy ExceptInCurves{"whistles except in curves", &WhistleExceptInCurves};

// The progress of a player, and the strength of the rivals at that stage.
struct Level {
  const char* name;
  float power;
  int trophies;
};
constexpr Level Beginners{"beginners", 140, 0}, Advanced{"advanced", 900, 900},
    Experts{"experts", 1800, 2400};

// Scales the athlete's stats to this rating, in hundredths.
inline void SetRating(server::Entrant& entrant, float rating) {
  auto& basic = *entrant.athlete.mutable_athletebasicinfo();
  const float share = rating / static_cast<float>(basic.combatpower());
  for (auto& stat : *basic.mutable_statscurrmap())
    stat.set_value(static_cast<int>(static_cast<float>(stat.value()) * share));
}

// Returns eight equally strong athletes, of which one is the player's. Multiplies the stats of the
// player's athlete by `advantage`.
inline std::vector<server::Entrant> MakeEvenField(float advantage, engine::Random& random,
                                                  const Level& level = Advanced) {
  auto field = server::ChooseRivals(8, level.trophies, level.power, random);
  for (server::Entrant& entrant : field) {
    const bool isPlayer = &entrant == &field[PlayerLane];
    SetRating(entrant, level.power * 100 * (isPlayer ? advantage : 1));
  }
  field[PlayerLane].hasPlayer = true;
  return field;
}

// Advances the race by one frame, and then uses the whistle as the player's strategy demands.
inline void StepWithPlayer(server::RaceSimulation& race, const WhistleStrategy& strategy) {
  server::Runner& own = *race.GetRunners()[PlayerLane];
  const response::FrameState frame = race.Step();
  const auto& state = frame.unitstatemap(PlayerLane).value();
  const response::ProgressState& stamina = state.hpprogressstate();
  const WhistleMoment moment{
      static_cast<float>(stamina.progressvalue() / stamina.progressmaxvalue()),
      stamina.arrowtype() < 0, own.around.ground};
  own.SetWhistle(strategy.wantsWhistle(moment));
}

inline int GetPlayerRank(const server::RaceSimulation& race) {
  return race.GetRunners()[PlayerLane]->rank;
}

}  // namespace racer::bench
