#include <boost/json.hpp>

#include "net/config/player_records.h"
#include "server/battle/battle_rules.h"
#include "server/battle/lineup.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/progression/modules.h"
#include "server/route.h"
#include "server/server_data.h"
#include "server/world.h"

// The timed activities come and go by the calendar: each period begins anew, the races on another
// track. What players do in them is up to their owners.
namespace racer::server {

namespace json = boost::json;

namespace {

struct Activity {
  const char *event, *map;  // where the push has it by its id; null: the push is about one
  const char* rotation;     // its part of a week's plan
};
constexpr Activity activities[] = {{"game.timing.race.new.sync", "timingRaceMap", "timing"},
                                   {"game.relay.race.new.sync", "relayRaceMap", "relay"},
                                   {"game.beat.run.sync", nullptr, nullptr}};

json::object& GetState(const Activity& activity, json::value& data) {
  json::value& state = activity.map ? data.at(activity.map).as_object().begin()->value() : data;
  return state.as_object();
}

std::int64_t GetStart(const json::object& state) {
  return state.at("basicInfo").at("activityPeriodInfo").at("start").to_number<std::int64_t>();
}

// Each week has its track, and times that fit it.
void ChooseTrack(Player& player, const Activity& activity, json::object& state) {
  if (!activity.rotation) return;
  const json::array& weeks = GetServerData("activities.json").at("rotation").as_array();
  const std::int64_t anchor = GetServerData("clock.json").at("anchor").as_int64();
  const std::size_t week = (GetStart(state) - anchor) / Week % weeks.size();
  const json::object& plan = weeks[week].at(activity.rotation).as_object();
  if (const json::value* rule = plan.if_contains("rewardRule")) state["rewardRule"] = *rule;
  const int mapId = plan.at("mapId").to_number<int>();
  json::object& match = state.at("matchInfo").as_object();
  match["mapId"] = mapId;
  match["scenesId"] = RaceTables::Get().FindMap(mapId)->ScenesId;
  match["titleKey"] = fmt::format("map_name_{}", mapId);
  match["recommendPower"] =
      static_cast<int>(GetRecommendedPower(GetBalance(player, ResType::Trophy)));
}

bool IsOpen(Player& player, const json::object& state) {
  const json::value& condition = state.at("basicInfo").at("unlockCond");
  const auto read = [&](const char* name) { return condition.at(name).to_number<int>(); };
  return IsConditionMet(player, {static_cast<net::ConditionType>(read("key")), read("val"),
                                 static_cast<net::CndOperatorType>(read("expr"))});
}

// Tells the player's game when the activity is another one than it was.
void Follow(Player& player, const Activity& activity) {
  json::value next = ReadBeginning(player, activity.event), now = ReadPush(player, activity.event);
  const bool isKept = player.ReadKept("pushes").contains(activity.event);
  json::object& state = GetState(activity, next);
  const int isOpen = IsOpen(player, state) ? 1 : 0;
  if (isKept && GetStart(state) == GetStart(GetState(activity, now))) {
    json::object& basic = GetState(activity, now).at("basicInfo").as_object();
    if (basic.at("lockState").to_number<int>() == isOpen) return;
    basic["lockState"] = isOpen;
    next = std::move(now);
  } else {
    ChooseTrack(player, activity, state);
    state.at("basicInfo").as_object()["lockState"] = isOpen;
  }
  ChangePush(player, activity.event, [&](json::value& data) { data = std::move(next); });
}

void FollowAll(Player& player) {
  for (const Activity& activity : activities) Follow(player, activity);
}
const LoginStep arrive(-1, &FollowAll);
const StartStep calendar(+[](World& world) { world.players.Every(3, &FollowAll); });

}  // namespace
}  // namespace racer::server
