/*
 * Simulates a race on the server, frame by frame, and describes it in messages. The constructor
 * loads the path, lines up the runners and scatters obstacles, all from one seeded random source.
 * Each Step first lets the runners observe the field, then moves them, resolves contacts and
 * arrivals, and observes again before it describes the frame. Steering, attacks and collisions
 * rely on the surroundings that Observe has stored in the runners. Events collect in a shared list
 * on the way, and Step empties it into the frame.
 */
#include "server/battle/race_simulation.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "core/kits/collection_kit.h"
#include "net/db/local_user.h"
#include "race/track/track_line.h"

namespace racer::server {

using engine::Vector3;
using race::EndOfPathInstruction;

namespace {

constexpr float RunnerSpacing = 1.4f;  // meters, at the start
constexpr float HalfTrack = 4.8f;      // the farthest from the middle that runners go
constexpr float ObstacleWidth = 1.2f, RunnerWidth = 0.8f;
// The reach is in meters and the pause in seconds. The pause applies to each pair of runners
// separately.
constexpr float AttackReach = 2.4f, PushPause = 3;
constexpr float SprintMeters = 60;
// How many meters behind the player's athlete others make way for the camera, and how far to the
// side they then keep.
constexpr float PlayerSight = 9, PlayerRoom = 1.1f;
// Runners count from 1, so starting this high keeps the ids apart. Events use both kinds in the
// same fields.
constexpr int FirstObstacleId = 1001;

// Throws if the track cannot be loaded, so no race comes into being without a path.
std::shared_ptr<const race::VertexPath> LoadPath(const net::MapData& map) {
  const auto authored = race::LoadBezierPath(map.PathResId);
  if (!authored) throw std::invalid_argument("no track " + map.PathResId);
  return std::make_shared<race::VertexPath>(*authored);
}

void Set(response::Pos& pos, Vector3 value) {
  pos.set_x(value.x);
  pos.set_y(value.y);
  pos.set_z(value.z);
}

template <class Views>
void Show(Views* list, std::initializer_list<response::ActiveViewId> views) {
  for (const response::ActiveViewId view : views) list->Add()->set_activeviewid(view);
}

// Players who have not chosen a name have a default name, as on all other screens.
std::string GetShownName(const Entrant& entrant) {
  return net::LocalUser{.UserID = entrant.userId, .Nickname = entrant.userName}.GetDisplayName();
}

// Whether the runner's skill protects it from rivals.
bool IsProtected(const Runner& runner) {
  constexpr SkillKind Protecting[] = {SkillKind::charge, SkillKind::cloak, SkillKind::drill,
                                      SkillKind::glide};
  return std::ranges::any_of(Protecting, [&](SkillKind kind) { return runner.IsUsing(kind); });
}

// One helpful effect is enough: an obstacle that restores stamina is welcome even if it slows the
// runner down. If both values are 0, it counts as harmful.
bool IsWelcome(const Obstacle& obstacle) {
  return obstacle.kind->percent > 0 || obstacle.kind->stamina > 0;
}

}  // namespace

// The finish line is computed from the path, so the class must declare `path` before `finishLine`;
// members are initialized in the order of their declaration.
RaceSimulation::RaceSimulation(const net::MapData& map, std::vector<Entrant> entrants,
                               std::uint64_t seed)
    : random(seed),
      mapId(std::stoi(map.MapId)),
      path(LoadPath(map)),
      // Clients end the race one meter before the end of the path.
      finishLine(path->GetLength() - 1) {
  // Centers the row on the track. With 8 entrants the middle is 3.5, so they stand from -4.9 to
  // 4.9 meters, and the fourth, with unit id 4, stands at -0.7.
  const float middle = static_cast<float>(entrants.size() - 1) / 2;
  for (Entrant& entrant : entrants) {
    const int place = static_cast<int>(runners.size());
    runners.push_back(std::make_unique<Runner>(std::move(entrant), place + 1,
                                               (static_cast<float>(place) - middle) * RunnerSpacing,
                                               random));
  }
  PlaceObstacles(static_cast<int>(map.ScenesType));
  // Gives the runners ranks and surroundings even before the first step.
  Observe();
}

void RaceSimulation::PlaceObstacles(int theme) {
  const ObstacleRules& rules = BattleRules::Get().objects;
  std::vector<const ObstacleKind*> kinds;
  for (const ObstacleKind& kind : rules.list) {
    if (std::ranges::count(kind.themes, theme)) kinds.push_back(&kind);
  }
  const float last = path->GetLength() - rules.notInLastMeters;
  // Each obstacle lies in the first half of its section, so neighbors are at least half a section
  // apart: with 20 meters, those of the sections at 40 and 60 lie within 40 to 50 and 60 to 70.
  // `everyMeters` must be positive, or the loop would not end. Without a kind for this theme, the
  // track stays empty.
  for (float at = rules.notInFirstMeters; at < last && !kinds.empty(); at += rules.everyMeters) {
    const ObstacleKind* kind = kinds[random.Range(0, static_cast<int>(kinds.size()))];
    // The values in braces are evaluated from left to right, so the same seed gives the same
    // obstacles. Changing the order of the draws changes every later one.
    obstacles.push_back({kind, FirstObstacleId + static_cast<int>(obstacles.size()),
                         std::min(last, at + random.Range(0.0f, rules.everyMeters / 2)),
                         random.Range(-HalfTrack, HalfTrack), kind->speed});
  }
}

// Returns null for an unknown id. Ids taken from the finishes are always found, because runners
// are not removed.
Runner* RaceSimulation::FindRunner(int unitId) const {
  const auto found =
      std::ranges::find_if(runners, [&](const auto& runner) { return runner->unitId == unitId; });
  return found == runners.end() ? nullptr : found->get();
}

// Finish adds exactly one entry for each runner, so comparing the sizes is enough.
bool RaceSimulation::IsOver() const { return finishes.size() == runners.size(); }

// Ranks the runners and rebuilds what each one knows about the others. It must run after every
// change of positions that ranks should reflect.
void RaceSimulation::Observe() {
  std::vector<Runner*> order;
  for (const auto& runner : runners) order.push_back(runner.get());
  // Finished runners come first, by time, because they all stand at the same distance. The others
  // follow by distance, and a stable sort leaves runners who are level in their starting order.
  std::ranges::stable_sort(order, [](const Runner* a, const Runner* b) {
    if (a->finishSeconds > 0 && b->finishSeconds > 0) return a->finishSeconds < b->finishSeconds;
    if (a->finishSeconds > 0 || b->finishSeconds > 0) return a->finishSeconds > 0;
    return a->distance > b->distance;
  });
  // Averages over the whole field, finished runners included. At 100, 110 and 120 meters the
  // middle is 110, so the leads are -10, 0 and 10.
  double middle = 0, earned = 0;
  for (const Runner* runner : order) {
    middle += runner->distance / static_cast<double>(order.size());
    earned += runner->earned / static_cast<double>(order.size());
  }
  const FrameRules& frames = BattleRules::Get().frames;
  const RunnerRules::Slipstream& slip = BattleRules::Get().runner.slipstream;
  for (std::size_t i = 0; i < order.size(); ++i) {
    Runner& runner = *order[i];
    runner.rank = static_cast<int>(i) + 1;
    const auto at = static_cast<float>(runner.distance);
    const auto& stretch = path->GetPointExtraAtDistance(at, EndOfPathInstruction::Stop).extraData;
    // Replaces the whole structure, so the fields that are not named here return to their defaults
    // and the search for the nearest rivals below starts afresh. The seconds are negative before
    // the start: two frames of 50 ms before `runFrom` give -0.1.
    runner.around = {
        .ground = race::CheckPointSegmentType(stretch.Slope, stretch.TurnRadius),
        .seconds = static_cast<float>((frameId - frames.runFrom) * frames.FrameTime) / 1000,
        .progress = at / finishLine,
        .left = finishLine - at,
        .rank = runner.rank,
        .field = static_cast<int>(runners.size()),
        .toFirst = static_cast<float>(order.front()->distance - runner.distance),
        .lead = static_cast<float>(runner.distance - middle),
        .earnedLead = static_cast<float>(runner.earned - earned)};
    for (const auto& other : runners) {
      const auto gap = static_cast<float>(other->distance - runner.distance);
      if (other.get() == &runner || other->finishSeconds > 0) continue;
      // A rival who is exactly level counts as behind, so two level runners do not see each other
      // ahead.
      float& nearest = gap > 0 ? runner.around.ahead : runner.around.behind;
      nearest = std::min(nearest, std::abs(gap));
      runner.around.nearest =
          std::min(runner.around.nearest, std::hypot(gap, other->side - runner.side));
      // Shelter needs a rival ahead within the range of the slipstream and almost in line, less
      // than 1.2 meters to the side.
      if (gap > slip.from && gap < slip.to && std::abs(other->side - runner.side) < 1.2f)
        runner.around.isSheltered = true;
    }
  }
}

// Returns where the runner prefers to be: near the middle or, for followers, near the leader. On
// the last meters, all are closer together, so that players see their rivals even on narrow
// screens.
float RaceSimulation::GetPreferredSide(const Runner& runner) const {
  // The most meters from the middle, and from the leader.
  constexpr float Together = 2.4f, InSprint = 0.9f, AtHeels = 1.7f;
  // Clamping moves only those who are too far out: a runner at 3 meters wants 0.9, while one at
  // 0.5 stays there.
  if (runner.around.left < SprintMeters) return std::clamp(runner.side, -InSprint, InSprint);
  if (!runner.IsFollower()) return std::clamp(runner.side, -Together, Together);
  const auto first = std::ranges::find(runners, 1, [](const auto& other) { return other->rank; });
  // Relies on the ranks from Observe. With the leader at 2 meters, a follower at -1 wants 0.3. A
  // follower who leads the race is compared with itself and keeps its side.
  return std::clamp(runner.side, (*first)->side - AtHeels, (*first)->side + AtHeels);
}

// Moves the runner around rivals and harmful obstacles, and towards helpful obstacles.
void RaceSimulation::Steer(Runner& runner, float seconds) {
  // Later steps overwrite this wish, so their order is their priority: rivals, then obstacles,
  // then the view of the camera.
  float wanted = GetPreferredSide(runner);
  // Passes on the side where the runner already is, or on the other side if that would leave the
  // track. For an obstacle at 4 meters and a room of 1.6, a runner at 4.2 would need 5.6, which is
  // beyond 4.8, and so wants 2.4.
  const auto passBy = [&](float side, float room) {
    const float way = runner.side >= side ? 1.0f : -1.0f;
    wanted = side + way * room;
    if (std::abs(wanted) > HalfTrack) wanted = side - way * room;
  };
  for (const auto& other : runners) {
    // Only rivals up to 3 meters ahead matter, and not those who are pulling away by more than 0.3
    // meters per second.
    const double gap = other->distance - runner.distance;
    if (other.get() == &runner || gap <= 0 || gap > 3 || other->speed > runner.speed + 0.3f)
      continue;
    if (std::abs(other->side - runner.side) < RunnerWidth) passBy(other->side, RunnerWidth + 0.3f);
  }
  // Whether a runner overlooks an obstacle depends only on their ids, so it does not flicker
  // between frames. Runner 1 and obstacle 1001 give 7 + 3003 = 3010, which is divisible by 5, so
  // this runner does not react.
  for (const Obstacle& obstacle : obstacles) {
    const double gap = obstacle.distance - runner.distance;
    const float beside = std::abs(obstacle.side - runner.side);
    if (gap <= 0 || gap > 12 || obstacle.status == response::Die) continue;
    // Each runner overlooks some obstacles.
    if ((runner.unitId * 7 + obstacle.unitId * 3) % 5 == 0) continue;
    if (IsWelcome(obstacle)) {
      if (beside < 2.5f) wanted = obstacle.side;
    } else if (beside < ObstacleWidth + 0.2f) {
      passBy(obstacle.side, ObstacleWidth + 0.4f);
    }
  }
  // Keeps runners from hiding the player's athlete from the camera behind it.
  for (const auto& other : runners) {
    const double gap = other->distance - runner.distance;
    const bool isSeen = other->isFollowedByCamera && gap > 0 && gap < PlayerSight;
    // Tests the wanted side, not the current one, so that a detour chosen above cannot lead in
    // front of the camera.
    if (isSeen && std::abs(other->side - wanted) < PlayerRoom) {
      passBy(other->side, PlayerRoom + 0.1f);
    }
  }
  // Limits the sideways step. A `HorizSpeed` of 100 allows 0.5 meters per second, which is 0.025
  // meters in a frame of 50 ms.
  const float most = static_cast<float>(runner.species.HorizSpeed) / 100 * 0.5f * seconds;
  runner.side += std::clamp(wanted - runner.side, -most, most);
}

// Queues an event for the next frame that Step returns. Fill in the returned event before adding
// another, which may move it in memory.
response::EventTrigger& RaceSimulation::AddTrigger(response::EventTriggerType type, int effectId,
                                                   int triggerId) {
  response::EventTrigger& event = events.emplace_back();
  event.set_effecttype(type);
  event.set_effectid(effectId);
  event.set_triggerid(triggerId);
  return event;
}

// Applies the skills that also affect runners nearby or change the athlete's size.
void RaceSimulation::ShareSkill(const Runner& runner) {
  // A charge only changes the size of the athlete here; quake and gas go on to the loop and hit
  // others once, in the frame in which they begin.
  const SkillKind kind = runner.GetSkillKind();
  if (kind == SkillKind::charge && runner.HasBegun(race::SkillFlagType::SkillEnter))
    AddTrigger(response::ModelBigger, runner.unitId, runner.unitId);
  if (kind == SkillKind::charge && runner.HasBegun(race::SkillFlagType::SkillExit))
    AddTrigger(response::ModelSmaller, runner.unitId, runner.unitId);
  if ((kind != SkillKind::quake && kind != SkillKind::gas) ||
      !runner.HasBegun(race::SkillFlagType::SkillEnter))
    return;
  for (const auto& other : runners) {
    // A quake reaches 5 meters both ways, but gas only reaches runners who are level or behind.
    const double gap = other->distance - runner.distance;
    if (other.get() == &runner || other->finishSeconds > 0 || std::abs(gap) > 5 ||
        (kind == SkillKind::gas && gap > 0) || IsProtected(*other))
      continue;
    // The effect is negated so that it slows the others, and it lasts half as long as the skill:
    // an effect of 20 and 4 seconds give -20 percent for 2 seconds.
    other->ApplyCollision(
        {.percent = -runner.GetSkillEffect(1), .seconds = runner.GetSkillSeconds() / 2});
    Show(AddTrigger(response::Effect, other->unitId, runner.unitId).mutable_effectactiveviewlist(),
         {response::Attacked_Appear_Star, response::Anger_Emo});
  }
}

// Hits at most one rival, the first within reach in starting order, who need not be the nearest.
void RaceSimulation::Attack(Runner& attacker) {
  const float now = attacker.around.seconds;
  if (now < 0 || attacker.finishSeconds > 0 || now < attacks[attacker.unitId]) return;
  // The pause begins even if nobody is within reach. `AtkTime` is in hundredths of a second, so
  // 150 means 1.5 seconds.
  attacks[attacker.unitId] = now + static_cast<float>(attacker.species.AtkTime) / 100;
  // The ratio is a percentage: 120 extends the reach from 2.4 to 2.88 meters.
  const float reach = AttackReach * static_cast<float>(attacker.species.AtkRangeRatio) / 100;
  for (const auto& other : runners) {
    const double gap = other->distance - attacker.distance;
    if (other.get() == &attacker || other->finishSeconds > 0 || gap < -1 || gap > reach ||
        std::abs(other->side - attacker.side) > reach || IsProtected(*other))
      continue;
    attacker.Bump(*other);
    response::EventTrigger& event = AddTrigger(response::Collision, other->unitId, attacker.unitId);
    Show(event.mutable_effectactiveviewlist(), {response::Attacked_Hit_Light, response::Common_Turn,
                                                response::Knock_Player, response::Anger_Emo});
    Show(event.mutable_triggeractiveviewlist(), {response::Proud_Emo});
    if (!attacker.entrant.hasPlayer)
      Show(event.mutable_triggeractiveviewlist(), {response::Attack_Turn});
    return;
  }
}

void RaceSimulation::Collide() {
  const RunnerRules::Bump& rule = BattleRules::Get().runner.bump;
  for (const auto& runner : runners) {
    if (runner->finishSeconds > 0) continue;
    for (const auto& other : runners) {
      // Visits each pair in both directions, but only a positive gap counts, so `runner` is the
      // one behind. In the first two seconds nobody is bumped, because the field is still close
      // together.
      const double gap = other->distance - runner->distance;
      const float now = runner->around.seconds;
      if (gap <= 0 || gap > rule.distance || std::abs(other->side - runner->side) > 0.6f ||
          now < 2 || other->finishSeconds > 0 || IsProtected(*runner))
        continue;
      // A pair without an entry starts at 0, so its first contact counts. After a bump at 4
      // seconds, the same pair can bump again from 7 seconds on.
      float& next = bumps[{runner->unitId, other->unitId}];
      if (now < next) continue;
      next = now + PushPause;
      // Only the runner behind is slowed down.
      other->Bump(*runner);
      response::EventTrigger& event =
          AddTrigger(response::Collision, runner->unitId, other->unitId);
      Show(event.mutable_effectactiveviewlist(),
           {response::Attacked_Bang, response::Attacked_Lean, response::Knock_Player});
    }
    // Drilling and gliding runners miss harmful obstacles but still collect the helpful ones.
    const bool isOffGround = runner->IsUsing(SkillKind::drill) || runner->IsUsing(SkillKind::glide);
    for (Obstacle& obstacle : obstacles) {
      if (isOffGround && !IsWelcome(obstacle)) continue;
      // The contact zone is 1.6 meters long and must stay longer than the way of one frame, or
      // fast runners would skip obstacles. An obstacle that stays can touch a runner in several
      // frames, so `met` limits it to one meeting each.
      if (std::abs(obstacle.distance - runner->distance) < 0.8 &&
          std::abs(obstacle.side - runner->side) < ObstacleWidth &&
          obstacle.status != response::Die && !std::ranges::count(obstacle.met, runner->unitId))
        Meet(*runner, obstacle);
    }
  }
}

void RaceSimulation::Meet(Runner& runner, Obstacle& obstacle) {
  obstacle.met.push_back(runner.unitId);
  const bool stays = obstacle.kind->stays;
  // A used obstacle stays in the list, so frames still report its status, but steering and
  // contacts ignore it from now on.
  if (!stays) obstacle.status = response::Die;
  response::EventTrigger& event =
      AddTrigger(stays ? response::Effect : response::ObjectDie, obstacle.unitId, runner.unitId);
  if (IsWelcome(obstacle)) {
    runner.Take(*obstacle.kind);
    if (obstacle.kind->stamina > 0)
      Show(event.mutable_triggeractiveviewlist(), {response::HealStream});
  } else {
    Show(event.mutable_effectactiveviewlist(), {response::Attacked_Bang});
    // A cloaked runner still destroys the obstacle unless it stays, but is not slowed. The other
    // protective skills do not help here.
    if (runner.IsUsing(SkillKind::cloak)) return;
    runner.ApplyCollision(*obstacle.kind);
    Show(event.mutable_triggeractiveviewlist(),
         {response::Attacked_Appear_Star, response::Attacked_Lean, response::Camera_Shake});
  }
}

void RaceSimulation::MoveObstacles(float seconds) {
  for (Obstacle& obstacle : obstacles) {
    if (obstacle.moveSpeed == 0 || obstacle.status == response::Die) continue;
    const bool isNear = std::ranges::any_of(runners, [&](const auto& runner) {
      return std::abs(runner->distance - obstacle.distance) < 25;
    });
    // Obstacles wait until a runner is within 25 meters, ahead or behind, and stop again when all
    // are farther away. A positive speed moves them in the direction of the race.
    obstacle.status = isNear ? response::Active : response::Idle;
    if (isNear) obstacle.distance += obstacle.moveSpeed * seconds;
  }
}

void RaceSimulation::Finish(float seconds) {
  std::vector<Runner*> arrived;
  for (const auto& runner : runners) {
    if (runner->finishSeconds > 0 || runner->distance < finishLine) continue;
    // Interpolates the time between two frames. Otherwise, many runners would finish at the same
    // time.
    const double late = (runner->distance - finishLine) / std::max(runner->speed, 1.0f);
    // `around.seconds` is still the time at the start of this frame. From 30.00 with a frame of
    // 0.05 seconds, a runner at 10 meters per second who is 0.2 meters past the line is 0.02 late
    // and finishes at 30.03. The minimum speed of 1 avoids a division by zero.
    runner->finishSeconds = runner->around.seconds + seconds - late;
    runner->distance = finishLine;
    arrived.push_back(runner.get());
  }
  // Runners who arrive in the same frame must be sorted before they are added, because the rank is
  // simply the number of finishes so far.
  std::ranges::sort(arrived, [](const Runner* a, const Runner* b) {
    return a->finishSeconds < b->finishSeconds;
  });
  for (Runner* runner : arrived) {
    response::SingleFinishState& finish = finishes.emplace_back();
    finish.set_entitynumber(runner->unitId);
    finish.set_rank(static_cast<int>(finishes.size()));
    finish.set_relayscore(core::CollectionKit::GetElementByIndex(pointsByRank, finish.rank() - 1));
    // Rounds the time to hundredths, so that all screens show the same time. Some would round it,
    // others truncate it.
    finish.set_allspeedtime(std::round(runner->finishSeconds * 100) / 100);
    finish.set_combatpower(runner->entrant.GetPower());
    finish.set_name(runner->entrant.userName);
    for (const auto& item : runner->entrant.selectItems) {
      response::Reward& taken = *finish.add_selectitems();
      taken.set_itemid(item.itemid());
      taken.set_itemcnt(item.itemcnt());
    }
  }
}

// Returns a frame even before the start, when the runners stand still and only the frame number
// advances. Runners who have finished no longer move but remain in every frame.
response::FrameState RaceSimulation::Step() {
  const FrameRules& rules = BattleRules::Get().frames;
  const float seconds = static_cast<float>(rules.FrameTime) / 1000;
  ++frameId;
  Observe();
  if (frameId >= rules.runFrom) {
    for (const auto& runner : runners) {
      if (runner->finishSeconds > 0) continue;
      Steer(*runner, seconds);
      runner->Run(seconds);
      ShareSkill(*runner);
      if (runner->HasTired())
        AddTrigger(response::ManualSpeedFinish, runner->unitId, runner->unitId);
      // The random number is drawn only if a rival is close ahead. At 20 frames per second, a
      // chance of 1 percent means about one attempt in five seconds.
      if (!runner->entrant.hasPlayer && runner->around.ahead < 1.5f && random.Value() < 0.01f)
        Attack(*runner);
    }
    // Obstacles move before contacts are tested, so both sides are compared at the end of the
    // frame. Contacts come before arrivals, because finished runners are left out of them.
    MoveObstacles(seconds);
    Collide();
    Finish(seconds);
    // Updates the ranks after the movement, so that the frame below does not show those of the
    // previous positions.
    Observe();
  }
  response::FrameState frame;
  frame.set_frameid(frameId);
  for (const auto& runner : runners) {
    response::UnitStateEntry& entry = *frame.add_unitstatemap();
    entry.set_key(runner->unitId);
    runner->Describe(*entry.mutable_value());
    DescribePlace(*runner, *entry.mutable_value());
    runner->EndFrame();
  }
  for (const Obstacle& obstacle : obstacles) {
    response::SpecialObjectEntry& entry = *frame.add_specialobjectmap();
    entry.set_key(obstacle.unitId);
    DescribeObstacle(obstacle, *entry.mutable_value());
  }
  // Swapping moves the contents without copying them. Clearing the list then keeps an event from
  // being sent twice.
  for (response::EventTrigger& event : events) frame.add_eventtrigger()->Swap(&event);
  events.clear();
  return frame;
}

void RaceSimulation::DescribePlace(const Runner& runner, response::UnitState& state) const {
  const engine::TrackPoint point = race::GetTrackPoint(*path, static_cast<float>(runner.distance));
  const Vector3 position = point.Beside(runner.side);
  state.set_x(position.x);
  state.set_y(position.y);
  state.set_z(position.z);
  Set(*state.mutable_trackcenterpoint(), point.position);
}

void RaceSimulation::DescribeObstacle(const Obstacle& obstacle,
                                      response::SpecialObject& object) const {
  const engine::TrackPoint point = race::GetTrackPoint(*path, obstacle.distance);
  object.set_id(obstacle.unitId);
  object.set_modelid(obstacle.kind->id);
  // The direction is flat: its second component becomes z, and the height stays 0.
  Set(*object.mutable_face(), {point.forward.x, 0, point.forward.y});
  Set(*object.mutable_worldpos(), point.Beside(obstacle.side));
  object.set_status(obstacle.status);
  // Reports no speed for waiting or used obstacles, although their own `moveSpeed` is unchanged.
  object.set_movespeed(obstacle.status == response::Active ? obstacle.moveSpeed : 0);
  object.set_distanceall(obstacle.distance);
}

// Describes the whole race at once, while Step gives only what changes by frame. Places come from
// DescribePlace in both, so they agree.
void RaceSimulation::Describe(response::InitRoomInfo& room) const {
  room.set_mapid(mapId);
  for (const auto& runner : runners) {
    const Entrant& entrant = runner->entrant;
    const auto& basic = entrant.athlete.athletebasicinfo();
    response::AthleteInfo& info = *room.add_athleteinfo();
    response::UnitState place;
    DescribePlace(*runner, place);
    info.set_x(place.x());
    info.set_y(place.y());
    info.set_z(place.z());
    *info.mutable_trackcenterpoint() = place.trackcenterpoint();
    const engine::Vector2 forward = race::GetTrackPoint(*path, 0).forward;
    Set(*info.mutable_face(), {forward.x, 0, forward.y});
    info.set_entitynumber(runner->unitId);
    info.set_teamid(entrant.teamId);
    info.set_userid(entrant.userId);
    info.set_athleteid(entrant.athlete.id());
    info.set_athletemodelid(basic.modelid());
    info.set_athletename(entrant.athlete.name());
    info.set_name(GetShownName(entrant));
    info.set_isplay(true);
    info.set_manualattackstate(1);
    info.set_skinid(entrant.athlete.skinid());
    info.set_power(entrant.GetPower());
    info.set_powerlv(basic.powerlv());
    *info.mutable_clothes() = entrant.athlete.clothes();
    for (const auto& trait : basic.traitmap()) {
      response::Int32Entry& entry = *info.add_traitmap();
      entry.set_key(trait.key());
      entry.set_value(trait.value());
    }
    // A user with several athletes gets one entry for each athlete but only one as a user. The
    // check must follow the athlete's part, since it skips the rest of the loop.
    if (std::ranges::any_of(room.userinfomap(),
                            [&](const auto& user) { return user.key() == entrant.userId; }))
      continue;
    response::UserInfoEntry& user = *room.add_userinfomap();
    user.set_key(entrant.userId);
    user.mutable_value()->set_userid(entrant.userId);
    user.mutable_value()->set_name(GetShownName(entrant));
    for (const auto& item : entrant.selectItems) {
      response::Reward& taken = *user.mutable_value()->add_selectitems();
      taken.set_itemid(item.itemid());
      taken.set_itemcnt(item.itemcnt());
    }
    for (const auto& [itemId, count] : entrant.balances) {
      response::Int64Entry& balance = *user.mutable_value()->add_basicresourcemap();
      balance.set_key(itemId);
      balance.set_value(count);
    }
  }
  for (const Obstacle& obstacle : obstacles)
    DescribeObstacle(obstacle, *room.add_specialobjectlist());
}

}  // namespace racer::server
