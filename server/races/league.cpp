#include "server/races/league.h"

#include <algorithm>

#include "engine/base/find_value.h"
#include "proto/pvp.pb.h"
#include "server/gifts/draws.h"
#include "server/items.h"
#include "server/period.h"
#include "server/player_state.h"
#include "server/rank_page.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/table.h"
#include "server/world.h"

// The star league: a weekly ranking by stars, with prizes by rank.
namespace racer::server {

using namespace server_api_params;

namespace {

struct LeagueRules {
  struct Rivals {
    double maxRaces = 0, minRaces = 0;  // per day
    int starsPerRace = 0;
    BOOST_DESCRIBE_CLASS(Rivals, (), (maxRaces, minRaces, starsPerRace), (), ())
  };
  struct Interval {
    int start = 0, end = 0;  // ranks; `end` is exclusive, or -1 for no limit
    BOOST_DESCRIBE_CLASS(Interval, (), (start, end), (), ())
  };
  struct Prize {
    Interval interval;
    std::vector<core::RewardData> rwds;
    BOOST_DESCRIBE_CLASS(Prize, (), (interval, rwds), (), ())
  };
  std::int64_t seconds = 0, breakSeconds = 0;
  std::vector<int> starsByRank;
  Rivals rivals;
  std::vector<Prize> rewards;
  BOOST_DESCRIBE_CLASS(LeagueRules, (), (seconds, breakSeconds, starsByRank, rivals, rewards), (),
                       ())

  static const LeagueRules& Get() { return GetServerRules<LeagueRules, "league.json">(); }
};

// Weeks of the league have ids from 1.
Period GetWeek(std::int64_t id) { return Period::Get(id - 1, LeagueRules::Get().seconds); }
std::int64_t GetWeekId() { return Period::GetCurrent(LeagueRules::Get().seconds).number + 1; }
std::int64_t GetLastRace(std::int64_t id) {
  return GetWeek(id).end - LeagueRules::Get().breakSeconds;
}

// Returns the ranking of a week, with the stars that the rivals have won by now.
Ranking& GetRanking(World& world, std::int64_t id) {
  Ranking& ranking = world.GetRanking(fmt::format("league {}", id));
  const LeagueRules::Rivals& rules = LeagueRules::Get().rivals;
  const std::int64_t passed = std::min(Timers::Now(), GetLastRace(id)) - GetWeek(id).start;
  const double days = static_cast<double>(passed) / Day;
  const std::vector<Rival>& rivals = GetRivals();
  for (const Rival& rival : rivals) {
    const std::string& userId = rival.user.userid();
    // Each week, other rivals race most often.
    const std::size_t place = std::hash<std::string>()(userId + std::to_string(id));
    const double share = static_cast<double>(place % rivals.size()) / (rivals.size() - 1.0);
    const double races =
        days * (rules.minRaces + (rules.maxRaces - rules.minRaces) * share * share);
    ranking.Set(userId, static_cast<std::int64_t>(races) * rules.starsPerRace);
  }
  return ranking;
}

struct LeaguePlace {
  std::int64_t rank = 0, stars = 0;
  BOOST_DESCRIBE_CLASS(LeaguePlace, (), (rank, stars), (), ())
};
struct LeagueState {
  std::int64_t period = 0;            // the current week if the player has won stars in it, else 0
  std::vector<std::int64_t> settled;  // weeks with unclaimed prizes, the oldest first
  std::map<int, LeaguePlace> places;  // for settled weeks whose ranking was deleted
  std::int64_t paid = 0;              // the week whose prize was claimed last
  BOOST_DESCRIBE_CLASS(LeagueState, (), (period, settled, places, paid), (), ())

