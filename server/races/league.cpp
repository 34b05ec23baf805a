#include "server/races/league.h"

#include <boost/json.hpp>

#include "proto/pvp.pb.h"
#include "server/gifts/draws.h"
#include "server/items.h"
#include "server/player_state.h"
#include "server/rank_page.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/server_data.h"
#include "server/world.h"

// The star league: a ranking by stars that begins anew each week and pays by rank.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

const json::object& GetRules() { return GetServerData("league.json"); }

struct Period {
  std::int64_t id = 0, start = 0, end = 0, registerEnd = 0;

  static Period Get(std::int64_t id) {
    const auto seconds = GetRules().at("seconds").to_number<std::int64_t>();
    const std::int64_t anchor = GetServerData("clock.json").at("anchor").as_int64();
    Period period{.id = id, .start = anchor + (id - 1) * seconds};
    period.end = period.start + seconds;
    period.registerEnd = period.end - GetRules().at("breakSeconds").to_number<std::int64_t>();
    return period;
  }
  static Period GetCurrent() {
    const auto seconds = GetRules().at("seconds").to_number<std::int64_t>();
    const std::int64_t anchor = GetServerData("clock.json").at("anchor").as_int64();
    return Get((Timers::Now() - anchor) / seconds + 1);
  }
};

// With what the rivals have won up to now, or up to the period's end.
Ranking& GetRanking(World& world, const Period& period) {
  Ranking& ranking = world.GetRanking(fmt::format("league {}", period.id));
  const json::value& rules = GetRules().at("rivals");
  const auto most = rules.at("mostRaces").to_number<double>(),
             least = rules.at("leastRaces").to_number<double>();
  const double days =
      static_cast<double>(std::min(Timers::Now(), period.registerEnd) - period.start) / Day;
  const json::array& rivals = GetServerData("rivals.json").at("list").as_array();
  for (std::size_t i = 0; i < rivals.size(); ++i) {
    const std::string id(rivals[i].at("userInfo").at("userID").as_string());
    // Each period others are eager.
    const std::size_t place = std::hash<std::string>()(id + std::to_string(period.id));
    const double share = static_cast<double>(place % rivals.size()) / (rivals.size() - 1.0);
    const double races = days * (least + (most - least) * share * share);
    ranking.Set(id, static_cast<std::int64_t>(races) * rules.at("starsOfRace").as_int64());
  }
  return ranking;
}

struct LeagueState {
  std::int64_t period = 0;            // in which he wins stars; 0 before the first ones
  std::vector<std::int64_t> settled;  // whose prizes wait, the oldest first
  BOOST_DESCRIBE_CLASS(LeagueState, (), (period, settled), (), ())

  std::int64_t GetSettled() const { return settled.empty() ? 0 : settled.front(); }
};

LeagueState& GetLeague(Player& player, const Period& current) {
  LeagueState& league = GetState<LeagueState>(player, "league");
  if (league.period != 0 && league.period != current.id)
    league.settled.push_back(std::exchange(league.period, 0));
  return league;
}

void PushLeague(Player& player) {
  const Period current = Period::GetCurrent();
  const LeagueState& league = GetLeague(player, current);
  const Ranking& ranking = GetRanking(player.GetWorld(), current);
  PvpLeagueSync sync;
  sync.set_nowpid(static_cast<int>(current.id));
  sync.set_isjoin(league.period != 0 ? 1 : 0);
  sync.set_nowscore(static_cast<int>(ranking.GetScore(player.GetUserId())));
  sync.set_selfrank(static_cast<int>(ranking.GetRank(player.GetUserId())));
  sync.set_settlementpid(static_cast<int>(league.GetSettled()));
  ActivityTime& times = *sync.mutable_activitytime();
  times.set_start(current.start);
  times.set_registerstart(current.start);
  times.set_end(current.end);
  times.set_registerend(current.registerEnd);
  for (const json::value& row : GetRules().at("rewards").as_array()) {
    PvpLeagueRankRewards& rewards = *sync.add_rankrwds();
    rewards.mutable_interval()->set_start(row.at("interval").at("start").to_number<int>());
    rewards.mutable_interval()->set_end(row.at("interval").at("end").to_number<int>());
    AddRewards(*rewards.mutable_rwds(), row.at("rwds"));
  }
  player.Push(Events::PvpLeagueSync, sync);
}
const LoginStep login(1, &PushLeague);

const json::value* FindPrize(std::int64_t rank) {
  for (const json::value& row : GetRules().at("rewards").as_array()) {
    const auto start = row.at("interval").at("start").to_number<std::int64_t>(),
               end = row.at("interval").at("end").to_number<std::int64_t>();
    if (rank >= start && (rank < end || end == -1)) return &row.at("rwds");
  }
  return nullptr;
}

void Claim(Player& player) {
  LeagueState& league = GetLeague(player, Period::GetCurrent());
  const std::int64_t settled = league.GetSettled();
  if (settled == 0) return;
  league.settled.erase(league.settled.begin());
  const auto rank = static_cast<std::int64_t>(
      GetRanking(player.GetWorld(), Period::Get(settled)).GetRank(player.GetUserId()));
  Rewards prize;
  if (const json::value* rewards = FindPrize(rank)) AddRewards(prize, *rewards);
  for (Reward& reward : prize) {
    const int item = reward.itemid();
    if (IsOneOfAKind(item) && GetBalance(player, item) > 0) reward = GetSubstitute(item);
  }
  if (!prize.empty()) Grant(player, prize, net::ItemChangeType::PvpLeagueType);
  PushLeague(player);
}
const Route claim(Events::PvpLeagueClaim, &Claim);

// Of the running period, or of the one whose prize waits.
const Route rank(
    Events::PvpLeagueRank, +[](Player& player, const PvpRankReq& request) {
      const Period current = Period::GetCurrent();
      const std::int64_t settled = GetLeague(player, current).GetSettled();
      const Period period =
          request.sid() != 0 && request.sid() == settled ? Period::Get(settled) : current;
      player.Push(Events::PvpLeagueRankSync,
                  MakeRankPage(player, GetRanking(player.GetWorld(), period), request));
    });

// Who looks on when a period ends hears of the next one.
const StartStep watch(+[](World& world) {
  const auto told = std::make_shared<std::int64_t>(Period::GetCurrent().id);
  world.timers.Every(10, [&world, told] {
    const std::int64_t current = Period::GetCurrent().id;
    if (std::exchange(*told, current) == current) return;
    for (Player* player : world.players.GetConnected()) PushLeague(*player);
  });
});

}  // namespace

int GetLeagueStars(int rank) { return GetRules().at("starsByRank").at(rank - 1).to_number<int>(); }

void AddLeagueStars(Player& player, std::int64_t stars) {
  const Period current = Period::GetCurrent();
  if (Timers::Now() >= current.registerEnd) return;
  GetLeague(player, current).period = current.id;
  Ranking& ranking = GetRanking(player.GetWorld(), current);
  ranking.Set(player.GetUserId(), ranking.GetScore(player.GetUserId()) + stars);
  PushLeague(player);
}

}  // namespace racer::server
