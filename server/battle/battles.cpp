/*
 * Takes a player from a race request to a paid result. Match queues a Search, and Advance counts
 * it down once per frame, turns it into a BattleRoom and steps each room until it has ended or
 * quit, when End removes it. StoredRace in the player's state mirrors the search or room, so that
 * Find can rebuild a race whose room is gone after a server restart. Changes to searches and rooms
 * therefore have to keep the stored plan, begin time and isSought in step.
 */
#include "server/battle/battles.h"

#include <algorithm>
#include <limits>

#include "engine/base/failure.h"
#include "engine/base/find_value.h"
#include "engine/loop/time.h"
#include "proto/match.pb.h"
#include "server/battle/lineup.h"
#include "server/battle/race_state.h"
#include "server/battle/results.h"
#include "server/battle/stored_race.h"
#include "server/items.h"
#include "server/route.h"
#include "server/world.h"

namespace racer::server {

using net::CompetitionType;

namespace {

// Counted in calls of Advance. A search of 25 frames pushes the room with 24, 20, 16, 12, 8 and 4
// frames left, and the formula in Advance then gives 1, 2, 3, 5, 6 and 7 athletes found. At 0 the
// race starts.
constexpr int SearchFrames = 25, RoomChangeFrames = 4;

struct Pushes {
  SocketEvent<No, server_api_params::MatchResultResp> match;
  decltype(std::optional(match)) sync;  // empty if the game cannot rejoin the race
};
Pushes GetPushes(CompetitionType type) {
  switch (type) {
    case CompetitionType::SinglePvp:
      return {Events::PvPMatchResult, Events::PvpRestore};
    case CompetitionType::Arena:
      return {Events::ArenaRoomResult, Events::ArenaRestore};
    case CompetitionType::TimingRace:
      return {Events::TimingRaceMatchResult, std::nullopt};
    case CompetitionType::RelayRace:
      return {Events::RelayRaceMatchResult, std::nullopt};
    default:
      return {Events::NoviceMatchResult, std::nullopt};
  }
}

// Pushes the players who were found so far.
void PushFound(Player& player, const RoomPlan& plan, std::size_t count) {
  server_api_params::PvpMatchRoomChangeResp room;
  room.set_athletecnt(static_cast<int>(count));
  room.set_roomtotalcnt(static_cast<int>(plan.entrants.size()));
  room.set_cancelstate(1);
  for (const Entrant& entrant : plan.entrants) {
    const bool isPlayer = entrant.userId == plan.userId;
    // Rivals fill at most count - 1 entries, which leaves a place for the player, who is added
    // wherever they stand in the lineup. With a count of 1, only the player is shown.
    if (!isPlayer && room.athletedisplayinfo_size() + 1 >= static_cast<int>(count)) continue;
    const auto& basic = entrant.athlete.athletebasicinfo();
    auto& shown = *room.add_athletedisplayinfo();
    shown.set_modelid(basic.modelid());
    shown.set_name(entrant.userName);
    shown.set_userid(entrant.userId);
    shown.set_power(entrant.GetPower());
    shown.set_powerlv(basic.powerlv());
    shown.set_skinid(entrant.athlete.skinid());
    *shown.mutable_clothes() = entrant.athlete.clothes();
    *shown.mutable_traitmap() = basic.traitmap();
    shown.mutable_selectitems()->Assign(entrant.selectItems.begin(), entrant.selectItems.end());
  }
  player.Push(Events::PvPMatchPlayer, room);
}

// Charges now, not after the race, because the player could spend the items elsewhere in the
// meantime.
std::optional<std::map<int, std::int64_t>> Pay(Player& player,
                                               const std::vector<core::RewardData>& items) {
  Rewards costs;
  AddRewards(costs, items);
  if (!Charge(player, costs)) return std::nullopt;
  std::map<int, std::int64_t> left;
  for (const auto& cost : costs) left[cost.itemid()] = GetBalance(player, cost.itemid());
  return left;
}

std::shared_ptr<BattleRoom> MakeRoom(Player& player, RoomPlan plan) {
  return std::make_shared<BattleRoom>(std::move(plan),
                                      [&player](const auto& costs) { return Pay(player, costs); });
}

// Restores a race at the frame that it would have reached by now.
std::shared_ptr<BattleRoom> MakeAgain(Player& player, const StoredRace& kept) {
  auto room = MakeRoom(player, kept.plan);
  const std::int64_t passed = engine::Time::UtcMilliseconds() - kept.begun;
  // With a FrameTime of 100, a first frame of 1 and 12,345 ms since the start, the race skips to
  // frame 123. The clamp runs in 64 bits before the cast, so a clock that was set back gives 0
  // frames, and a long absence gives at most 65,536 instead of overflowing the int.
  room->SkipTo(room->plan.firstFrame - 1 +
               static_cast<int>(std::clamp<std::int64_t>(
                   passed / BattleRules::Get().frames.FrameTime, 0, 1 << 16)));
  return room;
}

// Returns the frame at which the race begins. Players who have raced at least twice skip a part of
// the presentation.
int ChooseFirstFrame(Player& player) {
  const RaceState& races = RaceState::Of(player);
  return races.count + races.firstRace < 2 ? 1 : BattleRules::Get().frames.skipPresentationTo;
}

}  // namespace

Battles::Battles(World& world) : world(world) {}
Battles::~Battles() = default;

void Battles::Match(Player& player, RoomPlan plan) {
  // Must come before the new plan is stored. Later, it would find that plan still sought, refund
  // it and clear it.
  LeaveAll(player);
  plan.userId = player.GetUserId();
  engine::Random random;
  plan.seed = static_cast<std::uint64_t>(random.Range(1, 1 << 30));
  plan.roomId = fmt::format("{}-{}", plan.userId,
                            roomIdsPerPlayer ? plan.seed % roomIdsPerPlayer : plan.seed);
  plan.firstFrame = ChooseFirstFrame(player);
  const bool isSearched = plan.type == CompetitionType::SinglePvp;
  if (isSearched) PushFound(player, plan, 1);
  StoredRace::Of(player) = {plan, engine::Time::UtcMilliseconds(), true};
  searches.push_back({std::move(plan), isSearched ? SearchFrames : 5});
}

Battles::Rooms::iterator Battles::FindRoom(const Player& player) {
  return std::ranges::find(rooms, player.GetUserId(),
                           [](const auto& entry) { return entry.second->plan.userId; });
}

void Battles::CancelMatch(Player& player) {
  std::vector<server_api_params::Reward> paid;
  const auto search = std::ranges::find(searches, player.GetUserId(),
                                        [](const Search& entry) { return entry.plan.userId; });
  const auto found = FindRoom(player);
  if (search != searches.end()) {
    paid = std::move(search->plan.paid);
    searches.erase(search);
  } else if (found != rooms.end() && !found->second->HasConnected()) {
    paid = found->second->plan.paid;
    rooms.erase(found);
  } else if (found == rooms.end() && StoredRace::Read(player).isSought) {
    paid = StoredRace::Read(player).plan.paid;  // the server was stopped during matchmaking
  } else {
    return;
  }
  // Cleared before the refund, so that a second call finds no search, room or sought race and pays
  // nothing more. The list in paid is separate from the stored plan and survives this.
  StoredRace::Of(player) = {};
  if (!paid.empty()) ChangeBalances(player, {paid.begin(), paid.end()});
}

void Battles::LeaveAll(Player& player) {
  CancelMatch(player);
  const auto running = FindRoom(player);
  if (running == rooms.end()) return;
  BattleRoom& room = *running->second;
  if (room.plan.activityId == 0) room.Leave();
  // CancelMatch has already removed a room that nobody joined, so this race has had a connection.
  // With an activityId it was not left above, but runs to its end here before End pays the result.
  if (!room.HasQuit()) room.SkipTo(std::numeric_limits<int>::max());
  End(running);
}

void Battles::OnGameRestarted(Player& player) {
  CancelMatch(player);
  const RoomPlan& plan = StoredRace::Read(player).plan;
  // Find may have to rebuild the room first. LeaveAll looks for a running race only in rooms and
  // would miss one from before a server restart.
  if (plan.activityId != 0 && Find(player, plan.roomId)) LeaveAll(player);
}

Battles::Rooms::iterator Battles::End(Rooms::iterator entry) {
  const std::shared_ptr<BattleRoom> room = entry->second;
  const auto next = rooms.erase(entry);
  if (Player* player = world.players.Find(room->plan.userId)) {
    StoredRace& kept = StoredRace::Of(*player);
    // Leaves another race in place if one has been stored since. Clearing before the payout means
    // that a result which throws does not bring the race back.
    if (kept.plan.roomId == room->plan.roomId) kept = {};
    engine::Guard("a race's result", [&] { PayResult(*player, *room); });
  }
  return next;
}

void Battles::PushRoom(Player& player, const RoomPlan& plan, const RoomPush& event) const {
  server_api_params::MatchResultResp result;
  // Replaces just the four letters "http", so "https" becomes "wss". The base URL has to start
  // with them.
  result.set_battleurl("ws" + world.baseUrl.substr(std::string_view("http").size()) +
                       std::string(Path));
  result.set_roomid(plan.roomId);
  result.set_maptype(plan.mapId);
  result.set_animalnumber(static_cast<int>(plan.entrants.size()));
  result.set_battletype(static_cast<int>(plan.type));
  player.Push(event, result);
}

void Battles::Restore(Player& player) {
  const std::string roomId = StoredRace::Read(player).plan.roomId;
  if (roomId.empty()) return;
  const auto room = Find(player, roomId);
  if (!room || room->HasEnded()) return;
  const Pushes pushes = GetPushes(room->plan.type);
  if (pushes.sync) {
    PushRoom(player, room->plan, *pushes.sync);
  } else if (!room->HasConnected()) {
    PushRoom(player, room->plan, pushes.match);  // for a game that is still waiting for a race
  }
}

std::shared_ptr<BattleRoom> Battles::Find(Player& player, const std::string& roomId) {
  if (roomId.empty() || StoredRace::Read(player).plan.roomId != roomId) return nullptr;
  if (const auto* const running = engine::FindValue(rooms, roomId)) return *running;
  // Without this, the countdown would later replace the rebuilt room with a fresh one under the
  // same id.
  std::erase_if(searches, [&](const Search& search) { return search.plan.roomId == roomId; });
  StoredRace& kept = StoredRace::Of(player);
  std::shared_ptr<BattleRoom> room;
  if (engine::Guard("a race from before the start", [&] { room = MakeAgain(player, kept); })) {
    rooms[roomId] = room;
    kept.isSought = false;
  } else {
    kept = {};  // deletes the race, because it would fail again at each login
  }
  return room;
}

void Battles::Advance(Search& search) {
  // Counts down before anything that can throw, so that a search which fails in its last frame is
  // still removed by the caller and not tried again.
  --search.framesLeft;
  const RoomPlan& plan = search.plan;
  Player* player = world.players.Find(plan.userId);
  if (!player) {
    search.framesLeft = 0;
  } else if (search.framesLeft <= 0) {
    rooms[plan.roomId] = MakeRoom(*player, plan);
    // From here on, begun is the start of the race and no longer of the search, because MakeAgain
    // measures the elapsed frames from it. The room exists before the push, since the game may
    // connect as soon as it has the address.
    StoredRace::Of(*player) = {plan, engine::Time::UtcMilliseconds()};
    PushRoom(*player, plan, GetPushes(plan.type).match);
  } else if (plan.type == CompetitionType::SinglePvp && search.framesLeft % RoomChangeFrames == 0) {
    const int found = (SearchFrames - search.framesLeft) * 8 / SearchFrames + 1;
    PushFound(*player, plan, std::min<std::size_t>(found, plan.entrants.size()));
  }
}

// If a race throws an exception, it is ended, and the other races continue.
void Battles::Advance() {
  for (Search& search : searches) {
    engine::Guard("the search for a race", [&] { Advance(search); });
  }
  std::erase_if(searches, [](const Search& search) { return search.framesLeft <= 0; });

  for (auto entry = rooms.begin(); entry != rooms.end();) {
    const std::shared_ptr<BattleRoom> room = entry->second;
    const bool runs = engine::Guard("a race", [&] { room->Advance(!isHolding); });
    // End returns the following entry, because erasing invalidates the current one. A race that
    // threw is removed in the same way.
    entry = !runs || room->HasEnded() || room->HasQuit() ? End(entry) : std::next(entry);
  }
}

}  // namespace racer::server
