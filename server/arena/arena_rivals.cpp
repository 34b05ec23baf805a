/*
 * Finds opponents with a similar arena score and manages the list of rivals offered to each
 * player. The stored list holds only ids, so PushRivals reads each rival's current map, score and
 * lineup whenever it sends the list. ChooseRivals replaces the list with the help of
 * FindArenaRival, whereas UpdateOffers sends an unchanged list again because a rival on it has
 * changed.
 */
#include "server/arena/arena_rivals.h"

#include <algorithm>

#include "server/arena/arena.h"
#include "server/arena/arena_rules.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/world.h"

namespace racer::server {

using namespace server_api_params;

namespace {

const ArenaRules::Rivals& GetRules() { return ArenaRules::Get().rivals; }

// Restores the daily number at the first call on a new day. std::exchange stores today and returns
// the former day, so further calls on that day leave the count alone. The result is a reference,
// which lets the refresh route count down the stored number.
int& GetRefreshesLeft(Player& player) {
  ArenaState& arena = GetArena(player);
  const std::int64_t today = Timers::Now() / Day;
  if (std::exchange(arena.refreshDay, today) != today) arena.refreshes = GetRules().refreshesPerDay;
  return arena.refreshes;
}

// Chooses some stronger and some weaker rivals.
void ChooseRivals(Player& player) {
  const std::int64_t score = GetBalance(player, ResType::ArenaScore);
  std::vector<Player*> chosen;
  std::vector<std::string> ids;
  for (const std::vector<int>& band : GetRules().percentOfOwnScore) {
    // For a score of 1000, a band of 90 and 110 means 900 to 1100. A score of 0 turns each band
    // into 0 to 0, and FindArenaRival then has to widen the search.
    const std::int64_t lowest = score * band.at(0) / 100, highest = score * band.at(1) / 100;
    Player* rival = FindArenaRival(player, lowest, highest, chosen);
    // A band without a match is left out, so the list can be shorter than the rules provide for.
    if (!rival) continue;
    chosen.push_back(rival);
    ids.push_back(rival->GetUserId());
  }
  GetArena(player).rivals = std::move(ids);
}

void PushRivals(Player& player) {
  ArenaMatchListSync list;
  list.set_refreshleftcnt(GetRefreshesLeft(player));
  list.set_refreshtotalcnt(GetRules().refreshesPerDay);
  for (const std::string& id : GetArena(player).rivals) {
    Player* rival = player.GetWorld().players.Find(id);
    if (!rival) continue;  // the account was deleted
    ArenaMatchTeam& team = *list.add_matchteamlist();
    team.set_matchmapid(GetArenaMap(*rival));
    team.set_score(static_cast<int>(GetBalance(*rival, ResType::ArenaScore)));
    *team.mutable_userinfo() = GetUserInfo(*rival);
    for (const AthleteInfo& athlete : GetArenaDefence(*rival)) *team.add_athletelist() = athlete;
  }
  player.Push(Events::ArenaMatchListSync, list);
}

const Route refresh(
    Events::ArenaRefreshMatchList, +[](Player& player) {
      int& left = GetRefreshesLeft(player);
      // Without refreshes left, the list stays the same but is still pushed as the answer.
      if (left > 0) {
        --left;
        ChooseRivals(player);
      }
      PushRivals(player);
    });

const LoginStep login(
    2, +[](Player& player) {
      if (GetArena(player).rivals.empty()) ChooseRivals(player);
      PushRivals(player);
    });

// Pushes the new number of refreshes to connected players when a day begins.
const StartStep days(+[](World& world) {
  world.players.Every(30, [](Player& player) {
    const std::int64_t day = ArenaState::Of(player).refreshDay;
    // A day of 0 means that the refreshes were never counted. PushRivals stores the new day
    // through GetRefreshesLeft, so this is true only once per day.
    if (day != 0 && day != Timers::Now() / Day) PushRivals(player);
  });
});

// Whether both are the same player, or scripted players with the same athletes, because they are
// copies of the same rival.
bool AreTwins(const Player* one, const Player* other) {
  const ScriptedPlayer* const first = FindScriptedPlayer(one->GetUserId());
  const ScriptedPlayer* const second = FindScriptedPlayer(other->GetUserId());
  return one == other || (first && second && first->model == second->model);
}

}  // namespace

Player* FindArenaRival(Player& player, std::int64_t lowest, std::int64_t highest,
                       const std::vector<Player*>& except) {
  constexpr int Attempts = 60, Widening = 3;
  World& world = player.GetWorld();
  const Ranking& ranking = GetItemRanking(world, ResType::ArenaScore);
  // Converts scores into places, with 1 for the highest score. If 10 players are above the range
  // and 25 reach its lowest score, the places are 11 to 25. Each failed attempt adds 3 places at
  // both ends, so the next one draws from 8 to 28. This also opens a range that is empty at first.
  int first = static_cast<int>(ranking.CountFrom(highest + 1)) + 1;
  int last = static_cast<int>(ranking.CountFrom(lowest));
  for (int i = 0; i < Attempts; ++i, first -= Widening, last += Widening) {
    const int from = std::max(first, 1), to = std::min<int>(last, ranking.GetCount());
    if (from > to) continue;
    const auto row = ranking.GetRows(world.random.Range(from, to + 1), 1);
    Player* rival = row.empty() ? nullptr : world.players.Find(row[0].id);
    // Requires a full lineup, so players without a defense are never returned.
    if (rival && rival != &player &&
        std::ranges::none_of(except, [&](Player* other) { return AreTwins(rival, other); }) &&
        std::ssize(GetArenaDefence(*rival)) == GetArenaTable().MaxAnimals)
      return rival;
  }
  return nullptr;
}

bool IsOnOffer(Player& player, std::string_view rivalId) {
  return std::ranges::count(GetArena(player).rivals, rivalId) > 0;
}

void OfferRivals(Player& player) {
  ChooseRivals(player);
  PushRivals(player);
}

void UpdateOffers(Player& rival) {
  for (Player* player : rival.GetWorld().players.GetConnected()) {
    if (IsOnOffer(*player, rival.GetUserId())) PushRivals(*player);
  }
}

}  // namespace racer::server
