#include <algorithm>
#include <boost/json.hpp>

#include "home/hub/hub_manager.h"
#include "net/config/boot_bundles.h"
#include "proto/message_json.h"
#include "server/athletes.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/modules.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "server/server_data.h"
#include "server/social/online.h"
#include "server/table.h"
#include "server/world.h"

// Homes: who lives there, what stands where, who plays on what, and visits. A player is told his
// home again only when he has asked for something that cannot be.
namespace racer::server {

namespace json = boost::json;
using namespace server_api_params;

namespace {

constexpr const char* Layout = "game.home.self.layout.sync";

const json::object& GetRules() { return GetServerData("home.json"); }

// Furniture opens like other parts of the game.
bool IsOpen(Player& player, int furniture) {
  return IsModuleOpen(player, static_cast<net::ModuleType>(furniture));
}

// A home that is being changed. What cannot be is left out and corrected in the player's game.
class HomeChange {
 public:
  explicit HomeChange(Player& player) : player(player), home(ReadPush(player, Layout)) {}
  ~HomeChange() {
    player.GetKept("pushes")[Layout] = home;
    if (!isAllowed) player.PushJson(Layout, "HomeSelfLayout", home);
  }

  void SetAthletes(const google::protobuf::RepeatedField<std::int32_t>& ids) {
    const auto most = GetTable<home::HubCfg>("homeHubCfg").MaxAnimals;
    json::object living;
    for (const std::int32_t id : ids) {
      if (Check(FindAthlete(player, id) && std::ssize(living) < most)) living[ToKey(id)] = 1;
    }
    if (!Check(!living.empty())) return;
    json::object& plays = Get("athletePlayMap");
    for (const auto& [id, one] : Get("athleteLayout")) {
      if (!living.contains(id)) plays.erase(id);
    }
    Get("athleteLayout") = std::move(living);
  }

  void SetPlay(std::int32_t athlete, const AthletePlayState& state) {
    json::object& plays = Get("athletePlayMap");
    plays.erase(ToKey(athlete));
    if (state.interactid() == 0) return;
    const json::value* places =
        GetRules().at("places").as_object().if_contains(ToKey(state.interactid()));
    const bool isFree = std::none_of(plays.begin(), plays.end(), [&](const auto& play) {
      AthletePlayState other;
      FromJson(json::serialize(play.value()), other);
      return other.interactid() == state.interactid() && other.playindex() == state.playindex();
    });
    if (Check(Get("athleteLayout").contains(ToKey(athlete)) && places && state.playindex() >= 0 &&
              state.playindex() < places->as_int64() && isFree &&
              IsOpen(player, state.interactid()))) {
      plays[ToKey(athlete)] = ToJsonValue(state);
    }
  }

  void SetState(const InteractUnitState& unit) {
    const json::array& switches = GetRules().at("switches").as_array();
    const bool isSwitch =
        std::find(switches.begin(), switches.end(), json::value(unit.id())) != switches.end();
    if (Check(isSwitch && (unit.state() == 0 || unit.state() == 1))) {
      Get("InteractUnitStateMap")[ToKey(unit.id())] = ToJsonValue(unit);
    }
  }

  void SetPlace(const InteractUnit& unit) {
    const std::int64_t farthest = GetRules().at("farthest").as_int64();
    const auto isInside = [&](std::int32_t way) { return std::abs(std::int64_t{way}) <= farthest; };
    if (Check(IsOpen(player, unit.id()) && isInside(unit.pos().x()) && isInside(unit.pos().y()) &&
              isInside(unit.pos().z()))) {
      Get("InteractUnitMap")[ToKey(unit.id())] = ToJsonValue(unit);
    }
  }

  void TidyUp() {
    for (const char* map : {"athletePlayMap", "InteractUnitMap", "InteractUnitStateMap"}) {
      Get(map).clear();
    }
  }

 private:
  static std::string ToKey(std::int32_t id) { return std::to_string(id); }
  static json::value ToJsonValue(const google::protobuf::Message& message) {
    return json::parse(ToJson(message));
  }
  json::object& Get(const char* map) { return home.at(map).as_object(); }
  bool Check(bool isRight) {
    isAllowed = isAllowed && isRight;
    return isRight;
  }

