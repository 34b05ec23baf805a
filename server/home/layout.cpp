/*
 * Saves what players change in their homes and shows homes to visitors. Each save request creates
 * a HomeChange, which works directly on the stored layout, checks every part of the request on its
 * own, and keeps the valid parts. Its destructor runs at the end of the request and sends the
 * stored layout back if a check failed, so the game's picture is corrected once and not for each
 * mistake. Visits read the same stored layout of the owner, and add what belongs to the visitor,
 * such as whether they liked the home.
 */
#include <algorithm>

#include "engine/base/find_value.h"
#include "home/hub/hub_manager.h"
#include "net/config/boot_bundles.h"
#include "server/athletes.h"
#include "server/entries.h"
#include "server/home/home_rules.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/modules.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "server/social/online.h"
#include "server/table.h"
#include "server/world.h"

// Homes: their athletes, furniture and visitors. The game shows changes immediately, so the server
// pushes the home only if a change was invalid.
namespace racer::server {

using namespace server_api_params;

namespace {

// Furniture is unlocked like other modules.
bool IsOpen(Player& player, int furniture) {
  // Furniture ids and module types share their numbers, so the id can be cast. AddFurniture relies
  // on the same in the other direction.
  return IsModuleOpen(player, static_cast<net::ModuleType>(furniture));
}

// Changes a home. Skips invalid changes. If any change was invalid, the destructor pushes the home.
class HomeChange {
 public:
  // Keeps a reference to the stored layout, not a copy, so changes take effect at once and there
  // is no separate step to save them.
  explicit HomeChange(Player& player)
      : player(player), home(GetPush(player, Events::HubLayoutSync)) {}
  // One failed check is enough to push the whole home, including the valid changes of the same
  // request.
  ~HomeChange() {
    if (!isAllowed) player.Push(Events::HubLayoutSync, home);
  }

  // Replaces the athletes who live in the home. The new list is built apart from the old one, so
  // that both can be compared before the old one is overwritten.
  void SetAthletes(const google::protobuf::RepeatedField<std::int32_t>& ids) {
    const auto most = GetTable<home::HubCfg>("homeHubCfg").MaxAnimals;
    HomeSelfLayout next;
    auto& living = *next.mutable_athletelayout();
    for (const std::int32_t id : ids) {
      // The size is checked before each insertion. If MaxAnimals is 3 and the player names four
      // different athletes of their own, the first three move in, the fourth is skipped, and the
      // home is pushed.
      if (Check(FindAthlete(player, id) && living.size() < most)) GetEntry(living, id).set_value(1);
    }
    // If no athlete is left, the former ones stay, so a request cannot empty the home.
    if (!Check(!living.empty())) return;
    // Ends the play of athletes who move out, so that they do not keep a place occupied. This
    // needs the former list and must come before the assignment below.
    for (const auto& former : home.athletelayout()) {
      if (!FindEntry(living, former.key()))
        EraseEntry(*home.mutable_athleteplaymap(), former.key());
    }
    *home.mutable_athletelayout() = living;
  }

  void SetPlay(std::int32_t athlete, const AthletePlayState& state) {
    auto& plays = *home.mutable_athleteplaymap();
    // Erased first, so that the athlete's own former place does not count as taken below. If the
    // new play is invalid, the athlete is left without one.
    EraseEntry(plays, athlete);
    // An id of 0 means that the athlete stops playing, which is a valid change and causes no push.
    if (state.interactid() == 0) return;
    const auto& places = HomeRules::Get().places;
    // Null for furniture that home.json gives no places. The condition below tests this before it
    // reads the number.
    const auto* const place = engine::FindValue(places, state.interactid());
    const bool isFree = std::ranges::none_of(plays, [&](const auto& other) {
      return other.value().interactid() == state.interactid() &&
             other.value().playindex() == state.playindex();
    });
    // The athlete must already live here, so SetAthletes has to run before this method. Furniture
    // with 2 places accepts the indexes 0 and 1, each for one athlete at a time.
    if (Check(FindEntry(home.athletelayout(), athlete) && place && state.playindex() >= 0 &&
              state.playindex() < *place && isFree && IsOpen(player, state.interactid()))) {
      *GetEntry(plays, athlete).mutable_value() = state;
    }
  }

  void SetState(const InteractUnitState& unit) {
    const bool isSwitch = std::ranges::count(HomeRules::Get().switches, unit.id()) > 0;
    if (Check(isSwitch && (unit.state() == 0 || unit.state() == 1)))
      *GetEntry(*home.mutable_interactunitstatemap(), unit.id()).mutable_value() = unit;
  }

