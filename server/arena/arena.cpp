#include "server/arena/arena.h"

#include <algorithm>
#include <boost/json.hpp>

#include "engine/data/asset_files.h"
#include "engine/data/json.h"
#include "net/config/range.h"
#include "server/athletes.h"
#include "server/items.h"
#include "server/progression/modules.h"
#include "server/route.h"
#include "server/server_data.h"
#include "server/world.h"

namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

constexpr int Attack = 1, Defence = 2, CanClaim = 2;

void AddItems(const std::vector<SettledSeasons::Item>& items, Rewards& rewards) {
  for (const SettledSeasons::Item& item : items) AddReward(rewards, item.itemId, item.itemCnt);
}

// Rewards that nobody has claimed yet wait for the next claim.
void Settle(ArenaState& arena, std::int64_t oldScore, std::int64_t newScore) {
  Rewards rewards;
  if (arena.settled) AddItems(arena.settled->rewards, rewards);
  for (const net::RangeRewardCfg& row : GetArenaTable().ArenaPeriodReward) {
    if (!net::InRange(row, oldScore)) continue;
    AddRewards(rewards, row.BasicRwd);
  }
  arena.settled = {oldScore, newScore};
  for (const Reward& reward : rewards)
    arena.settled->rewards.push_back({reward.itemid(), reward.itemcnt()});
}

// Who did not race in the season gets nothing for it.
void EnterSeason(Player& player, ArenaState& arena) {
  const std::int64_t current = ArenaSeason::GetCurrent().id;
  const std::int64_t last = std::exchange(arena.season, current);
  if (last == 0 || last == current) return;
  const std::int64_t score = GetBalance(player, ResType::ArenaScore);
  const std::int64_t kept =
      score * GetArenaRules().at("season").at("keptPercent").to_number<int>() / 100;
  if (std::exchange(arena.hasRaced, false)) Settle(arena, score, kept);
  arena.streak = 0;
  Rewards change;
  AddReward(change, ResType::ArenaScore, kept - score);
  if (!change.empty()) ChangeBalances(player, change);
}

// While there are enough, the time of the next one does not begin.
void RecoverTickets(Player& player, ArenaState& arena) {
  const json::value& rules = GetArenaRules().at("tickets");
  const auto most = rules.at("most").to_number<std::int64_t>();
  const auto seconds = rules.at("seconds").to_number<std::int64_t>();
  const std::int64_t now = Timers::Now(), left = most - GetBalance(player, ResType::ArenaTicket);
  if (left <= 0 || arena.ticketsFrom == 0) {
    arena.ticketsFrom = now;
    return;
  }
  const std::int64_t count = (now - arena.ticketsFrom) / seconds;
  if (count <= 0) return;
  arena.ticketsFrom += count * seconds;
  Rewards change;
  AddReward(change, ResType::ArenaTicket, std::min(count, left));
  ChangeBalances(player, change);
}

void Describe(Player& player, TicketInfo& tickets) {
  const json::value& rules = GetArenaRules().at("tickets");
  tickets.set_ticketleftcnt(static_cast<int>(GetBalance(player, ResType::ArenaTicket)));
  tickets.set_tickettotalcnt(rules.at("most").to_number<int>());
  tickets.set_goodid(rules.at("goodsId").to_number<int>());
  tickets.set_ticketcalts(ArenaState::Of(player).ticketsFrom);
  tickets.set_perticketts(rules.at("seconds").to_number<std::int64_t>());
}

void AddLayout(Player& player, const std::vector<int>& ids, int type, ArenaSync& sync) {
  if (ids.empty()) return;
  ArenaLayoutInfoEntry& entry = *sync.add_arenalayoutmap();
  entry.set_key(type);
  std::vector<AthleteInfo> athletes;
  for (const int id : ids) {
    const auto athlete = FindAthlete(player, id);
    entry.mutable_value()->add_athletelayout(athlete ? id : -1);
    if (athlete) athletes.push_back(*athlete);
  }
  entry.mutable_value()->set_layoutpower(GetPower(athletes));
}

