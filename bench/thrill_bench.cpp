#include <glm/gtc/constants.hpp>

#include "bench/measure.h"
#include "bench/race_players.h"
#include "race/stage/follow_distance.h"
#include "race/track/track_line.h"

// Measures whether races are exciting: how many rivals the player sees, whether the track ahead is
// visible, and how long the outcome stays open. The races cover all tracks, with rivals of equal,
// lower and higher strength. Prints the results of players who finish first, fourth and last.
namespace racer {
namespace {

using engine::Vector3;
using net::GameCameraType;

constexpr int Races = 100;
constexpr float FrameSeconds = 0.1f;

// What covers the race on the screen, in pixels from the lower left corner.
constexpr engine::Vector2 Screen{1080, 1920};
struct Part {
  float left, bottom, right, top;
  bool Hides(engine::Vector2 at) const {
    return at.x > left && at.x < right && at.y > bottom && at.y < top;
  }
};
constexpr Part Hud[] = {
    {24, 54, 486, 264},       // the athlete's card
    {576, 20, 876, 320},      // the whistle
    {908, 206, 1052, 528},    // items
    {636, 1350, 1056, 1720},  // rank and stars
    {20, 1566, 274, 1860},    // exit, time and connection
};

// What a race camera sees. It is placed as the tables specify, without the lag of the real camera.
struct View {
  Vector3 eye, forward;
  float fieldOfView;

  // Returns where the point is on the screen, or nothing if it is outside.
  std::optional<engine::Vector2> Find(Vector3 point, float furthest) const {
    const Vector3 way = point - eye, right = glm::normalize(glm::cross(Vector3(0, 1, 0), forward));
    const float depth = glm::dot(way, forward);
    if (depth < 0.5f || depth > furthest) return {};
    const engine::Vector2 offset(glm::dot(way, right), glm::dot(way, glm::cross(forward, right)));
    const float slope = std::tan(glm::radians(fieldOfView) / 2) * depth;
    const engine::Vector2 at = Screen / 2.0f + offset / slope * Screen.y / 2.0f;
    const bool isInside = at.x > 0 && at.y > 0 && at.x < Screen.x && at.y < Screen.y;
    return isInside ? std::optional(at) : std::nullopt;
  }
  bool Shows(Vector3 point, float furthest) const {
    const auto at = Find(point, furthest);
    return at && std::none_of(std::begin(Hud), std::end(Hud),
                              [at](const Part& part) { return part.Hides(*at); });
  }
};

const net::GameCameraData& GetCamera() {
  return server::RaceTables::Get().battle.MapCameraCfg.CameraDataDict.at(
      GameCameraType::PlayerFollowLockFacing);
}

// Returns the view from behind the athlete. `distance` is a factor on the distance in the tables.
View MakeView(const engine::TrackPoint& point, float side, float distance) {
  constexpr float TrackRange = 3, LookHeight = 2.3f;
  const net::GameCameraData& data = GetCamera();
  const Vector3 place = point.Beside(std::clamp(side, -TrackRange, TrackRange));
  const Vector3 eye =
      place + distance * (Vector3(point.forward.x, 0, point.forward.y) * data.InitialPos.Z +
                          Vector3(0, data.InitialPos.Y, 0));
  return {eye, glm::normalize(place + Vector3(0, LookHeight, 0) - eye), data.InitialFov};
}

// Records what the player sees during a race.
struct Watcher {
  int frames = 0, rivals = 0, empty = 0, longestEmpty = 0, emptyNow = 0, blind = 0;
  bool missesRival = false;  // whether a rival beside the player's athlete is outside the picture
  double size = 0;           // sum of the athlete's shares of the screen's height
  race::FollowDistance follow;

