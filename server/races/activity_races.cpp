#include "server/races/activity_races.h"

#include <algorithm>
#include <boost/json.hpp>
#include <cmath>

#include "core/kits/collection_kit.h"
#include "proto/activity.pb.h"
#include "server/battle/battles.h"
#include "server/battle/lineup.h"
#include "server/battle/match_requests.h"
#include "server/battle/outcome.h"
#include "server/items.h"
#include "server/mail/mails.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/rank_page.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/server_data.h"
#include "server/social/groups.h"
#include "server/world.h"

// The races of timed activities. In time trials the player's best time of the week counts, in
// relays the points of some rounds, each run by another athlete.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;
using net::CompetitionType;

namespace {

struct Mode {
  CompetitionType type;
  const char* name;  // of its rules, ranking and state
  const char *sync, *map;
  const char *match, *rankSync;
};
constexpr Mode Trial{CompetitionType::TimingRace, "timing",
                     "game.timing.race.new.sync", "timingRaceMap",
                     "timing.race.match",         "game.timing.race.rank.sync"},
    Relay{CompetitionType::RelayRace, "relay",
          "game.relay.race.new.sync", "relayRaceMap",
          "relay.race.match",         "game.relay.race.rank.sync"};

const json::object& GetRules(const Mode& mode) {
  return GetServerData("activities.json").at(mode.name).as_object();
}

template <class Json>
std::int64_t GetNumber(const Json& object, std::string_view name) {
  return object.at(name).template to_number<std::int64_t>();
}

// Null when there is no such activity.
json::object* FindActivity(json::value& state, const Mode& mode, int id) {
  json::value* const found = state.at(mode.map).as_object().if_contains(std::to_string(id));
  return found ? &found->as_object() : nullptr;
}

// Each race needs the ticket that was offered last.
void ChangeActivity(Player& player, const Mode& mode, int id,
                    const std::function<void(json::object& activity)>& change) {
  ChangePush(player, mode.sync, [&](json::value& state) {
    json::object* const activity = FindActivity(state, mode, id);
    if (!activity) return;
    change(*activity);
    activity->at("matchInfo").as_object()["matchToken"] =
        std::to_string(player.GetWorld().random.Range(1, 1 << 30));
  });
}

// The ranking of the running week. The scripted players have raced already.

// The better, the nearer to 1.
double GetSkill(const ScriptedPlayer& other) {
  const auto most = static_cast<double>(GetScriptedPlayers().front().trophies);
  return std::pow(static_cast<double>(other.trophies) / std::max(most, 1.0), 0.45);
}

// From somewhat faster than the best medal to far slower than the first one.
std::int64_t MakeTime(const json::object& activity, double skill, std::size_t luck) {
  const json::array& tiers = activity.at("rewardRule").as_array();
  const double best = 0.985 * tiers.back().at("reqValue").to_number<double>();
  const double worst = 1.25 * tiers.front().at("reqValue").to_number<double>();
  return std::llround(worst + (best - worst) * skill) + static_cast<std::int64_t>(luck % 300);
}

// Nobody wins all rounds, so a player still can be the best.
std::int64_t MakePoints(const json::object& activity, double skill, std::size_t luck) {
  const std::vector<int> points = GetPointsByRank(Relay.type);
  std::int64_t sum = 0;
  for (std::int64_t round = 0; round < GetNumber(activity, "relayRaceLevelCnt"); ++round) {
    const auto spread = static_cast<double>((luck >> (8 * round)) % 300) / 100;
    const int place = static_cast<int>((1 - skill) * static_cast<double>(points.size()) + spread);
    sum += core::CollectionKit::GetElementSafe(points, std::max(place, round == 0 ? 1 : 0));
  }
  return sum;
}

std::string GetRankingName(const Mode& mode, const json::object& activity) {
  const json::value& time = activity.at("basicInfo").at("activityPeriodInfo");
  return fmt::format("{} {}", mode.name, GetNumber(time, "start"));
}

// Times stand in it as negative numbers, since the most is the best.
Ranking& GetRanking(World& world, const Mode& mode, const json::object& activity) {
  const std::string name = GetRankingName(mode, activity);
  Ranking& ranking = world.GetRanking(name);
  if (ranking.GetCount() > 0) return ranking;
  for (const ScriptedPlayer& other : GetScriptedPlayers()) {
    const std::size_t luck = std::hash<std::string>()(other.userId + name);
    const double skill = GetSkill(other);
    ranking.Set(other.userId, mode.type == Trial.type ? -MakeTime(activity, skill, luck)
                                                      : MakePoints(activity, skill, luck));
  }
  return ranking;
}

// The ranking in which the player has a place, by the activity's name.
struct RankedState {
  std::string ranking;
  std::int64_t end = 0;
  int model = 0;  // of the athlete that ran his best time
  BOOST_DESCRIBE_CLASS(RankedState, (), (ranking, end, model), (), ())
};
using RankedStates = std::map<std::string, RankedState, std::less<>>;
RankedStates& GetRanked(Player& player) { return GetState<RankedStates>(player, "activities"); }

void SetRanked(Player& player, const Mode& mode, const json::object& activity, std::int64_t score) {
  GetRanking(player.GetWorld(), mode, activity).Set(player.GetUserId(), score);
  const json::value& time = activity.at("basicInfo").at("activityPeriodInfo");
  RankedState& ranked = GetRanked(player)[mode.name];
  ranked.ranking = GetRankingName(mode, activity);
  ranked.end = GetNumber(time, "registerEnd");
}

// The athlete that ran the player's best time.
int GetRunner(Player& player) {
  const auto ranked = GetRanked(player).find(Trial.name);
  if (ranked != GetRanked(player).end() && ranked->second.model) return ranked->second.model;
  const json::value roster = ReadPush(player, "game.athlete.info.sync");
  const json::array& athletes = roster.at("athleteInfo").as_array();
  return athletes.empty()
             ? 0
             : static_cast<int>(GetNumber(athletes.front().at("athleteBasicInfo"), "modelId"));
}

void FillTime(World& world, RankUserInfo& row) {
  row.set_score(-row.score());
  Player* const runner = row.score() > 0 ? world.players.Find(row.userinfo().userid()) : nullptr;
  if (!runner) return;
  UserInfo& user = *row.mutable_userinfo();
  json::object more = user.ext().empty() ? json::object() : json::parse(user.ext()).as_object();
  more["TimeRaceModelId"] = GetRunner(*runner);
  user.set_ext(json::serialize(more));
}

void TellRanking(Player& player, const ActivityRankReq& request, const Mode& mode) {
  json::value state = ReadPush(player, mode.sync);
  const json::object* const activity = FindActivity(state, mode, request.activityid());
  if (!activity) return;
  PvpRankReq wanted;
  wanted.set_page(request.page());
  const PvpRankResp page =
      MakeRankPage(player, GetRanking(player.GetWorld(), mode, *activity), wanted);
  ActivityRankResp answer;
  answer.set_activityid(request.activityid());
  answer.set_page(page.page());
  answer.set_pagecount(page.pagecount());
  *answer.mutable_list() = page.list();
  RankUserInfo& own = *answer.mutable_selfinfo();
  own.set_rank(page.selfrank());
  own.set_score(page.selftrophy());
  *own.mutable_userinfo() = GetUserInfo(player);
  FillClan(player, *own.mutable_userinfo());
  if (mode.type == Trial.type) {
    for (RankUserInfo& row : *answer.mutable_list()) FillTime(player.GetWorld(), row);
    FillTime(player.GetWorld(), own);
  }
  player.Push(mode.rankSync, answer);
}
const Route trialRank(
    Events::TimingRaceRank,
    +[](Player& player, const ActivityRankReq& request) { TellRanking(player, request, Trial); });
const Route relayRank(
    Events::RelayRaceRank,
    +[](Player& player, const ActivityRankReq& request) { TellRanking(player, request, Relay); });

// The best of a week gets a letter once nobody can race any more.
void PayBest(Player& player) {
  RankedStates& all = GetRanked(player);
  for (const Mode* mode : {&Trial, &Relay}) {
    const auto ranked = all.find(mode->name);
    if (ranked == all.end() || Timers::Now() < ranked->second.end) continue;
    const std::string ranking = ranked->second.ranking;
    all.erase(ranked);
    if (player.GetWorld().GetRanking(ranking).GetRank(player.GetUserId()) != 1) continue;
    json::object letter = GetServerData("activities.json").at("bestOfWeek").as_object();
    letter["itemList"] = GetRules(*mode).at("prizeOfBest");
    SendMail(player, letter);
  }
}
const LoginStep arrive(20, &PayBest);
const StartStep weeks(+[](World& world) { world.players.Every(10, &PayBest); });

// The way into a race.

bool IsOpen(const json::object& activity, const std::string& token) {
  const json::value &basic = activity.at("basicInfo"), &time = basic.at("activityPeriodInfo");
  const std::int64_t now = Timers::Now();
  return GetNumber(basic, "lockState") != 0 && now >= GetNumber(time, "registerStart") &&
         now < GetNumber(time, "registerEnd") &&
         activity.at("matchInfo").at("matchToken").as_string() == token;
}

bool HasRun(const json::object& activity, int athleteId) {
  const json::value* const used = activity.if_contains("usedAthlete");
  return used && std::ranges::count(used->as_array(), json::value(athleteId)) > 0;
}

template <class Request>
void StartRace(Player& player, const Request& request, const Mode& mode) {
  json::value state = ReadPush(player, mode.sync);
  const json::object* activity = FindActivity(state, mode, request.activityid());
  if (!activity || !IsOpen(*activity, request.matchtoken()))
    return player.Refuse(mode.match, NotPossible);
  // A round that he has left counts first.
  player.GetWorld().battles->LeaveAll(player);
  state = ReadPush(player, mode.sync);
  activity = FindActivity(state, mode, request.activityid());
  Entrant own = MakePlayerEntrant(player, request.athleteid());
  if (HasRun(*activity, own.athlete.id()) || !PayForRace(player, request.selectitems()))
    return player.Refuse(mode.match, NotPossible);
  own.selectItems.assign(request.selectitems().begin(), request.selectitems().end());
  RoomPlan plan;
  plan.type = mode.type;
  plan.activityId = request.activityid();
  plan.roomRule = MakeRoomRule(mode.type, &state.at(mode.map).at(std::to_string(plan.activityId)));
  plan.mapId = static_cast<int>(GetNumber(activity->at("matchInfo"), "mapId"));
  // A relay has the same rivals in all rounds.
  std::set<std::string> rivals;
  if (const json::value* const standing = activity->if_contains("relayRaceRank")) {
    for (const json::value& row : standing->as_array())
      rivals.emplace(row.at("userId").as_string());
  }
  const std::int64_t trophies = GetBalance(player, ResType::Trophy);
  FillField(plan, std::move(own), trophies, GetRecommendedPower(trophies), 1.1f, rivals);
  player.GetWorld().battles->Match(player, std::move(plan));
}
const Route trial(
    Trial.match,
    +[](Player& player, const TimingRaceReq& request) { StartRace(player, request, Trial); });
const Route relay(
    Relay.match,
    +[](Player& player, const RelayRaceReq& request) { StartRace(player, request, Relay); });

// What a race brings.

// The medals that the activity's score has won, and what the new ones pay.
void AwardMedals(json::object& activity, const Mode& mode, ActivityChangeResp& change,
                 CommonPveFinishResp& finish) {
  const std::int64_t score = GetNumber(activity, "score"), before = GetNumber(activity, "claimCnt");
  std::int64_t medal = 0;
  for (const json::value& tier : activity.at("rewardRule").as_array()) {
    const std::int64_t wanted = GetNumber(tier, "reqValue");
    const bool isReached = mode.type == Trial.type ? score > 0 && score <= wanted : score >= wanted;
    if (++medal > before && !isReached) break;
    change.add_newstarstatus()->set_key(static_cast<int>(medal));
    if (medal <= before) {
      change.add_oldstarstatus()->set_key(static_cast<int>(medal));
      continue;
    }
    activity["claimCnt"] = medal;
    AddRewards(*finish.mutable_changes(), tier.at("changes"));
  }
}

void PayTrial(Player& player, const Outcome& outcome) {
  TimingRaceFinishResp result;
  CommonPveFinishResp& finish = *result.mutable_commonpvefinishresp();
  ActivityChangeResp& change = *result.mutable_activitychangeresp();
  const int id = outcome.room.plan.activityId;
  outcome.Fill(finish);
  KeepRecord(player, outcome, *finish.mutable_bestrecord());
  AddRewards(*finish.mutable_changes(), GetRules(Trial).at("rewards"));
  change.set_activityid(id);
  ChangeActivity(player, Trial, id, [&](json::object& activity) {
    const std::int64_t best = GetNumber(activity, "score");
    change.set_newrecord(best == 0 || outcome.milliseconds < best);
    if (change.newrecord()) {
      activity["score"] = outcome.milliseconds;
      SetRanked(player, Trial, activity, -outcome.milliseconds);
      GetRanked(player)[Trial.name].model =
          outcome.GetEntrant().athlete.athletebasicinfo().modelid();
    }
    AwardMedals(activity, Trial, change, finish);
  });
  ChangeBalances(player, finish.changes());
  TellResult(player, Events::TimingRaceFinish, result);
}

// The places of a round, also of one that its player has left.
std::vector<const Entrant*> ListPlaces(const BattleRoom& room) {
  const auto getKey = [&](const Runner& runner) {
    const bool hasLeft = room.HasQuit() && runner.entrant.userId == room.plan.userId;
    const double seconds = runner.finishSeconds > 0 ? runner.finishSeconds : 1e6 + runner.rank;
    return std::pair(hasLeft, seconds);
  };
  std::vector<const Runner*> runners;
  for (const auto& runner : room.GetRace().GetRunners()) runners.push_back(runner.get());
  std::ranges::sort(runners, {}, [&](const Runner* runner) { return getKey(*runner); });
  std::vector<const Entrant*> places;
  for (const Runner* runner : runners) places.push_back(&runner->entrant);
  return places;
}

// Gives the player's points of all rounds so far.
std::int64_t AddRound(Player& player, const BattleRoom& room, json::array& standing) {
  struct Row {
    const Entrant* entrant;
    std::int64_t score;
  };
  std::vector<Row> rows;
  const std::vector<int> points = GetPointsByRank(Relay.type);
  for (const Entrant* entrant : ListPlaces(room)) {
    const auto before = std::ranges::find_if(standing, [&](const json::value& row) {
      return row.at("userId").as_string() == entrant->userId;
    });
    rows.push_back({entrant, core::CollectionKit::GetElementSafe(points, std::ssize(rows)) +
                                 (before == standing.end() ? 0 : GetNumber(*before, "score"))});
  }
  std::ranges::stable_sort(rows, std::greater(), &Row::score);
  standing.clear();
  std::int64_t own = 0;
  for (const auto& [entrant, score] : rows) {
    Player* const other = player.GetWorld().players.Find(entrant->userId);
    standing.push_back({{"userId", entrant->userId},
                        {"name", entrant->userName},
                        {"faceURL", other ? GetUserInfo(*other).faceurl() : std::string()},
                        {"score", score},
                        {"rank", standing.size() + 1}});
    if (entrant->userId == player.GetUserId()) own = score;
  }
  return own;
}

int GetOwnAthlete(const BattleRoom& room) {
  const auto own = std::ranges::find(room.plan.entrants, room.plan.userId, &Entrant::userId);
  return own->athlete.id();
}

// Only a whole relay counts for ranking and medals.
void CountRound(Player& player, const BattleRoom& room, RelayRaceFinishResp& result) {
  CommonPveFinishResp& finish = *result.mutable_commonpvefinishresp();
  ActivityChangeResp& change = *result.mutable_activitychangeresp();
  change.set_activityid(room.plan.activityId);
  ChangeActivity(player, Relay, room.plan.activityId, [&](json::object& activity) {
    json::array &standing = activity["relayRaceRank"].as_array(),
                &used = activity["usedAthlete"].as_array();
    const std::int64_t points = AddRound(player, room, standing);
    finish.set_score(static_cast<int>(points));
    used.emplace_back(GetOwnAthlete(room));
    const std::int64_t round = GetNumber(activity, "relayRaceCnt") + 1;
    const bool isOver = round >= GetNumber(activity, "relayRaceLevelCnt");
    activity["relayRaceCnt"] = isOver ? 0 : round;
    if (isOver) {
      standing.clear();
      used.clear();
      AddRewards(*finish.mutable_changes(), GetRules(Relay).at("rewards"));
      change.set_newrecord(points > GetNumber(activity, "score"));
    }
    if (change.newrecord()) {
      activity["score"] = points;
      SetRanked(player, Relay, activity, points);
    }
    AwardMedals(activity, Relay, change, finish);
  });
  ChangeBalances(player, finish.changes());
}

void PayRound(Player& player, const Outcome& outcome) {
  RelayRaceFinishResp result;
  CommonPveFinishResp& finish = *result.mutable_commonpvefinishresp();
  outcome.Fill(finish);
  KeepRecord(player, outcome, *finish.mutable_bestrecord());
  CountRound(player, outcome.room, result);
  TellResult(player, Events::RelayRaceFinish, result);
}

}  // namespace

void PayActivityRace(Player& player, const Outcome& outcome) {
  if (outcome.room.plan.type == Trial.type) {
    PayTrial(player, outcome);
  } else {
    PayRound(player, outcome);
  }
}

void LeaveRelay(Player& player, const BattleRoom& room) {
  RelayRaceFinishResp unseen;
  CountRound(player, room, unseen);
}

}  // namespace racer::server