void SaveLayout(Player& player, const ArenaSaveLayoutReq& request) {
  const std::vector<int> ids(request.athleteids().begin(), request.athleteids().end());
  if (request.layouttype() == Defence && IsModuleOpen(player, net::ModuleType::Arena) &&
      IsLineUp(player, ids)) {
    ArenaState& arena = GetArena(player);
    arena.defence = ids;
    const json::value& hours = GetArenaRules().at("attacks").at("everyHours");
    if (arena.nextAttack == 0)
      arena.nextAttack = Timers::Now() + Hour * hours.at(0).to_number<int>();
  }
  PushArena(player);
}
const Route saveLayout(Events::ArenaSaveLayout, &SaveLayout);

void ClaimReward(Player& player) {
  const auto settled = std::exchange(GetArena(player).settled, std::nullopt);
  if (!settled) return;
  ArenaPeriodFinish finish;
  finish.set_oldscore(static_cast<int>(settled->oldScore));
  finish.set_newscore(static_cast<int>(settled->newScore));
  AddItems(settled->rewards, *finish.mutable_rwds());
  ChangeBalances(player, finish.rwds());
  player.Push(Events::ArenaPeriodFinish, finish);
  PushArena(player);
}
const Route claim(Events::ArenaRewardClaim, &ClaimReward);

// Nothing to do: the arena is up to date, and a push would put its screen back to the start.
const Route enter(
    Events::ModuleEnter, +[](Player&, const ModuleEnterReq&) {});

const LoginStep login(1, &PushArena);

// Seasons end and tickets come back while the player looks on.
const StartStep watch(+[](World& world) {
  world.players.Every(10, [](Player& player) {
    const std::int64_t season = ArenaState::Of(player).season;
    if (season != 0 && season != ArenaSeason::GetCurrent().id) PushArena(player);
  });
});

}  // namespace

const net::ArenaCfgBundle& GetArenaTable() {
  static const net::ArenaCfgBundle table = [] {
    net::ArenaCfgBundle read;
    const char* file = "tables/abArenaCfg_min1540.json";
    engine::ReadJsonOrKeep(engine::ReadAssetFile(file).value_or(""), read, file);
    return read;
  }();
  return table;
}

const json::object& GetArenaRules() { return GetServerData("arena.json"); }

ArenaSeason ArenaSeason::GetCurrent() {
  const json::value& rules = GetArenaRules().at("season");
  const auto seconds = rules.at("seconds").to_number<std::int64_t>();
  const std::int64_t anchor = GetServerData("clock.json").at("anchor").as_int64();
  const std::int64_t number = (Timers::Now() - anchor) / seconds;
  ArenaSeason season{.id = number + 1, .start = anchor + number * seconds};
  season.end = season.start + seconds;
  season.registerEnd = season.end - rules.at("breakSeconds").to_number<std::int64_t>();
  return season;
}

ArenaState& GetArena(Player& player) {
  ArenaState& arena = ArenaState::Of(player);
  if (player.IsScripted()) return arena;  // their scores do not fall, and they need no tickets
  EnterSeason(player, arena);
  RecoverTickets(player, arena);
  return arena;
}

void PushArena(Player& player) {
  const ArenaState& arena = GetArena(player);
  const ArenaSeason season = ArenaSeason::GetCurrent();
  ArenaSync sync;
  sync.set_score(static_cast<int>(GetBalance(player, ResType::ArenaScore)));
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
  std::sort(ids.begin(), ids.end());
  return std::ssize(ids) == GetArenaTable().MaxAnimals &&
         std::adjacent_find(ids.begin(), ids.end()) == ids.end() &&
         std::all_of(ids.begin(), ids.end(),
                     [&](int id) { return FindAthlete(player, id).has_value(); });
}

std::vector<AthleteInfo> GetArenaDefence(Player& player) {
  std::vector<AthleteInfo> athletes;
  for (const int id : ArenaState::Of(player).defence) {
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
  return map ? map : GetArenaRules().at("maps").at(0).to_number<int>();
}

void MoveArenaMap(Player& player) {
  const json::array& maps = GetArenaRules().at("maps").as_array();
  const int next = player.GetWorld().random.Range(0, static_cast<int>(maps.size()));
  ArenaState::Of(player).map = maps[next].to_number<int>();
}

}  // namespace racer::server
