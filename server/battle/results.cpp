/*
 * Turns a race that is over into changes to the player's balances, records and career. PayResult
 * is the way in: it charges for what was used during the race, then either settles the loss of a
 * player who has quit, or counts the race for tasks and passes an Outcome to the function that
 * pays for this type of race. The paying functions here gather the rewards in the result message
 * first, then apply its changes to the balances in one call, and push the message after that.
 * RaceState keeps the winning streak, the best pace and the first-race flag from one race to the
 * next.
 */
#include "server/battle/results.h"

#include <algorithm>
#include <cmath>

#include "server/arena/arena_races.h"
#include "server/athletes.h"
#include "server/battle/match_requests.h"
#include "server/battle/outcome.h"
#include "server/battle/race_rules.h"
#include "server/battle/race_state.h"
#include "server/gifts/idle.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/progression/modules.h"
#include "server/progression/tasks.h"
#include "server/races/activity_races.h"
#include "server/races/league.h"
#include "server/route.h"
#include "server/timers.h"

namespace racer::server {

using namespace server_api_params;
using net::CompetitionType;

namespace {

// Returns the change that can really be applied, not just the one in the table. With 405 trophies,
// a floor of 400 and a table value of -20, the result is max(385, 400) - 405 = -5. The rank counts
// from 1, and a rank beyond the row throws in at().
int GetTrophyChange(std::int64_t trophies, int rank) {
  const int stage = FindStage(trophies).Stage;
  const auto& rows = RaceRules::Get().trophyChange.fromStage;
  // Picks the row with the highest starting stage that is not above the player's. With rows for 1,
  // 4 and 10, stage 7 uses row 4. The table needs a row that starts at or below the lowest stage,
  // or there is nothing before upper_bound.
  const int change = std::prev(rows.upper_bound(stage))->second.at(rank - 1);
  // Players never fall to a lower league. Each league has three stages.
  const std::int64_t floor = RaceTables::Get().pvp.StageCfg[(stage - 1) / 3 * 3].Start;
  return static_cast<int>(std::max(trophies + change, floor) - trophies);
}

// Fills in the pace of this race and the player's best pace, in hundredths of a meter per second.
void KeepPace(Player& player, const Outcome& outcome, BattleStatistical& pace) {
  const net::MapData& map = RaceTables::Get().GetMap(outcome.room.plan.mapId);
  int& best = RaceState::Of(player).pace;
  // Meters per millisecond times 1e5 gives hundredths of a meter per second: 100 m in 10,000 ms is
  // 1000, or 10 m/s.
  pace.set_currentpace(
      static_cast<std::int32_t>(std::lround(map.MapLength * 1e5 / outcome.milliseconds)));
  // Must be compared before best is raised on the next line, or no race would ever count as a
  // record.
  pace.set_isnewpacerecord(pace.currentpace() > best);
  best = std::max(best, pace.currentpace());
  pace.set_bestpace(best);
  pace.set_paceiseffect(1);
}

// Fills in the weather on the track, as it was announced to the player.
void SetEnvironment(Player& player, const Outcome& outcome, EnvironmentInfo& environment) {
  const net::MapData& map = RaceTables::Get().GetMap(outcome.room.plan.mapId);
  const std::int64_t now = Timers::Now();
  for (const EnvironmentEffect& window : GetPush(player, Events::EnvironmentSync).effectlist()) {
    // An end time of -1 means that the window never closes. The end itself is already outside the
    // window. If several open windows name this scene, the last one wins; if none does, the
    // environment stays as it was.
    if (now < window.starttime() || (window.endtime() != -1 && now >= window.endtime())) continue;
    for (const EnvironmentInfo& info : window.envinfo()) {
      if (info.scenestype() == static_cast<int>(map.ScenesType)) environment = info;
    }
  }
}

// Reads the trophies from the balance, so it must run after ChangeBalances. The season's maximum
// can only rise here, even when trophies are lost.
void PushTrophies(Player& player) {
  const int now = static_cast<int>(GetBalance(player, ResType::Trophy));
  SyncPvpResp& season = GetPush(player, Events::PvPInfoSync);
  season.set_trophy(now);
  season.set_seasonmaxtrophy(std::max(season.seasonmaxtrophy(), now));
  player.Push(Events::PvPInfoSync, season);
}

// Settles a trophy race that the player has quit. It counts as the last place.
void LosePvp(Player& player, const BattleRoom& room) {
  // Ranks count from 1, so the number of entrants is also the last rank: with six entrants,
  // quitting costs as much as sixth place.
  const int last = static_cast<int>(room.plan.entrants.size());
  Rewards loss;
  AddReward(loss, ResType::Trophy, GetTrophyChange(GetBalance(player, ResType::Trophy), last));
  if (!loss.empty()) ChangeBalances(player, loss);
  PushTrophies(player);
  RaceState::Of(player).streak = 0;
  OfferNextRace(player, room.plan, false);
}

// Adds the rewards for the player's place and league.
void RewardPlace(std::int64_t trophies, const Outcome& outcome, CommonFinishResp& finish) {
  const RaceRules::Reward& rules = RaceRules::Get().reward;
  const int stage = FindStage(trophies).Stage;
  // Whole steps of three stages count, because stage / 3 drops the remainder: stages 6 to 8 all
  // give two steps. Below fromStage there is no bonus.
  const int leaguePercent =
      stage >= rules.league.fromStage ? stage / 3 * rules.league.percentForThreeStages : 0;
  for (const core::RewardData& base : RaceTables::Get().pvp.PvpReward.at(stage - 1).BasicRwd) {
    // Both shares are taken from the base amount, so the bonus for the league does not grow with
    // the bonus for the place.
    AddSource(finish, outcome.room, "rwd_rank", base.ItemId,
              base.ItemCnt * rules.percentByRank[outcome.GetRank() - 1] / 100);
    AddSource(finish, outcome.room, "rwd_league", base.ItemId, base.ItemCnt * leaguePercent / 100);
  }
}

void RewardStreak(int streak, const Outcome& outcome, CommonFinishResp& finish) {
  const auto& rule = RaceRules::Get().reward.streak;
  // The streak already includes this race, because PayPvp raises it first. The reward is paid
  // again for each further win.
  if (streak >= rule.fromWin)
    AddSource(finish, outcome.room, "rwd_streak", rule.reward.ItemId, rule.reward.ItemCnt);
}

// Rewards the player for first or second place in a photo finish.
void RewardPhoto(const Outcome& outcome, CommonFinishResp& finish) {
  const auto& finishes = outcome.room.GetRace().GetFinishes();
  const auto& rule = RaceRules::Get().reward.photo;
  // The finishes are sorted by place, so this is how far the second was behind the winner. It
  // needs at least two finishes. Both runners get the same reward.
  const auto gap = finishes[1].allspeedtime() - finishes[0].allspeedtime();
  if (outcome.GetRank() <= 2 && gap < rule.withinSeconds)
    AddSource(finish, outcome.room, "rwd_photo", rule.reward.ItemId, rule.reward.ItemCnt);
}

void PayPvp(Player& player, const Outcome& outcome) {
  // Read before any balance changes, so that the reward for the place and the trophy change both
  // depend on the stage in which the player raced.
  const std::int64_t trophies = GetBalance(player, ResType::Trophy);
  const int rank = outcome.GetRank();
  PvpFinishResp result;
  CommonFinishResp& finish = *result.mutable_pvpfinish();
  outcome.Fill(finish);
  SetEnvironment(player, outcome, *finish.mutable_envinfo());
  finish.set_isnewrecord(KeepRecord(player, outcome, *finish.mutable_bestrecord()));
  KeepPace(player, outcome, *result.mutable_battlestatistical());

  RaceState& races = RaceState::Of(player);
  ++races.count;
  // Only a win continues the streak, although the first three places are reported as won further
  // down.
  races.streak = rank == 1 ? races.streak + 1 : 0;
  RewardPlace(trophies, outcome, finish);
  RewardStreak(races.streak, outcome, finish);
  RewardPhoto(outcome, finish);
  const int trophyChange = GetTrophyChange(trophies, rank);
  AddSource(finish, outcome.room, "rwd_rank", ResType::Trophy, trophyChange);
  // There are no stars until the player has unlocked the league.
  const int stars = IsModuleOpen(player, net::ModuleType::PvpLeague) ? GetLeagueStars(rank) : 0;
  AddSource(finish, outcome.room, "rwd_rank", ResType::Star, stars);
  result.set_trophychange(trophyChange);
  result.set_winstate(rank <= 3 ? 1 : 0);

  // All sources must have been added by now. PushTrophies reads the new balance, so it has to
  // follow.
  ChangeBalances(player, finish.changes());
  PushTrophies(player);
  if (stars > 0) AddLeagueStars(player, stars);
  UpdateGiftLevel(player);
  PushResult(player, Events::PvPFinish, result);
  OfferNextRace(player, outcome.room.plan, rank == 1);
}

// The first race is rewarded only once, even if it is repeated.
void PayNovice(Player& player, const Outcome& outcome) {
  CommonPveFinishResp result;
  outcome.Fill(result);
  // The exchange sets the flag and returns its old value in one step. A repeated race adds no
  // reward here, but its result is still pushed.
  if (!std::exchange(RaceState::Of(player).firstRace, true))
    AddRewards(*result.mutable_changes(), RaceRules::Get().firstRace.rewards);
  ChangeBalances(player, result.changes());
  PushResult(player, Events::NoviceFinish, result);
}

}  // namespace

// Adds the race to the careers of all athletes that the player has entered.
void KeepCareers(Player& player, const BattleRoom& room) {
  const float length = static_cast<float>(RaceTables::Get().GetMap(room.plan.mapId).MapLength);
  for (const auto& finish : room.GetRace().GetFinishes()) {
    const Entrant& entrant = room.GetRace().FindRunner(finish.entitynumber())->entrant;
    // One player may have entered several athletes, so all finishes are searched and those of
    // others are skipped.
    if (entrant.userId != player.GetUserId()) continue;
    AddToCareer(player, entrant.athlete.id(), finish.rank(),
                static_cast<int>(std::lround(100 * length / finish.allspeedtime())));
  }
}

// The rank decides two tasks, and a win counts for both of them: rank 1 is also within the first
// three. It is a copy, so the arena can override it without changing the outcome.
void CountActions(Player& player, const Outcome& outcome) {
  const BattleRoom& room = outcome.room;
  int rank = outcome.GetRank();
  switch (room.plan.type) {
    case CompetitionType::SinglePvp:
      CountAction(player, TaskAction::race);
      break;
    case CompetitionType::TimingRace:
    case CompetitionType::RelayRace:
      CountAction(player, TaskAction::event);
      break;
    case CompetitionType::Arena:
      CountAction(player, TaskAction::arena);
      if (outcome.ownPoints > outcome.otherPoints) rank = 1;  // won, even if a rival was faster
      break;
    default:
      break;
  }
  if (rank <= 3) CountAction(player, TaskAction::top3);
  if (rank == 1) CountAction(player, TaskAction::win);
  CountAction(player, TaskAction::whistle, room.GetWhistles());
  // Gold whistles are paid for with the entry and not used on the track, so they are counted from
  // the plan. This counts the entries in the list, not the amounts in them.
  const auto whistles = std::ranges::count(
      room.plan.paid, static_cast<int>(ResType::ItemGoldWhistle), &Reward::itemid);
  CountAction(player, TaskAction::item, room.GetUsedItems() + whistles);
}

void PayResult(Player& player, const BattleRoom& room) {
  // Used items are charged before the check for quitting, so leaving a race does not give them
  // back.
  Rewards spending;
  for (const auto& [itemId, count] : room.GetSpending()) AddReward(spending, itemId, count);
  if (!spending.empty()) ChangeBalances(player, spending);
  if (room.HasQuit()) {
    if (room.plan.type == CompetitionType::Arena) LoseArenaRace(player, room);
    if (room.plan.type == CompetitionType::SinglePvp) LosePvp(player, room);
    if (room.plan.type == CompetitionType::RelayRace) LeaveRelay(player, room);
    // Returns before the careers, the tasks and the outcome, so a race that was quit counts for
    // none of them. For types not listed above, quitting costs only the used items.
    return;
  }
  KeepCareers(player, room);
  const Outcome outcome(room);
  CountActions(player, outcome);
  switch (room.plan.type) {
    case CompetitionType::SinglePvp:
      return PayPvp(player, outcome);
    case CompetitionType::TimingRace:
    case CompetitionType::RelayRace:
      return PayActivityRace(player, outcome);
    case CompetitionType::Arena:
      return PayArenaRace(player, outcome);
    default:
      return PayNovice(player, outcome);
  }
}

}  // namespace racer::server
