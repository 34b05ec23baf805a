#include "server/races/activity_races.h"

#include <algorithm>
#include <boost/json.hpp>
#include <cmath>

#include "core/kits/collection_kit.h"
#include "engine/base/find_value.h"
#include "proto/activity.pb.h"
#include "server/battle/battles.h"
#include "server/battle/lineup.h"
#include "server/battle/match_requests.h"
#include "server/battle/outcome.h"
#include "server/items.h"
#include "server/mail/mails.h"
#include "server/period.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/races/activity_rules.h"
#include "server/rank_page.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/server_data.h"
#include "server/social/groups.h"
#include "server/world.h"

// The races of timed activities. In time trials, the player's best time of the week counts. In
// relays, the points of several rounds count, each run by a different athlete.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;
using net::CompetitionType;

namespace {

// The two types of races, with their events and rules. MakeScore returns the score of a scripted
// player in the ranking.
struct Trial {
  static constexpr CompetitionType Type = CompetitionType::TimingRace;
  static constexpr const char* Name = "timing";  // for its ranking and state
  static constexpr auto Sync = Events::TimingRaceSync;
  static constexpr auto Match = Events::TimingRaceMatch;
  static constexpr auto RankResult = Events::TimingRaceRankResult;

  static const ActivityRules::Race& GetRules() { return ActivityRules::Get().timing; }
  static auto& GetAll(TimingRaceNewSync& sync) { return *sync.mutable_timingracemap(); }
  static bool IsReached(int time, int wanted) { return time > 0 && time <= wanted; }
  // Returns a negative time, because rankings put the highest score first. The best players just
  // beat the best medal's time, the worst miss every medal.
  static std::int64_t MakeScore(const TimingRaceNewData& trial, double skill, std::size_t luck) {
    const double best = 0.985 * trial.rewardrule().rbegin()->reqvalue();
    const double worst = 1.25 * trial.rewardrule(0).reqvalue();
    return -std::llround(worst + (best - worst) * skill) - static_cast<std::int64_t>(luck % 300);
  }
};
struct Relay {
  static constexpr CompetitionType Type = CompetitionType::RelayRace;
  static constexpr const char* Name = "relay";
  static constexpr auto Sync = Events::RelayRaceSync;
  static constexpr auto Match = Events::RelayRaceMatch;
  static constexpr auto RankResult = Events::RelayRaceRankResult;

