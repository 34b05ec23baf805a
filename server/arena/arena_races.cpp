/*
 * Runs arena races from the request to the settlement and keeps the players' reports of them.
 * StartRace checks and charges the attacker and hands a RoomPlan to the battles; PayArenaRace or
 * LoseArenaRace later settles that room, rebuilding both sides from the plan's entrants with
 * FindFight. Both finish in EndRace, which updates the defender before it reports to the attacker.
 * Attacks by scripted players use no room: CatchUpAttacks decides when they are due, and
 * AttackPlayer simulates the whole race at once and applies it only to the defender through
 * NotifyDefender.
 */
#include "server/arena/arena_races.h"

#include <algorithm>
#include <boost/json.hpp>
#include <deque>

#include "proto/message_json.h"
#include "server/arena/arena.h"
#include "server/arena/arena_rivals.h"
#include "server/arena/arena_rules.h"
#include "server/athletes.h"
#include "server/battle/battles.h"
#include "server/battle/lineup.h"
#include "server/battle/match_requests.h"
#include "server/battle/outcome.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/progression/modules.h"
#include "server/route.h"
#include "server/world.h"

namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

constexpr int AttackLog = 1, DefenceLog = 2;

const ArenaRules::Score& GetScoreRules() { return ArenaRules::Get().score; }

// The result of a race between two lineups.
struct Fight {
  Player& attacker;
  Player* defender;  // null if the account was deleted during the race
  int attackPower = 0, defencePower = 0;
  bool hasWon = false;  // whether the attacker has won
  bool isGivenUp = false;
  // Forms the report's id together with the attacker's id, so both players' reports of one race
  // share an id. Simulated attacks pass the time at which they were due instead of the current
  // time.
  std::int64_t time = Timers::Now();
};

// Changes the player's arena score, but never to less than 0. Returns the actual change.
int ChangeScore(Player& player, std::int64_t change) {
  // With a balance of 30, a change of -50 becomes -30, and that is also what the caller gets back
  // to show in reports and results.
  change = std::max(change, -GetBalance(player, ResType::ArenaScore));
  Rewards changes;
  AddReward(changes, ResType::ArenaScore, change);
  if (!changes.empty()) ChangeBalances(player, changes);
  return static_cast<int>(change);
}

// Returns the player's reports of arena races, the newest first. Each is stored as a BattleLogInfo.
json::array& GetReports(Player& player) {
  GetArena(player);
  json::value& reports = player.GetStoredState("arena")["reports"];
  // A missing key starts as null and becomes an empty array here. The result is a reference, so
  // Report edits the stored list directly.
  return reports.is_array() ? reports.get_array() : reports.emplace_array();
}

// Stores and pushes the player's report of a race. Scripted players get no reports, and there is no
// report about a deleted account.
void Report(Player& player, const Fight& fight, int scoreChange) {
  if (player.IsScripted() || !fight.defender) return;
  const bool isAttacker = &player == &fight.attacker;
  Player& other = isAttacker ? *fight.defender : fight.attacker;
  BattleLogInfo log;
  log.set_logtype(isAttacker ? AttackLog : DefenceLog);
  log.set_id(fmt::format("{}-{}", fight.attacker.GetUserId(), fight.time));
  log.set_attackid(fight.attacker.GetUserId());
  *log.mutable_otherinfo() = GetUserInfo(other);
  // The result is seen from the side of the player who gets the report: a defender has won exactly
  // when the attacker has not, so equal values mean 1.
  log.set_result(isAttacker == fight.hasWon ? 1 : 0);
  log.set_scorechange(scoreChange);
  log.set_curselfscore(static_cast<int>(GetBalance(player, ResType::ArenaScore)));
  log.set_curotherscore(static_cast<int>(GetBalance(other, ResType::ArenaScore)));
  log.set_ts(fight.time);
  log.set_issurrender(fight.isGivenUp);
  log.mutable_atkteaminfo()->set_teampower(fight.attackPower);
  log.mutable_defteaminfo()->set_teampower(fight.defencePower);
  json::array& reports = GetReports(player);
  reports.insert(reports.begin(), json::parse(ToJson(log)));
  // Reports are added one at a time, so dropping the last one, which is the oldest, keeps a list
  // within the limit.
  if (std::ssize(reports) > ArenaRules::Get().reports) reports.pop_back();
  player.Push(Events::ArenaBattleLogChangeSync, log);
}

// Sends the whole list, at login and on request. A single new report goes out from Report.
void PushReports(Player& player) {
  BattleLogSync sync;
  sync.set_limit(ArenaRules::Get().reports);
  for (const json::value& report : GetReports(player))
    FromStoredJson(json::serialize(report), *sync.add_battleloglist());
  player.Push(Events::ArenaBattleLogSync, sync);
}
const Route pull(Events::ArenaPullBattleLog, &PushReports);

