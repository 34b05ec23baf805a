#include "app/race_preview.h"

#include "engine/loop/engine.h"
#include "engine/scenery/theme.h"
#include "server/battle/direct_race.h"

namespace racer::app {

namespace {

constexpr double Frame = 0.1;  // long, because drawing without a graphics card is slow

void RunFor(engine::Engine& engine, double seconds) {
  for (; seconds > 0; seconds -= Frame) engine.RunFrame(Frame);
}

}  // namespace

int FindMap(const engine::Theme& theme) {
  for (const net::MapData& map : server::RaceTables::Get().maps.MapData) {
    if (static_cast<int>(map.ScenesType) == theme.id) return std::stoi(map.MapId);
  }
  return 0;
}

void ShowRace(engine::Engine& engine, const engine::Theme& theme, double seconds) {
  // Skips the race except for its last second, in which cameras and effects settle. The
  // presentation before the race is played in full.
  const double lead = seconds < 14 ? std::max(seconds, Frame) : 1;
  auto& race = engine::SceneObject::Create("race").AddComponent<server::DirectRace>();
  race.Begin({.mapId = FindMap(theme),
              .firstFrame = std::max(1, static_cast<int>((seconds - lead) / Frame))});
  while (!race.IsShown()) engine.RunFrame(Frame);
  RunFor(engine, lead);
  if (!race.GetSimulation().IsOver()) return;
  race.ShowPodium();
  RunFor(engine, 1.5);
}

}  // namespace racer::app
