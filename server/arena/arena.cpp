/*
 * Keeps each player's arena state: the season, tickets, line-ups and unclaimed rewards. GetArena
 * is the way in for anything that depends on the time: it first settles an ended season, then adds
 * due tickets, and only then returns the state. PushArena goes through it as well, so what it
 * sends is current. Helpers that run inside these steps read ArenaState::Of directly and change no
 * season or tickets.
 */
#include "server/arena/arena.h"

#include <algorithm>

#include "net/config/range.h"
#include "server/arena/arena_rivals.h"
#include "server/arena/arena_rules.h"
#include "server/athletes.h"
#include "server/items.h"
#include "server/period.h"
#include "server/progression/modules.h"
#include "server/route.h"
#include "server/world.h"

namespace racer::server {

using namespace server_api_params;

namespace {

constexpr int Attack = 1, Defence = 2, CanClaim = 2;

void AddItems(const std::vector<SettledSeasons::Item>& items, Rewards& rewards) {
  for (const SettledSeasons::Item& item : items) AddReward(rewards, item.itemId, item.itemCnt);
}

// Stores the scores and the rewards of an ended season. Keeps the rewards of earlier seasons that
// the player has not claimed yet.
void Settle(ArenaState& arena, std::int64_t oldScore, std::int64_t newScore) {
  Rewards rewards;
  // Collects the unclaimed rewards first, because the assignment to `settled` below discards them.
  if (arena.settled) AddItems(arena.settled->rewards, rewards);
  for (const net::RangeRewardCfg& row : GetArenaTable().ArenaPeriodReward) {
    // The score before the reduction decides. Each row whose range contains it adds its rewards.
    if (!net::InRange(row, oldScore)) continue;
    AddRewards(rewards, row.BasicRwd);
  }
  arena.settled = {oldScore, newScore};
  for (const Reward& reward : rewards)
    arena.settled->rewards.push_back({reward.itemid(), reward.itemcnt()});
}

// If a new season has begun, settles the player's last one and returns true. Players who did not
// race in the last season get no reward. Setting the clock back does not end a season.
bool EnterSeason(Player& player, ArenaState& arena) {
  const std::int64_t current = ArenaSeason::GetCurrent().id;
  // Stores the new season before anything else happens, so that a nested GetArena does not settle
  // it twice. A last season of 0 means that the player had none yet, and there is nothing to
  // settle.
  const std::int64_t last = std::exchange(arena.season, current);
  if (last == 0 || last >= current) return false;
  const std::int64_t score = GetBalance(player, ResType::ArenaScore);
  // Integer division drops the fraction: with 50 percent, a score of 33 leaves 16.
  const std::int64_t kept = score * ArenaRules::Get().season.keptPercent / 100;
  if (std::exchange(arena.hasRaced, false)) Settle(arena, score, kept);
  arena.streak = 0;
  Rewards change;
  // The change is the difference, so 33 and 16 give -17.
  AddReward(change, ResType::ArenaScore, kept - score);
  if (!change.empty()) ChangeBalances(player, change);
  return true;
}

// Adds the tickets that are due. The player gets tickets at a fixed interval while they have fewer
// than the maximum.
void RecoverTickets(Player& player, ArenaState& arena) {
  const auto& [max, seconds, goodsId] = ArenaRules::Get().tickets;
  // `left` is the number of tickets missing up to the maximum.
  const std::int64_t now = Timers::Now(), left = max - GetBalance(player, ResType::ArenaTicket);
  // With full tickets, no start time or one in the future, the interval begins anew. Time that
  // passes while the tickets are full thus earns nothing.
  if (left <= 0 || arena.ticketsFrom == 0 || arena.ticketsFrom > now) {
    arena.ticketsFrom = now;
    return;
  }
  const std::int64_t count = (now - arena.ticketsFrom) / seconds;
  if (count <= 0) return;
  // Advances by whole intervals only, so the remainder counts towards the next ticket. With 600
  // seconds per ticket and 1,500 elapsed, two tickets are due and 300 seconds carry over.
  arena.ticketsFrom += count * seconds;
  Rewards change;
  // If five tickets are due but three are missing, the player gets three.
  AddReward(change, ResType::ArenaTicket, std::min(count, left));
  ChangeBalances(player, change);
}

void Describe(Player& player, TicketInfo& tickets) {
  const ArenaRules::Tickets& rules = ArenaRules::Get().tickets;
  tickets.set_ticketleftcnt(static_cast<int>(GetBalance(player, ResType::ArenaTicket)));
  tickets.set_tickettotalcnt(rules.max);
  tickets.set_goodid(rules.goodsId);
  tickets.set_ticketcalts(ArenaState::Of(player).ticketsFrom);
  tickets.set_perticketts(rules.seconds);
}

void AddLayout(Player& player, const std::vector<int>& ids, int type, ArenaSync& sync) {
  if (ids.empty()) return;
  ArenaLayoutInfoEntry& entry = *sync.add_arenalayoutmap();
  entry.set_key(type);
  std::vector<AthleteInfo> athletes;
  for (const int id : ids) {
    const auto athlete = FindAthlete(player, id);
    // An athlete who is not found leaves -1 in their place, so the others keep their positions.
    // The power counts only those who are found.
    entry.mutable_value()->add_athletelayout(athlete ? id : -1);
    if (athlete) athletes.push_back(*athlete);
  }
  entry.mutable_value()->set_layoutpower(GetPower(athletes));
}

void SaveLayout(Player& player, const ArenaSaveLayoutReq& request) {
  const std::vector<int> ids(request.athleteids().begin(), request.athleteids().end());
  // Only the defence can be saved here; a request with the type Attack is refused like an invalid
  // line-up.
  if (request.layouttype() != Defence || !IsModuleOpen(player, net::ModuleType::Arena) ||
      !IsLineUp(player, ids))
    return player.Refuse(Events::ArenaSaveLayout, NotPossible);
  ArenaState& arena = GetArena(player);
  arena.defence = ids;
  // The first saved defence schedules the first attack. Saving again does not postpone it.
  if (arena.nextAttack == 0)
    arena.nextAttack = Timers::Now() + Hour * ArenaRules::Get().attacks.everyHours.at(0);
  PushArena(player);
  UpdateOffers(player);
}
const Route saveLayout(Events::ArenaSaveLayout, &SaveLayout);

void ClaimReward(Player& player) {
  // GetArena may settle a season that has just ended, and the claim then includes it. Emptying
  // `settled` at once makes a second claim do nothing, and lets the push at the end report that
  // nothing is left to claim.
  const auto settled = std::exchange(GetArena(player).settled, std::nullopt);
  if (!settled) return;
  ArenaPeriodFinish finish;
  finish.set_oldscore(static_cast<int>(settled->oldScore));
  finish.set_newscore(static_cast<int>(settled->newScore));
  AddItems(settled->rewards, *finish.mutable_rwds());
  ChangeBalances(player, finish.rwds());
  // Sends a numbered push, because it arrives even if the connection drops now.
  player.PushNumbered(Topic_Gameplay, Events::ArenaPeriodFinish, finish);
  PushArena(player);
}
const Route claim(Events::ArenaRewardClaim, &ClaimReward);

// Does nothing, because the game's arena data is up to date, and a push would reset the arena
// screen.
const Route enter(
    Events::ModuleEnter, +[](Player&, const ModuleEnterReq&) {});

const LoginStep login(1, &PushArena);

// Settles the season of connected players when it ends.
const StartStep watch(+[](World& world) {
  world.players.Every(10, [](Player& player) {
    const std::int64_t season = ArenaState::Of(player).season;
    // Players without a season are left out, as there is nothing to settle for them. For the
    // others, GetArena does the settling and the push.
    if (season != 0 && season != ArenaSeason::GetCurrent().id) GetArena(player);
  });
});

}  // namespace

const net::ArenaCfgBundle& GetArenaTable() {
  return GetTable<net::ArenaCfgBundle>("abArenaCfg_min1540");
}

ArenaSeason ArenaSeason::GetCurrent() {
  const ArenaRules::Season& rules = ArenaRules::Get().season;
  const Period period = Period::GetCurrent(rules.seconds);
  // Period 0 becomes season 1, since a stored season of 0 stands for none.
  return {.id = period.number + 1,
          .start = period.start,
          .registerEnd = period.end - rules.breakSeconds,
          .end = period.end};
}

ArenaState& GetArena(Player& player) {
  ArenaState& arena = ArenaState::Of(player);
  // Scripted players keep their scores when a season ends, and need no tickets.
  if (player.IsScripted()) return arena;
  const bool isNewSeason = EnterSeason(player, arena);
  RecoverTickets(player, arena);
  // PushArena calls GetArena again, but the season is already stored by now, so the second call
  // finds no new one and the recursion ends. Pushing after RecoverTickets includes the new
  // tickets.
  if (isNewSeason) PushArena(player);
  return arena;
}

void PushArena(Player& player) {
  const ArenaState& arena = GetArena(player);
  const ArenaSeason season = ArenaSeason::GetCurrent();
  ArenaSync sync;
  sync.set_score(static_cast<int>(GetBalance(player, ResType::ArenaScore)));
  // Any settled season, even one without rewards, shows as claimable until ClaimReward empties it.
  sync.set_state(arena.settled ? CanClaim : 0);
  sync.set_periodid(static_cast<int>(season.id));
  ActivityTime& times = *sync.mutable_arenatimeinfo();
  times.set_start(season.start);
  times.set_registerstart(season.start);
  times.set_end(season.end);
  times.set_registerend(season.registerEnd);
  Describe(player, *sync.mutable_ticketinfo());
  AddLayout(player, arena.attack, Attack, sync);
  AddLayout(player, arena.defence, Defence, sync);
  sync.set_matchmapid(GetArenaMap(player));
  sync.set_streakwincnt(arena.streak);
  player.Push(Events::ArenaSync, sync);
}

void PushArenaTickets(Player& player) {
  ArenaTicketChange change;
  Describe(player, *change.mutable_ticketinfo());
  player.Push(Events::ArenaTicketSync, change);
}

const BalanceStep tickets(ResType::ArenaTicket, &PushArenaTickets);

bool IsLineUp(Player& player, std::vector<int> ids) {
  // Sorting puts equal ids side by side for the check below: 7, 3, 7 becomes 3, 7, 7 and is
  // rejected. It works on a copy, so the caller's order survives.
  std::ranges::sort(ids);
  return std::ssize(ids) == GetArenaTable().MaxAnimals &&
         std::adjacent_find(ids.begin(), ids.end()) == ids.end() &&
         std::ranges::all_of(ids, [&](int id) { return FindAthlete(player, id).has_value(); });
}

std::vector<AthleteInfo> GetArenaDefence(Player& player) {
  std::vector<AthleteInfo> athletes;
  for (const int id : ArenaState::Of(player).defence) {
    // Athletes who can no longer be found are left out, so the result may be shorter than the
    // saved line-up.
    if (const auto athlete = FindAthlete(player, id)) athletes.push_back(*athlete);
  }
  return athletes;
}

int GetPower(const std::vector<AthleteInfo>& athletes) {
  int power = 0;
  for (const AthleteInfo& athlete : athletes) power += athlete.athletebasicinfo().combatpower();
  return power;
}

int GetArenaMap(Player& player) {
  const int map = ArenaState::Of(player).map;
  // Until MoveArenaMap has chosen a map, the value is 0 and the first map of the rules applies, so
  // that list must not be empty.
  return map ? map : ArenaRules::Get().maps.front();
}

void MoveArenaMap(Player& player) {
  const std::vector<int>& maps = ArenaRules::Get().maps;
  // Nothing excludes the current map, so the same one can come up again.
  const int next = player.GetWorld().random.Range(0, static_cast<int>(maps.size()));
  ArenaState::Of(player).map = maps[next];
}

}  // namespace racer::server