// Applies the race to the defender only. The score and the map have to change before UpdateOffers,
// because that sends both of them to the connected players who have this defender on offer.
void NotifyDefender(const Fight& fight) {
  if (!fight.defender) return;
  Player& defender = *fight.defender;
  const ArenaRules::Score& rules = GetScoreRules();
  // hasWon is the attacker's result, so true means a loss here. The defender's change is a fixed
  // number, whereas the attacker's depends on the difference between the scores.
  const int change = ChangeScore(defender, fight.hasWon ? rules.defenceLoss : rules.defenceWin);
  MoveArenaMap(defender);
  UpdateOffers(defender);
  ArenaDefFinishChange sync;
  sync.set_score(static_cast<int>(GetBalance(defender, ResType::ArenaScore)));
  sync.set_matchmapid(GetArenaMap(defender));
  defender.Push(Events::ArenaDefenseSync, sync);
  Report(defender, fight, change);
}

// Team 1 is the attacking side and team 2 the defending side for all callers. AttackPlayer relies
// on this when it counts the points.
std::vector<Entrant> MakeLineUp(Player& player, const std::vector<int>& athleteIds, int team) {
  std::vector<Entrant> lineUp;
  for (const int id : athleteIds) {
    lineUp.push_back(MakePlayerEntrant(player, id));
    lineUp.back().hasPlayer = false;  // all run without a player's input
    lineUp.back().teamId = team;
  }
  return lineUp;
}

std::vector<int> GetIds(const std::vector<AthleteInfo>& athletes) {
  std::vector<int> ids;
  for (const AthleteInfo& athlete : athletes) ids.push_back(athlete.id());
  return ids;
}

// Alternates the athletes of both sides.
std::vector<Entrant> Mix(const std::vector<Entrant>& attack, const std::vector<Entrant>& defence) {
  std::vector<Entrant> field;
  // Three attackers and two defenders give a1, d1, a2, d2, a3: the longer side continues alone.
  for (std::size_t i = 0; i < std::max(attack.size(), defence.size()); ++i) {
    if (i < attack.size()) field.push_back(attack[i]);
    if (i < defence.size()) field.push_back(defence[i]);
  }
  return field;
}

void StartRace(Player& player, const ArenaBattleStartReq& request) {
  constexpr auto Event = Events::ArenaBattleStart;
  const std::vector<int> ids(request.athleteids().begin(), request.athleteids().end());
  // An id that is not on offer and a deleted account both give null here, and both are refused
  // below.
  Player* rival = IsOnOffer(player, request.userid())
                      ? player.GetWorld().players.Find(request.userid())
                      : nullptr;
  if (Timers::Now() >= ArenaSeason::GetCurrent().registerEnd)
    return player.Refuse(Event, NotAllowed);
  const bool isOpen = IsModuleOpen(player, net::ModuleType::Arena);
  Rewards costs;
  AddRewards(costs, GetArenaTable().BattleCost);
  // The payment comes after all the other checks, so a race that fails one of them is not charged.
  auto paid = rival && isOpen && IsLineUp(player, ids)
                  ? PayForRace(player, request.selectitems(), std::move(costs))
                  : std::nullopt;
  if (!paid) return player.Refuse(Event, NotPossible);
  // Stored only once the race is paid for, so a refused request leaves the previous lineup in
  // place.
  GetArena(player).attack = ids;

  RoomPlan plan;
  plan.type = net::CompetitionType::Arena;
  plan.roomRule = MakeRoomRule(plan.type);
  plan.mapId = GetArenaMap(*rival);
  // Fixes the rival's score at the start. The settlement compares this number with the attacker's
  // score, so races that the rival finishes in the meantime do not alter what the attacker wins or
  // loses.
  plan.opponentScore = static_cast<int>(GetBalance(*rival, ResType::ArenaScore));
  plan.paid.assign(paid->begin(), paid->end());
  // The items must be set before Mix, which copies the entrants into the plan. The defending side
  // gets none of them.
  std::vector<Entrant> attack = MakeLineUp(player, ids, 1);
  for (Entrant& entrant : attack)
    entrant.selectItems = {request.selectitems().begin(), request.selectitems().end()};
  plan.entrants = Mix(attack, MakeLineUp(*rival, GetIds(GetArenaDefence(*rival)), 2));
  player.GetWorld().battles->Match(player, std::move(plan));
}
const Route start(Events::ArenaBattleStart, &StartRace);

