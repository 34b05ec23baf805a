#include <glm/gtc/constants.hpp>

#include "bench/measure.h"
#include "race/stage/lead_watch.h"
#include "race/track/track_line.h"
#include "server/battle/lineup.h"
#include "server/battle/race_simulation.h"

// Whether races are worth watching: how many rivals the player has in the picture, and how open
// they are until the end. A hundred races over all tracks, seen by who comes in first, fourth and
// last.
namespace racer {
namespace {

using engine::Vector3;
using net::GameCameraType;

constexpr int Races = 100;
constexpr float FrameSeconds = 0.1f;

// What lies over the race, in pixels from the lower left corner of the picture.
constexpr engine::Vector2 Screen{1080, 1920};
struct Part {
  float left, bottom, right, top;
  bool Hides(engine::Vector2 at) const {
    return at.x > left && at.x < right && at.y > bottom && at.y < top;
  }
};
constexpr Part Hud[] = {
    {24, 54, 520, 264},       // the athlete's card
    {576, 20, 876, 320},      // the whistle
    {908, 206, 1052, 528},    // items
    {636, 1350, 1056, 1720},  // place and stars
    {20, 1566, 274, 1860},    // way out, time and connection
};

// What a camera of the race sees. It stands as the tables say, without the lag of the real one.
struct View {
  Vector3 eye, forward;
  float fieldOfView;

  bool Shows(Vector3 point) const {
    constexpr float Furthest = 60;
    const Vector3 way = point - eye, right = glm::normalize(glm::cross(Vector3(0, 1, 0), forward));
    const float depth = glm::dot(way, forward);
    if (depth < 0.5f || depth > Furthest) return false;
    const engine::Vector2 offset(glm::dot(way, right), glm::dot(way, glm::cross(forward, right)));
    const float slope = std::tan(glm::radians(fieldOfView) / 2) * depth;
    const engine::Vector2 at = Screen / 2.0f + offset / slope * Screen.y / 2.0f;
    const bool isInside = at.x > 0 && at.y > 0 && at.x < Screen.x && at.y < Screen.y;
    return isInside && std::none_of(std::begin(Hud), std::end(Hud),
                                    [at](const Part& part) { return part.Hides(at); });
  }
};

View MakeView(Vector3 place, engine::Vector2 forward, GameCameraType type, float lookHeight) {
  const net::GameCameraData& data =
      server::RaceTables::Get().battle.MapCameraCfg.CameraDataDict.at(type);
  const Vector3 eye = place + Vector3(forward.x, 0, forward.y) * data.InitialPos.Z +
                      Vector3(0, data.InitialPos.Y, 0);
  return {eye, glm::normalize(place + Vector3(0, lookHeight, 0) - eye), data.InitialFov};
}

// One runner's race as its player sees it.
struct Watcher {
  int frames = 0, rivals = 0, empty = 0, longestEmpty = 0, emptyNow = 0;
  race::LeadWatch lead;