  Player& player;
  json::value home;
  bool isAllowed = true;
};

const Route saveAthletes(
    Events::HubSaveAthlete, +[](Player& player, const HomeAthleteLayoutSaveReq& request) {
      HomeChange(player).SetAthletes(request.athletelayoutlist());
    });
const Route saveStates(
    Events::HubSaveInteractState, +[](Player& player, const HomeInteractStateSaveReq& request) {
      HomeChange change(player);
      for (const auto& unit : request.interactstatelist()) change.SetState(unit);
    });
const Route savePlaces(
    Events::HubSaveInteractPos, +[](Player& player, const HomeInteractLayoutSaveReq& request) {
      HomeChange change(player);
      for (const auto& unit : request.interactunitlist()) change.SetPlace(unit);
    });
const Route savePlays(
    Events::HubSaveAthletePlay, +[](Player& player, const HomeUpdateAthleteStateReq& request) {
      HomeChange change(player);
      for (const auto& play : request.statemap()) change.SetPlay(play.key(), play.value());
    });
const Route saveAll(
    Events::HubSaveAll, +[](Player& player, const HomeSaveAllLayoutReq& request) {
      HomeChange change(player);
      change.TidyUp();
      change.SetAthletes(request.athletelayoutlist());
      for (const auto& unit : request.interactstatelist()) change.SetState(unit);
      for (const auto& unit : request.interactunitlist()) change.SetPlace(unit);
      for (const auto& play : request.statemap()) change.SetPlay(play.key(), play.value());
    });
const Route reset(
    Events::HubResetLayout, +[](Player& player) { HomeChange(player).TidyUp(); });

void AddFurniture(Player& owner, HomeOtherLayout& view) {
  view.clear_unlockmap();
  for (const auto& row : GetTable<net::ModuleCfgBundle>("abModuleCfg_min1540").ModuleUnlockCfg) {
    const int id = static_cast<int>(row.Module);
    if (home::HubDataUtil::ToElementType(id) == home::HubElementType::None) continue;
    if (!IsOpen(owner, id)) continue;
    auto& open = *view.add_unlockmap();
    open.set_key(id);
    open.set_value(1);
  }
}

// What a visitor sees.
HomeOtherLayout MakeView(Player& owner, Player& visitor) {
  HomeOtherLayout view;
  FromJson(json::serialize(ReadPush(owner, Layout)), view);
  *view.mutable_userinfo() = GetUserInfo(owner);
  view.set_praisestate(GetState<NumbersById>(visitor, "likedHomes").contains(owner.GetUserId()));
  for (const auto& living : view.athletelayout()) {
    const auto athlete = FindAthlete(owner, living.key());
    if (!athlete) continue;
    auto& entry = *view.add_athleteinfomap();
    entry.set_key(living.key());
    *entry.mutable_value() = *athlete;
  }
  AddFurniture(owner, view);
  return view;
}

// Each home counts once a day.
void CountVisit(Player& player, const Player& owner) {
  const std::int64_t today = Timers::Now() / Day;
  std::int64_t& last = GetState<NumbersById>(player, "visits")[owner.GetUserId()];
  if (std::exchange(last, today) != today) CountDeed(player, "visit");
}

const Route visit(
    Events::HubOtherLayout, +[](Player& player, const HomeOtherLayoutReq& request) {
      Player* const owner = player.GetWorld().players.Find(request.userid());
      if (!owner || owner == &player) return player.Refuse("home.other.layout", CannotBeVisited);
      player.Push(Events::HubOtherLayoutSync, MakeView(*owner, player));
      CountVisit(player, *owner);
    });

void SuggestHomes(Player& player) {
  const auto count = GetRules().at("strangers").at("count").to_number<std::size_t>();
  HomeStrangerList list;
  for (Player* stranger : RecommendPlayers(player, count)) {
    *list.add_userlist() = GetUserInfo(*stranger);
  }
  player.Push(Events::HubStrangerSync, list);
}
const Route strangers(Events::HubStranger, &SuggestHomes);
const Route moreStrangers(Events::HubStrangerRefresh, &SuggestHomes);

}  // namespace
}  // namespace racer::server
