/*
 * Keeps each player's copy of three timed activities in step with the current period. At login,
 * and every 3 seconds while the player is connected, FollowAll sends each activity through Follow,
 * which compares the stored push with a freshly built one. A different start time replaces the
 * stored data, and ChooseTrack fills in the week's track first. The GetActivity and GetPlan
 * overloads hide the different message layouts, so that one template serves all three.
 */
#include "net/config/player_records.h"
#include "proto/activity.pb.h"
#include "server/battle/battle_rules.h"
#include "server/battle/lineup.h"
#include "server/items.h"
#include "server/period.h"
#include "server/player_data.h"
#include "server/progression/modules.h"
#include "server/races/activity_rules.h"
#include "server/route.h"
#include "server/world.h"

// Starts and ends the timed activities. Each period starts from scratch, and its races have another
// track. The activities themselves are in races/activity_races.cpp and home/beat_run.cpp.
namespace racer::server {

using namespace server_api_params;

namespace {

TimingRaceNewData& GetActivity(TimingRaceNewSync& sync) {
  return *sync.mutable_timingracemap(0)->mutable_value();
}
RelayRaceNewData& GetActivity(RelayRaceNewSync& sync) {
  return *sync.mutable_relayracemap(0)->mutable_value();
}
BeatRunSync& GetActivity(BeatRunSync& sync) { return sync; }

const ActivityRules::Plan& GetPlan(const ActivityRules::Week& week, const TimingRaceNewData&) {
  return week.timing;
}
const ActivityRules::Plan& GetPlan(const ActivityRules::Week& week, const RelayRaceNewData&) {
  return week.relay;
}

// Sets the track of the current week, and the medals that fit it.
template <class Activity>
void ChooseTrack(Player& player, Activity& activity) {
  // The rotation must not be empty, because the period number is taken modulo its size. With 3
  // weeks, period 7 uses index 7 % 3 = 1, the second plan.
  const auto& weeks = ActivityRules::Get().rotation;
  const ActivityRules::Plan& plan =
      GetPlan(weeks[Period::GetCurrent(Week).number % weeks.size()], activity);
  // A plan without medals keeps the reward rules that the activity already has. Otherwise they are
  // cleared first, as the loop only appends.
  if (!plan.rewardRule.empty()) activity.clear_rewardrule();
  for (const ActivityRules::Medal& medal : plan.rewardRule) {
    RewardRule& rule = *activity.add_rewardrule();
    rule.set_reqvalue(medal.reqValue);
    rule.set_level(medal.level);
    AddRewards(*rule.mutable_changes(), medal.changes);
  }
  ScenesMapMatch& match = *activity.mutable_matchinfo();
  match.set_mapid(plan.mapId);
  match.set_scenesid(RaceTables::Get().GetMap(plan.mapId).ScenesId);
  match.set_titlekey(fmt::format("map_name_{}", plan.mapId));
  match.set_recommendpower(
      static_cast<int>(GetRecommendedPower(GetBalance(player, ResType::Trophy))));
}
// This activity has no plan in the rotation. Overload resolution prefers this function to the
// template, so Follow can call ChooseTrack for every activity.
void ChooseTrack(Player&, BeatRunSync&) {}

bool IsOpen(Player& player, const Condition& condition) {
  return IsConditionMet(player, {static_cast<net::ConditionType>(condition.key()), condition.val(),
                                 static_cast<net::CndOperatorType>(condition.expr())});
}

// Pushes the activity if a new period has started, or if it was locked or unlocked.
template <class Sync>
void Follow(Player& player, const SocketEvent<No, Sync>& event) {
  const auto getStart = [](auto& activity) {
    return activity.basicinfo().activityperiodinfo().start();
  };
  Sync next = GetInitialPush(event);
  const bool isFirst = StoreInitialState(player, event);
  Sync& sync = GetPush(player, event);
  // On the first run both start times can be equal, so isFirst is needed for the track to be
  // chosen then too.
  const bool isNew = isFirst || getStart(GetActivity(sync)) != getStart(GetActivity(next));
  if (isNew) {
    ChooseTrack(player, GetActivity(next));
    sync = std::move(next);
  }
  ActivityBasic& basic = *GetActivity(sync).mutable_basicinfo();
  // Here 1 means open and 0 means locked.
  const int isOpen = IsOpen(player, basic.unlockcond()) ? 1 : 0;
  if (!isNew && basic.lockstate() == isOpen) return;
  basic.set_lockstate(isOpen);
  player.Push(event, sync);
}

void FollowAll(Player& player) {
  Follow(player, Events::TimingRaceSync);
  Follow(player, Events::RelayRaceSync);
  Follow(player, Events::BeatRunSync);
}
const LoginStep arrive(-1, &FollowAll);
const StartStep calendar(+[](World& world) { world.players.Every(3, &FollowAll); });

}  // namespace
}  // namespace racer::server