  void Watch(const race::VertexPath& path, const server::Runner& own,
             const std::vector<std::unique_ptr<server::Runner>>& runners) {
    constexpr float BehindLook = 2.9f, FrontLook = 0.9f, TrackRange = 3;
    const engine::TrackPoint point = race::GetTrackPoint(path, static_cast<float>(own.distance));
    const bool isInFront =
        lead.Update(own.rank == 1 ? own.around.behind : -1, own.around.left, FrameSeconds);
    const View view =
        isInFront ? MakeView(point.Beside(own.side), point.forward,
                             GameCameraType::PlayerFollowLockAngle, FrontLook)
                  : MakeView(point.Beside(std::clamp(own.side, -TrackRange, TrackRange)),
                             point.forward, GameCameraType::PlayerFollowLockFacing, BehindLook);
    int seen = 0;
    for (const auto& rival : runners) {
      const Vector3 place =
          race::GetTrackPoint(path, static_cast<float>(rival->distance)).Beside(rival->side);
      seen += rival.get() != &own && view.Shows(place + Vector3(0, 0.8f, 0));
    }
    ++frames;
    rivals += seen;
    emptyNow = seen ? 0 : emptyNow + 1;
    empty += seen == 0;
    longestEmpty = std::max(longestEmpty, emptyNow);
  }
};

struct Season {
  std::map<int, Watcher> byPlace;
  int closeFinishes = 0, lateTurns = 0, races = 0, favouriteWins = 0;
  double seconds = 0, spread = 0;
};

void Race(const net::MapData& map, std::vector<server::Entrant> field, int favourite,
          std::uint64_t seed, Season& season) {
  const race::VertexPath path(*race::LoadBezierPath(map.PathResId));
  server::RaceSimulation race(map, std::move(field), seed);
  std::map<int, Watcher> watchers;
  int leaderBefore = 0;
  while (!race.IsOver()) {
    race.Step();
    for (const auto& runner : race.GetRunners()) {
      const bool isRunning = runner->around.seconds > 0 && runner->finishSeconds == 0;
      if (isRunning) watchers[runner->unitId].Watch(path, *runner, race.GetRunners());
      if (!leaderBefore && runner->around.progress > 0.75f) leaderBefore = runner->unitId;
    }
  }
  const auto& finishes = race.GetFinishes();
  for (const int place : {1, 4, 8}) {
    const Watcher& watcher = watchers[finishes[place - 1].entitynumber()];
    Watcher& sum = season.byPlace[place];
    sum.frames += watcher.frames;
    sum.rivals += watcher.rivals;
    sum.empty += watcher.empty;
    sum.longestEmpty = std::max(sum.longestEmpty, watcher.longestEmpty);
  }
  ++season.races;
  season.closeFinishes += finishes[2].allspeedtime() - finishes[0].allspeedtime() < 2;
  season.lateTurns += finishes[0].entitynumber() != leaderBefore;
  season.favouriteWins += finishes[0].entitynumber() == favourite;
  season.seconds += finishes[0].allspeedtime();
  season.spread += finishes.back().allspeedtime() - finishes[0].allspeedtime();
}

void Prepare(server::Entrant& entrant, float share) {
  auto& basic = *entrant.athlete.mutable_athletebasicinfo();
  for (auto& stat : *basic.mutable_statscurrmap()) {
    stat.set_value(static_cast<int>(static_cast<float>(stat.value()) * share));
  }
}

Season RunSeason(float advantage) {
  constexpr float Power = 900;
  constexpr int Trophies = 900, Favourite = 4;
  engine::Random random(5);
  const auto& maps = server::RaceTables::Get().maps.MapData;
  Season season;
  for (int i = 0; i < Races; ++i) {
    auto field = server::ChooseRivals(8, Trophies, Power, 1.1f, random);
    if (advantage > 1) {
      for (server::Entrant& entrant : field) {
        Prepare(entrant,
                Power * 100 / static_cast<float>(entrant.athlete.athletebasicinfo().combatpower()));
      }
      Prepare(field[Favourite - 1], advantage);
    }
    Race(maps[i % maps.size()], std::move(field), Favourite, static_cast<std::uint64_t>(i + 1),
         season);
  }
  return season;
}

}  // namespace
}  // namespace racer

int main() {
  using namespace racer;
  const Season season = RunSeason(1), uneven = RunSeason(1.2f);
  for (const auto& [place, watcher] : season.byPlace) {
    fmt::print("who comes in as number {}:\n", place);
    const double rivals = static_cast<double>(watcher.rivals) / watcher.frames;
    bench::Report("  3 by the rivals in the picture", 3 / rivals, 1);
    bench::Report("  percent of the time without any", 100.0 * watcher.empty / watcher.frames, 3);
    fmt::print("  {:.1f} rivals, longest time alone {:.1f} s\n", rivals,
               static_cast<float>(watcher.longestEmpty) * FrameSeconds);
  }
  bench::Report("percent of races whose first three are apart",
                100.0 - 100.0 * season.closeFinishes / season.races, 50);
  fmt::print("races last {:.1f} s, the last one arrives {:.1f} s later\n",
             season.seconds / season.races, season.spread / season.races);
  fmt::print("{} of {} are won by somebody who did not lead at three quarters\n", season.lateTurns,
             season.races);
  fmt::print("the one who is better by a fifth wins {} of {}\n", uneven.favouriteWins,
             uneven.races);
  return bench::isWithinLimits ? 0 : 1;
}