  std::int64_t GetSettled() const {
    return settled.empty() || settled.front() >= GetWeekId() ? 0 : settled.front();
  }
};

// Settles the last week if it is over. If the clock was set back and a settled week is running
// again, it continues, and its prize is paid only once.
LeagueState& GetLeague(Player& player) {
  LeagueState& league = GetState<LeagueState>(player, "league");
  const std::int64_t week = GetWeekId();
  if (league.period == week) return league;
  const std::int64_t former = std::exchange(league.period, 0);
  if (former != 0 && former != league.paid) league.settled.push_back(former);
  if (std::erase(league.settled, week) > 0) league.period = week;
  std::ranges::sort(league.settled);
  return league;
}

LeaguePlace GetPlace(Player& player, std::int64_t week) {
  const auto& places = GetLeague(player).places;
  if (const auto* const kept = engine::FindValue(places, static_cast<int>(week))) return *kept;
  const Ranking& ranking = GetRanking(player.GetWorld(), week);
  return {static_cast<std::int64_t>(ranking.GetRank(player.GetUserId())),
          ranking.GetScore(player.GetUserId())};
}

// Stores the places of players with an unclaimed prize, before the ranking is deleted.
void KeepPlaces(World& world, std::int64_t week) {
  const Ranking& ranking = GetRanking(world, week);
  for (const Ranking::Row& row : ranking.GetRows(1, ranking.GetCount())) {
    Player* const player = world.players.Find(row.id);
    if (!player || player->IsScripted()) continue;
    LeagueState& league = GetLeague(*player);
    if (std::ranges::count(league.settled, week) > 0)
      league.places[static_cast<int>(week)] = GetPlace(*player, week);
  }
}
const StartStep forgetOld(+[](World& world) {
  world.ForgetRankings("league", [&](std::int64_t week) { KeepPlaces(world, week); });
});

void PushLeague(Player& player) {
  const std::int64_t week = GetWeekId();
  const LeagueState& league = GetLeague(player);
  // If there is an unclaimed prize, sends the place that has won it, not the current place.
  const std::int64_t settled = league.GetSettled();
  const LeaguePlace place = GetPlace(player, settled ? settled : week);
  PvpLeagueSync sync;
  sync.set_nowpid(static_cast<int>(week));
  sync.set_isjoin(league.period != 0 ? 1 : 0);
  sync.set_nowscore(static_cast<int>(place.stars));
  sync.set_selfrank(static_cast<int>(place.rank));
  sync.set_settlementpid(static_cast<int>(settled));
  ActivityTime& times = *sync.mutable_activitytime();
  times.set_start(GetWeek(week).start);
  times.set_registerstart(GetWeek(week).start);
  times.set_end(GetWeek(week).end);
  times.set_registerend(GetLastRace(week));
  for (const LeagueRules::Prize& prize : LeagueRules::Get().rewards) {
    PvpLeagueRankRewards& rewards = *sync.add_rankrwds();
    rewards.mutable_interval()->set_start(prize.interval.start);
    rewards.mutable_interval()->set_end(prize.interval.end);
    AddRewards(*rewards.mutable_rwds(), prize.rwds);
  }
  player.Push(Events::PvpLeagueSync, sync);
}
const LoginStep login(1, &PushLeague);

Rewards MakePrize(int rank) {
  Rewards prize;
  for (const auto& [interval, rewards] : LeagueRules::Get().rewards) {
    if (rank >= interval.start && (rank < interval.end || interval.end == -1))
      AddRewards(prize, rewards);
  }
  return prize;
}

void Claim(Player& player) {
  LeagueState& league = GetLeague(player);
  const std::int64_t settled = league.GetSettled();
  if (settled == 0) return;
  const Rewards prize = MakePrize(static_cast<int>(GetPlace(player, settled).rank));
  league.settled.erase(league.settled.begin());
  league.places.erase(static_cast<int>(settled));
  league.paid = settled;
  if (!prize.empty()) Grant(player, prize, net::ItemChangeType::PvpLeagueType);
  PushLeague(player);
}
const Route claim(Events::PvpLeagueClaim, &Claim);

// Sends the ranking of the current week, or of the week with an unclaimed prize.
const Route rank(
    Events::PvpLeagueRank, +[](Player& player, const PvpRankReq& request) {
      const std::int64_t settled = GetLeague(player).GetSettled();
      const bool isOver = request.sid() != 0 && request.sid() == settled;
      const std::int64_t week = isOver ? settled : GetWeekId();
      PvpRankResp page = MakeRankPage(player, GetRanking(player.GetWorld(), week), request);
      const LeaguePlace own = GetPlace(player, week);
      page.set_selfrank(static_cast<int>(own.rank));
      page.set_selftrophy(static_cast<int>(own.stars));
      player.Push(Events::PvpLeagueRankSync, page);
    });

// Pushes the new week to connected players.
const StartStep watch(+[](World& world) {
  const auto lastWeek = std::make_shared<std::int64_t>(GetWeekId());
  world.timers.Every(10, [&world, lastWeek] {
    const std::int64_t current = GetWeekId();
    if (std::exchange(*lastWeek, current) == current) return;
    for (Player* player : world.players.GetConnected()) PushLeague(*player);
  });
});

}  // namespace

int GetLeagueStars(int rank) {
  return Timers::Now() < GetLastRace(GetWeekId()) ? LeagueRules::Get().starsByRank.at(rank - 1) : 0;
}

void AddLeagueStars(Player& player, std::int64_t stars) {
  const std::int64_t week = GetWeekId();
  GetLeague(player).period = week;
  Ranking& ranking = GetRanking(player.GetWorld(), week);
  ranking.Set(player.GetUserId(), ranking.GetScore(player.GetUserId()) + stars);
  PushLeague(player);
}

}  // namespace racer::server