  void SetPlace(const InteractUnit& unit) {
    const auto isInside = [](std::int32_t way) {
      // Widened to 64 bits first, because the absolute value of the lowest 32-bit number does not
      // fit into 32 bits. The limit itself is allowed, and each axis is checked separately, so the
      // permitted area is a cube.
      return std::abs(std::int64_t{way}) <= HomeRules::Get().maxDistance;
    };
    if (Check(IsOpen(player, unit.id()) && isInside(unit.pos().x()) && isInside(unit.pos().y()) &&
              isInside(unit.pos().z())))
      *GetEntry(*home.mutable_interactunitmap(), unit.id()).mutable_value() = unit;
  }

  // Leaves the athletes where they are. It checks nothing, so by itself it does not cause a push.
  void ResetLayout() {
    home.clear_athleteplaymap();
    home.clear_interactunitmap();
    home.clear_interactunitstatemap();
  }

 private:
  // Remembers a failure for the destructor but returns the result of this check alone, so valid
  // changes after an invalid one are still made.
  bool Check(bool isRight) {
    isAllowed = isAllowed && isRight;
    return isRight;
  }

  Player& player;
  HomeSelfLayout& home;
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
      // The request describes the whole home, so furniture and plays that it does not mention are
      // dropped. Plays come last, because SetPlay accepts only athletes who live in the home by
      // then.
      change.ResetLayout();
      change.SetAthletes(request.athletelayoutlist());
      for (const auto& unit : request.interactstatelist()) change.SetState(unit);
      for (const auto& unit : request.interactunitlist()) change.SetPlace(unit);
      for (const auto& play : request.statemap()) change.SetPlay(play.key(), play.value());
    });
const Route reset(
    Events::HubResetLayout, +[](Player& player) { HomeChange(player).ResetLayout(); });

void AddFurniture(Player& owner, HomeOtherLayout& view) {
  for (const auto& row : GetTable<net::ModuleCfgBundle>("abModuleCfg_min1540").ModuleUnlockCfg) {
    const int id = static_cast<int>(row.Module);
    // The table lists all kinds of modules; those that are not part of a home are skipped.
    if (home::HubDataUtil::ToElementType(id) == home::HubElementType::None) continue;
    // What counts is what the owner has unlocked, not the visitor.
    if (!IsOpen(owner, id)) continue;
    auto& open = *view.add_unlockmap();
    open.set_key(id);
    open.set_value(1);
  }
}

// Returns what a visitor sees.
HomeOtherLayout MakeView(Player& owner, Player& visitor) {
  const HomeSelfLayout& home = GetPush(owner, Events::HubLayoutSync);
  HomeOtherLayout view;
  *view.mutable_athletelayout() = home.athletelayout();
  *view.mutable_athleteplaymap() = home.athleteplaymap();
  *view.mutable_interactunitmap() = home.interactunitmap();
  *view.mutable_interactunitstatemap() = home.interactunitstatemap();
  *view.mutable_userinfo() = GetUserInfo(owner);
  // The one part of the view that depends on the visitor: likes are stored with the player who
  // gave them.
  view.set_praisestate(GetState<NumbersById>(visitor, "likedHomes").contains(owner.GetUserId()));
  // The layout holds just the ids of the athletes, so their data is added from the owner's
  // athletes.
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

const Route visit(
    Events::HubOtherLayout, +[](Player& player, const HomeOtherLayoutReq& request) {
      Player* const owner = player.GetWorld().players.Find(request.userid());
      // Refuses an unknown player and the player's own home. A refused visit does not count for
      // tasks.
      if (!owner || owner == &player) return player.Refuse(Events::HubOtherLayout, CannotBeVisited);
      player.Push(Events::HubOtherLayoutSync, MakeView(*owner, player));
      CountActionTo(player, TaskAction::visit, *owner);
    });

// Serves both the first request for strangers and the one for others; the result is pushed under
// the same event.
void SuggestHomes(Player& player) {
  HomeStrangerList list;
  for (Player* stranger : RecommendPlayers(player, HomeRules::Get().strangers.count)) {
    *list.add_userlist() = GetUserInfo(*stranger);
  }
  player.Push(Events::HubStrangerSync, list);
}
const Route strangers(Events::HubStranger, &SuggestHomes);
const Route moreStrangers(Events::HubStrangerRefresh, &SuggestHomes);

}  // namespace
}  // namespace racer::server