// Sums the ratings of each side from the entrants, with index 0 for the player and 1 for the
// rival. The rival's power is counted even if the account is gone. hasWon and isGivenUp stay false
// until the caller sets them.
Fight FindFight(Player& player, const BattleRoom& room) {
  int powers[2] = {0, 0};
  Player* rival = nullptr;
  for (const Entrant& entrant : room.plan.entrants) {
    const bool isOwn = entrant.userId == player.GetUserId();
    powers[!isOwn] += entrant.athlete.athletebasicinfo().combatpower();
    if (!isOwn) rival = player.GetWorld().players.Find(entrant.userId);
  }
  return {player, rival, powers[0], powers[1]};
}

// The rows have to be in ascending order of diffFrom, because a later match replaces an earlier
// one. With rows from -100, 0 and 100, a difference of 50 takes the row from 0, and a difference
// of -150 matches none and gives 0.
int FindChange(const std::vector<ArenaRules::Change>& rows, std::int64_t difference) {
  int change = 0;
  for (const ArenaRules::Change& row : rows) {
    if (row.diffFrom <= difference) change = row.change;
  }
  return change;
}

// Multiplies the whole streak, not just the wins beyond `from`. With from 3, perWin 2 and max 10,
// a streak of 2 earns 0, a streak of 3 earns 6, and 5 or more earn 10.
int GetStreakBonus(int streak) {
  const ArenaRules::StreakBonus& rule = GetScoreRules().streakBonus;
  return streak < rule.from ? 0 : std::min(rule.max, streak * rule.perWin);
}

void AddRewardsOfRace(Player& player, const BattleRoom& room, bool hasWon,
                      CommonFinishResp& finish) {
  const ArenaRules::RewardPercent& rule = ArenaRules::Get().rewardPercent;
  const int percent = hasWon ? rule.won : rule.lost;
  // The stage follows from the player's trophies, not from the arena score. Stages count from 1,
  // hence the index stage - 1 below. The percentage rounds down: 50 percent of 15 items are 7.
  const int stage = FindStage(GetBalance(player, ResType::Trophy)).Stage;
  for (const core::RewardData& base : RaceTables::Get().pvp.PvpReward.at(stage - 1).BasicRwd)
    AddSource(finish, room, "rwd_rank", base.ItemId, base.ItemCnt * percent / 100);
}

// Updates both players after a race. Also offers the attacker new rivals, because the attacker's
// score has changed.
void EndRace(Player& player, const Fight& fight, int scoreChange) {
  GetArena(player).hasRaced = true;
  // Must come before the attacker's report, which shows the defender's score after the race. The
  // attacker's own score has already been changed by the caller.
  NotifyDefender(fight);
  Report(player, fight, scoreChange);
  PushArena(player);
  OfferRivals(player);
}

}  // namespace

// The order of the steps matters: the winner decides the streak, the new streak decides the bonus,
// and the score has to be final before EndRace puts it into the reports and chooses new rivals by
// it.
void PayArenaRace(Player& player, const Outcome& outcome) {
  Fight fight = FindFight(player, outcome.room);
  const bool isDraw = outcome.ownPoints == outcome.otherPoints;
  // With equal points, the attacker wins only with rank 1.
  fight.hasWon = isDraw ? outcome.GetRank() == 1 : outcome.ownPoints > outcome.otherPoints;
  int& streak = GetArena(player).streak;
  streak = fight.hasWon ? streak + 1 : 0;

  ArenaFinishResp result;
  CommonFinishResp& finish = *result.mutable_pvpfinish();
  outcome.Fill(finish);
  finish.set_isnewrecord(KeepRecord(player, outcome, *finish.mutable_bestrecord()));
  AddRewardsOfRace(player, outcome.room, fight.hasWon, finish);
  ChangeBalances(player, finish.changes());

  // Read before ChangeScore, because both the score difference and the result need the score from
  // before this race.
  const std::int64_t before = GetBalance(player, ResType::ArenaScore);
  const int basic = FindChange(fight.hasWon ? GetScoreRules().win : GetScoreRules().loss,
                               outcome.room.plan.opponentScore - before);
  const int bonus = GetStreakBonus(streak), change = ChangeScore(player, basic + bonus);
  // Adds only the reasons for the change of the score, not the change itself, because the screen
  // shows the score separately from the rewards.
  CommonFinishResp sources;
  // Uses change - bonus rather than basic, so that the two reasons add up to the real change. With
  // a score of 5, a basic change of -20 and no bonus, the player loses 5, and the screen shows -5.
  AddSource(sources, outcome.room, fight.hasWon ? "rwd_arena_win" : "rwd_rank", ResType::ArenaScore,
            change - bonus);
  AddSource(sources, outcome.room, "rwd_streak", ResType::ArenaScore, bonus);
  finish.mutable_finishrwdsource()->MergeFrom(sources.finishrwdsource());

  result.set_scorechange(change);
  result.set_beforescore(static_cast<int>(before));
  result.set_afterscore(static_cast<int>(before + change));
  result.set_winstate(fight.hasWon ? 1 : 0);
  result.set_streakwincnt(streak);
  for (const Entrant& entrant : outcome.room.plan.entrants) {
    if (entrant.userId == player.GetUserId()) result.add_athleteids(entrant.athlete.id());
  }
  PushResult(player, Events::ArenaFinishResp, result);
  EndRace(player, fight, change);
}