  void Watch(const race::VertexPath& path, const server::Runner& own,
             const std::vector<std::unique_ptr<server::Runner>>& runners) {
    constexpr float RoadAhead = 12, Near = 25, Beside = 1;  // meters
    const auto at = static_cast<float>(own.distance);
    const float distance = GetDistance(own, runners);
    const View view = MakeView(race::GetTrackPoint(path, at), own.side, distance);
    int seen = 0;
    missesRival = false;
    for (const auto& rival : runners) {
      if (rival.get() == &own) continue;
      const Vector3 place =
          race::GetTrackPoint(path, static_cast<float>(rival->distance)).Beside(rival->side);
      const Vector3 middle = place + Vector3(0, 0.8f, 0);
      seen += view.Shows(middle, Near);
      missesRival |= std::abs(rival->distance - own.distance) < Beside && !view.Find(middle, Near);
    }
    ++frames;
    rivals += seen;
    emptyNow = seen ? 0 : emptyNow + 1;
    empty += seen == 0;
    longestEmpty = std::max(longestEmpty, emptyNow);
    blind += !view.Shows(race::GetTrackPoint(path, at + RoadAhead).position, 2 * Near);
  }
  float GetDistance(const server::Runner& own,
                    const std::vector<std::unique_ptr<server::Runner>>& runners) {
    constexpr float FinishMeters = 50, AthleteHeight = 1.65f;
    const net::GameCameraData& data = GetCamera();
    const float halfHeight = std::tan(glm::radians(data.InitialFov) / 2);
    const race::FollowDistance::View view{
        .distance = std::hypot(data.InitialPos.Y, data.InitialPos.Z),
        .halfWidth = halfHeight * Screen.x / Screen.y,
        .isLeading = own.rank == 1,
        .isFinish = own.around.left < FinishMeters};
    for (const auto& rival : runners) {
      if (rival.get() == &own) continue;
      follow.Include(view, {rival->side - own.side, rival->distance - own.distance});
    }
    const float distance = follow.Update(FrameSeconds);
    size += AthleteHeight / (2 * halfHeight * view.distance * distance);
    return distance;
  }
  void Add(const Watcher& other) {
    frames += other.frames;
    rivals += other.rivals;
    empty += other.empty;
    longestEmpty = std::max(longestEmpty, other.longestEmpty);
    blind += other.blind;
    size += other.size;
  }
};

struct Results {
  int closeFinishes = 0, lateLeadChanges = 0, races = 0, wins = 0, missedRivals = 0;
  double seconds = 0, spread = 0;
};
std::map<int, Watcher> byPlace;

void Race(const net::MapData& map, std::vector<server::Entrant> field, std::uint64_t seed,
          Results& results) {
  const race::VertexPath path(*race::LoadBezierPath(map.PathResId));
  server::RaceSimulation race(map, std::move(field), seed);
  const server::Runner& own = *race.GetRunners()[bench::PlayerLane];
  Watcher watcher;
  int earlyLeader = 0;
  while (!race.IsOver()) {
    bench::StepWithPlayer(race, bench::ExceptInCurves);
    const bool isRunning = own.around.seconds > 0 && own.finishSeconds == 0;
    if (isRunning) watcher.Watch(path, own, race.GetRunners());
    for (const auto& runner : race.GetRunners()) {
      if (!earlyLeader && runner->around.progress > 0.75f) earlyLeader = runner->unitId;
    }
  }
  byPlace[own.rank].Add(watcher);
  const auto& finishes = race.GetFinishes();
  ++results.races;
  results.missedRivals += watcher.missesRival;  // when the player reached the finish
  results.closeFinishes += finishes[2].allspeedtime() - finishes[0].allspeedtime() < 2;
  results.lateLeadChanges += finishes[0].entitynumber() != earlyLeader;
  results.wins += own.rank == 1;
  results.seconds += finishes[0].allspeedtime();
  results.spread += finishes.back().allspeedtime() - finishes[0].allspeedtime();
}

Results RunRaces(float advantage) {
  engine::Random random(5);
  const auto& maps = server::RaceTables::Get().maps.MapData;
  Results results;
  for (int i = 0; i < Races; ++i) {
    Race(maps[i % maps.size()], bench::MakeEvenField(advantage, random),
         static_cast<std::uint64_t>(i + 1), results);
  }
  return results;
}

}  // namespace
}  // namespace racer

int main() {
  using namespace racer;
  const Results weak = RunRaces(0.8f), even = RunRaces(1), strong = RunRaces(1.2f);
  for (const int place : {1, 4, 8}) {
    const Watcher& watcher = byPlace[place];
    fmt::print("players who finish in place {}:\n", place);
    const double frames = std::max(watcher.frames, 1);
    bench::Report("  percent of the time without a rival", 100 * watcher.empty / frames, 15);
    bench::Report("  percent of the time without the road ahead", 100 * watcher.blind / frames, 0);
    fmt::print("  {:.1f} rivals, longest time alone {:.1f} s, athlete {:.0f}% of the height\n",
               watcher.rivals / frames, static_cast<float>(watcher.longestEmpty) * FrameSeconds,
               100 * watcher.size / frames);
  }
  bench::Report("percent of races without a close finish",
                100.0 - 100.0 * even.closeFinishes / even.races, 50);
  bench::Report("percent of finishes with a rival outside the picture",
                100.0 * even.missedRivals / even.races, 10);
  fmt::print("the winner takes {:.1f} s, and the last runner {:.1f} s longer\n",
             even.seconds / even.races, even.spread / even.races);
  fmt::print("{} of {} winners were not leading after three quarters of the track\n",
             even.lateLeadChanges, even.races);
  fmt::print(
      "a player who is 20% weaker wins {} of {}, an equal player {}, one who is 20% stronger {}\n",
      weak.wins, weak.races, even.wins, strong.wins);
  return bench::isWithinLimits ? 0 : 1;
}