  static const ActivityRules::Race& GetRules() { return ActivityRules::Get().relay; }
  static auto& GetAll(RelayRaceNewSync& sync) { return *sync.mutable_relayracemap(); }
  static bool IsReached(int points, int wanted) { return points >= wanted; }
  // No scripted player wins all rounds, so that the player can still be the best.
  static std::int64_t MakeScore(const RelayRaceNewData& relay, double skill, std::size_t luck) {
    const std::vector<int>& points = GetRules().pointsByRank;
    std::int64_t sum = 0;
    for (int round = 0; round < relay.relayracelevelcnt(); ++round) {
      const auto spread = static_cast<double>((luck >> (8 * round)) % 300) / 100;
      const int place = static_cast<int>((1 - skill) * static_cast<double>(points.size()) + spread);
      sum += core::CollectionKit::GetElementSafe(points, std::max(place, round == 0 ? 1 : 0));
    }
    return sum;
  }
};

// Returns null if there is no such activity.
template <class Mode>
auto* FindActivity(Player& player, int id) {
  auto& all = Mode::GetAll(GetPush(player, Mode::Sync));
  const auto found =
      std::ranges::find_if(all, [&](const auto& entry) { return entry.key() == id; });
  return found == all.end() ? nullptr : found->mutable_value();
}

// Creates a new ticket. A request for a race must contain the latest ticket.
template <class Mode, class Activity>
void OfferNextRace(Player& player, Activity& activity) {
  const int ticket = player.GetWorld().random.Range(1, 1 << 30);
  activity.mutable_matchinfo()->set_matchtoken(std::to_string(ticket));
  player.Push(Mode::Sync, GetPush(player, Mode::Sync));
}

// Returns the skill of a scripted player; 1 for the best.
double GetSkill(const ScriptedPlayer& other) {
  const auto most = static_cast<double>(GetScriptedPlayers().front().trophies);
  return std::pow(static_cast<double>(other.trophies) / std::max(most, 1.0), 0.45);
}

template <class Mode, class Activity>
std::string GetRankingName(const Activity& activity) {
  return fmt::format("{} {}", Mode::Name, activity.basicinfo().activityperiodinfo().start());
}

// Returns the ranking of the current week. It starts with a score for each scripted player.
template <class Mode, class Activity>
Ranking& GetRanking(World& world, const Activity& activity) {
  const std::string name = GetRankingName<Mode>(activity);
  Ranking& ranking = world.GetRanking(name);
  if (ranking.GetCount() > 0) return ranking;
  for (const ScriptedPlayer& other : GetScriptedPlayers()) {
    const std::size_t luck = std::hash<std::string>()(other.userId + name);
    ranking.Set(other.userId, Mode::MakeScore(activity, GetSkill(other), luck));
  }
  return ranking;
}

// The latest ranking in which the player has a score. Stored by the activity's name.
struct RankedState {
  std::string ranking;
  std::int64_t end = 0;
  int model = 0;  // of the athlete with the best time
  bool isBest = false, isSettled = false;
  BOOST_DESCRIBE_CLASS(RankedState, (), (ranking, end, model, isBest, isSettled), (), ())
};
using RankedStates = std::map<std::string, RankedState, std::less<>>;
RankedStates& GetRanked(Player& player) { return GetState<RankedStates>(player, "activities"); }

template <class Mode, class Activity>
void SetRanked(Player& player, const Activity& activity, std::int64_t score) {
  GetRanking<Mode>(player.GetWorld(), activity).Set(player.GetUserId(), score);
  RankedState& ranked = GetRanked(player)[Mode::Name];
  const std::string ranking = GetRankingName<Mode>(activity);
  if (ranked.ranking != ranking)
    ranked = {ranking, activity.basicinfo().activityperiodinfo().registerend()};
}

// Returns the model of the athlete with the player's best time.
int GetRunner(Player& player) {
  const auto* const ranked = engine::FindValue(GetRanked(player), Trial::Name);
  if (ranked && ranked->model) return ranked->model;
  const auto& roster = GetPush(player, Events::AthSync).athleteinfo();
  return roster.empty() ? 0 : roster[0].athletebasicinfo().modelid();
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

template <class Mode>
void PushRanking(Player& player, const ActivityRankReq& request) {
  const auto* const activity = FindActivity<Mode>(player, request.activityid());
  if (!activity) return;
  PvpRankReq wanted;
  wanted.set_page(request.page());
  const PvpRankResp page =
      MakeRankPage(player, GetRanking<Mode>(player.GetWorld(), *activity), wanted);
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
  if (Mode::Type == Trial::Type) {
    for (RankUserInfo& row : *answer.mutable_list()) FillTime(player.GetWorld(), row);
    FillTime(player.GetWorld(), own);
  }
  player.Push(Mode::RankResult, answer);
}
const Route trialRank(Events::TimingRaceRank, &PushRanking<Trial>);
const Route relayRank(Events::RelayRaceRank, &PushRanking<Relay>);

// The prize waits this long after the last moment at which races can start, because some may still
// be running.
constexpr std::int64_t LongestRace = 5 * Minute;
// Mails the prize to the best player of a week. If a race ends even later, after a restart of the
// server, there is no second prize.
template <class Mode>
void PayBestOf(Player& player) {
  RankedStates& all = GetRanked(player);
  auto* const ranked = engine::FindValue(all, Mode::Name);
  if (!ranked || Timers::Now() < ranked->end + LongestRace) return;
  if (std::exchange(ranked->isSettled, true)) return;
  const Ranking& ranking = player.GetWorld().GetRanking(ranked->ranking);
  if (!ranked->isBest && ranking.GetRank(player.GetUserId()) != 1) return;
  Rewards prize;
  AddRewards(prize, Mode::GetRules().weeklyPrize);
  SendMail(player, GetServerData<"activities.json", "weeklyPrizeLetter">().as_object(), prize);
}
void PayBest(Player& player) {
  PayBestOf<Trial>(player);
  PayBestOf<Relay>(player);
}
const LoginStep arrive(20, &PayBest);
const StartStep weeks(+[](World& world) { world.players.Every(10, &PayBest); });

// Deletes the rankings of old weeks. Remembers the best player of each week, who may not have
// connected since to receive the prize.
template <class Mode>
void ForgetOldWeeks(World& world) {
  world.ForgetRankings(Mode::Name, [&](std::int64_t start) {
    const std::string name = fmt::format("{} {}", Mode::Name, start);
    const auto first = world.GetRanking(name).GetRows(1, 1);
    Player* const best = first.empty() ? nullptr : world.players.Find(first[0].id);
    if (!best || best->IsScripted()) return;
    auto* const ranked = engine::FindValue(GetRanked(*best), Mode::Name);
    if (ranked && ranked->ranking == name) ranked->isBest = true;
  });
}
const StartStep forgetOld(+[](World& world) {
  ForgetOldWeeks<Trial>(world);
  ForgetOldWeeks<Relay>(world);
});

template <class Activity>
bool IsOpen(const Activity& activity, const std::string& ticket) {
  const ActivityTime& time = activity.basicinfo().activityperiodinfo();
  const std::int64_t now = Timers::Now();
  return activity.basicinfo().lockstate() != 0 && now >= time.registerstart() &&
         now < time.registerend() && activity.matchinfo().matchtoken() == ticket;
}

bool MayRun(const TimingRaceNewData&, int) { return true; }
bool MayRun(const RelayRaceNewData& relay, int athleteId) {
  return std::ranges::count(relay.usedathlete(), athleteId) == 0;
}

// Returns the rivals of a relay's earlier rounds, because a relay has the same rivals in all
// rounds.
std::set<std::string> GetRivals(const TimingRaceNewData&) { return {}; }
std::set<std::string> GetRivals(const RelayRaceNewData& relay) {
  std::set<std::string> rivals;
  for (const RelayRaceRank& row : relay.relayracerank()) rivals.insert(row.userid());
  return rivals;
}

template <class Mode, class Request>
void StartRace(Player& player, const Request& request) {
  const auto* const activity = FindActivity<Mode>(player, request.activityid());
  if (!activity || !IsOpen(*activity, request.matchtoken()))
    return player.Refuse(Mode::Match, NotPossible);
  // If the player has left a round without finishing it, ends that round first, so that it counts.
  player.GetWorld().battles->LeaveAll(player);
  Entrant own = MakePlayerEntrant(player, request.athleteid());
  if (!MayRun(*activity, own.athlete.id())) return player.Refuse(Mode::Match, NotAllowed);
  auto paid = PayForRace(player, request.selectitems());
  if (!paid) return player.Refuse(Mode::Match, NotPossible);
  own.selectItems.assign(request.selectitems().begin(), request.selectitems().end());
  std::vector<int> medals;
  for (const RewardRule& rule : activity->rewardrule()) medals.push_back(rule.reqvalue());
  RoomPlan plan;
  plan.type = Mode::Type;
  plan.activityId = request.activityid();
  plan.roomRule = MakeRoomRule(Mode::Type, medals);
  plan.mapId = activity->matchinfo().mapid();
  plan.paid.assign(paid->begin(), paid->end());
  const std::int64_t trophies = GetBalance(player, ResType::Trophy);
  FillField(plan, std::move(own), trophies, GetRecommendedPower(trophies), GetRivals(*activity));
  player.GetWorld().battles->Match(player, std::move(plan));
}
const Route trial(Trial::Match, &StartRace<Trial, TimingRaceReq>);
const Route relay(Relay::Match, &StartRace<Relay, RelayRaceReq>);

// Lists the medals that the activity's score has won, and adds the rewards for new medals.
template <class Mode, class Activity>
void AwardMedals(Activity& activity, ActivityChangeResp& change, CommonPveFinishResp& finish) {
  const int before = activity.claimcnt();
  int medal = 0;
  for (const RewardRule& rule : activity.rewardrule()) {
    if (++medal > before && !Mode::IsReached(activity.score(), rule.reqvalue())) break;
    change.add_newstarstatus()->set_key(medal);
    if (medal <= before) {
      change.add_oldstarstatus()->set_key(medal);
      continue;
    }
    activity.set_claimcnt(medal);
    for (const Reward& reward : rule.changes())
      AddReward(*finish.mutable_changes(), reward.itemid(), reward.itemcnt());
  }
}

void AddRewardsOfRace(const BattleRoom& room, const std::vector<core::RewardData>& rewards,
                      CommonPveFinishResp& finish) {
  for (const core::RewardData& reward : rewards) {
    AddReward(*finish.mutable_changes(), reward.ItemId,
              GetEarned(room, reward.ItemId, reward.ItemCnt));
  }
}

void PayTrial(Player& player, const Outcome& outcome) {
  TimingRaceFinishResp result;
  CommonPveFinishResp& finish = *result.mutable_commonpvefinishresp();
  ActivityChangeResp& change = *result.mutable_activitychangeresp();
  outcome.Fill(finish);
  KeepRecord(player, outcome, *finish.mutable_bestrecord());
  AddRewardsOfRace(outcome.room, Trial::GetRules().rewards, finish);
  change.set_activityid(outcome.room.plan.activityId);
  if (TimingRaceNewData* const trial = FindActivity<Trial>(player, change.activityid())) {
    change.set_newrecord(trial->score() == 0 || outcome.milliseconds < trial->score());
    if (change.newrecord()) {
      trial->set_score(outcome.milliseconds);
      SetRanked<Trial>(player, *trial, -outcome.milliseconds);
      GetRanked(player)[Trial::Name].model =
          outcome.GetEntrant().athlete.athletebasicinfo().modelid();
    }
    // Shows the best time of this trial, not of all races on the track.
    finish.mutable_bestrecord()->set_mintime(trial->score());
    finish.mutable_bestrecord()->set_modelid(GetRanked(player)[Trial::Name].model);
    AwardMedals<Trial>(*trial, change, finish);
    OfferNextRace<Trial>(player, *trial);
  }
  ChangeBalances(player, finish.changes());
  PushResult(player, Events::TimingRaceFinish, result);
}

// Returns the entrants by place. A player who has quit is last.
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

// Adds the points of a round. Returns the player's total so far.
int AddRound(Player& player, const BattleRoom& room, RelayRaceNewData& relay) {
  auto& standing = *relay.mutable_relayracerank();
  std::vector<RelayRaceRank> rows;
  for (const Entrant* entrant : ListPlaces(room)) {
    const auto before = std::ranges::find(standing, entrant->userId, &RelayRaceRank::userid);
    const int points =
        core::CollectionKit::GetElementSafe(Relay::GetRules().pointsByRank, std::ssize(rows));
    Player* const other = player.GetWorld().players.Find(entrant->userId);
    RelayRaceRank& row = rows.emplace_back();
    row.set_userid(entrant->userId);
    row.set_name(entrant->userName);
    row.set_faceurl(other ? GetUserInfo(*other).faceurl() : "");
    row.set_score(points + (before == standing.end() ? 0 : before->score()));
  }
  std::ranges::stable_sort(rows, std::greater(), &RelayRaceRank::score);
  standing.Assign(rows.begin(), rows.end());
  int own = 0;
  for (int i = 0; i < standing.size(); ++i) {
    standing[i].set_rank(i + 1);
    if (standing[i].userid() == player.GetUserId()) own = standing[i].score();
  }
  return own;
}

int GetOwnAthlete(const BattleRoom& room) {
  const auto own = std::ranges::find(room.plan.entrants, room.plan.userId, &Entrant::userId);
  return own->athlete.id();
}

// Replaces the places in the last round by those in the whole relay, which the result shows.
void ShowFinalPlaces(const RelayRaceNewData& relay, CommonPveFinishResp& finish) {
  for (RankResultEntry& entry : *finish.mutable_allrankresult()) {
    RankResult& result = *entry.mutable_value();
    const auto row =
        std::ranges::find(relay.relayracerank(), result.userid(), &RelayRaceRank::userid);
    if (row != relay.relayracerank().end()) result.set_rank(row->rank());
  }
}

// Counts a round. Ranking and medals change only after the last round.
void CountRound(Player& player, const BattleRoom& room, RelayRaceFinishResp& result) {
  CommonPveFinishResp& finish = *result.mutable_commonpvefinishresp();
  ActivityChangeResp& change = *result.mutable_activitychangeresp();
  change.set_activityid(room.plan.activityId);
  RelayRaceNewData* const relay = FindActivity<Relay>(player, room.plan.activityId);
  if (!relay) return;
  const int points = AddRound(player, room, *relay);
  finish.set_score(points);
  relay->add_usedathlete(GetOwnAthlete(room));
  relay->set_relayracecnt(relay->relayracecnt() + 1);
  if (relay->relayracecnt() >= relay->relayracelevelcnt()) {
    ShowFinalPlaces(*relay, finish);
    relay->set_relayracecnt(0);
    relay->clear_relayracerank();
    relay->clear_usedathlete();
    AddRewardsOfRace(room, Relay::GetRules().rewards, finish);
    change.set_newrecord(points > relay->score());
  }
  if (change.newrecord()) {
    relay->set_score(points);
    SetRanked<Relay>(player, *relay, points);
  }
  AwardMedals<Relay>(*relay, change, finish);
  OfferNextRace<Relay>(player, *relay);
  ChangeBalances(player, finish.changes());
}

void PayRound(Player& player, const Outcome& outcome) {
  RelayRaceFinishResp result;
  CommonPveFinishResp& finish = *result.mutable_commonpvefinishresp();
  outcome.Fill(finish);
  KeepRecord(player, outcome, *finish.mutable_bestrecord());
  CountRound(player, outcome.room, result);
  PushResult(player, Events::RelayRaceFinish, result);
}

}  // namespace

void PayActivityRace(Player& player, const Outcome& outcome) {
  if (outcome.room.plan.type == Trial::Type) {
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