// Leaves hasWon false, so the defender gets the change for a successful defense. The player gets
// no rewards and no ArenaFinishResp. ChangeScore is an argument of EndRace and therefore runs
// before it, so the reports show the reduced score.
void LoseArenaRace(Player& player, const BattleRoom& room) {
  Fight fight = FindFight(player, room);
  fight.isGivenUp = true;
  GetArena(player).streak = 0;
  const std::int64_t difference = room.plan.opponentScore - GetBalance(player, ResType::ArenaScore);
  EndRace(player, fight, ChangeScore(player, FindChange(GetScoreRules().loss, difference)));
}

// Scripted players attack the player's defense, even while the player is away.
namespace {

void AttackPlayer(Player& player, std::int64_t time) {
  const std::int64_t score = GetBalance(player, ResType::ArenaScore);
  const std::int64_t reach = ArenaRules::Get().attacks.maxScoreDifference;
  Player* rival = FindArenaRival(player, score - reach, score + reach);
  // The search does not look for scripted players in particular. If it finds another kind of
  // player, this attack is dropped without a race or a report.
  if (!rival || !rival->IsScripted()) return;
  const auto attack = GetArenaDefence(*rival), defence = GetArenaDefence(player);
  RaceSimulation race(
      RaceTables::Get().GetMap(GetArenaMap(player)),
      Mix(MakeLineUp(*rival, GetIds(attack), 1), MakeLineUp(player, GetIds(defence), 2)),
      player.GetWorld().random.Range(1, 1 << 30));
  race.pointsByRank = GetPointsByRank(net::CompetitionType::Arena);
  while (!race.IsOver()) race.Step();
  // Counts the attacker's points as positive and the defender's as negative, so a sum above 0 is a
  // win for the attacker and a tie goes to the defender.
  int points = 0;
  for (const auto& finish : race.GetFinishes()) {
    const bool isAttacker = race.FindRunner(finish.entitynumber())->entrant.teamId == 1;
    points += isAttacker ? finish.relayscore() : -finish.relayscore();
  }
  NotifyDefender({*rival, &player, GetPower(attack), GetPower(defence), points > 0, false, time});
}

// Hours of 2 and 5 give 120 to 299 minutes, since Range excludes its upper end. The shortest time
// has to be above 0, or the loop in CatchUpAttacks might not end.
std::int64_t ChooseNextAttack(Player& player, std::int64_t after) {
  const std::vector<int>& hours = ArenaRules::Get().attacks.everyHours;
  return after + Minute * player.GetWorld().random.Range(hours.at(0) * 60, hours.at(1) * 60);
}

// Simulates the attacks that are due. After a long absence, simulates only the latest few.
void CatchUpAttacks(Player& player) {
  if (GetArenaDefence(player).empty()) return;
  const std::int64_t now = Timers::Now();
  std::int64_t& next = GetArena(player).nextAttack;
  // 0 means that no attack was planned yet. The first one is placed in the future, so a new
  // defense is not attacked at once.
  if (next == 0) next = ChooseNextAttack(player, now);
  std::deque<std::int64_t> times;
  // `next` refers to the stored state and ends up later than now, so the next call does not repeat
  // these attacks. With a maximum of 3, due times 1 to 5 leave 3, 4 and 5.
  for (; next <= now; next = ChooseNextAttack(player, next)) {
    times.push_back(next);
    if (std::ssize(times) > ArenaRules::Get().attacks.maxWhileAway) times.pop_front();
  }
  // Runs the oldest attack first, because Report puts each new report at the front of the list.
  for (const std::int64_t time : times) AttackPlayer(player, time);
}

// The attacks come first, so that the pushed list already contains their reports.
const LoginStep login(
    3, +[](Player& player) {
      CatchUpAttacks(player);
      PushReports(player);
    });
const StartStep attacks(+[](World& world) { world.players.Every(30, &CatchUpAttacks); });

}  // namespace

}  // namespace racer::server
