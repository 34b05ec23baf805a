/*
 * Decides who counts as online, tells players when friends come or go, and suggests new friends. A
 * login sends the status of all friends. After that, a repeated check compares the friends with
 * what it last saw on the same connection and pushes only the differences. Suggestions begin with
 * connected players and are filled up with scripted ones.
 */
#include "server/social/online.h"

#include <algorithm>
#include <map>
#include <set>

#include "engine/base/find_value.h"
#include "server/items.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/social/friends.h"
#include "server/social/notify.h"
#include "server/world.h"
#include "social/base/constant.h"

namespace racer::server {

using namespace server_api_params;
using social::Constant;

namespace {

void Fill(UserWatchInfo& info, const Player& player) {
  info.set_userid(player.GetUserId());
  info.set_onlinestatus(IsOnline(player));
}

void PushStates(Player& player) {
  SyncUserStatusResp sync;
  for (const Player* other : GetFriends(player)) Fill(*sync.add_userwatchlist(), *other);
  player.Push(Events::UserStatusBootSync, sync);
}
const LoginStep sync(11, &PushStates);

// The status of friends that was last sent to a player, and the connection on which it was sent.
struct SentStates {
  const GameSession* session = nullptr;
  std::map<const Player*, bool> isOnline;
};

void PushChanges(Player& player, SentStates& sent) {
  SentStates now{player.session};
  const auto friends = GetFriends(player);
  // Friends may have come or gone since the login.
  if (sent.session != now.session && !friends.empty()) PushStates(player);
  for (const Player* other : friends) {
    const bool isOnline = now.isOnline[other] = IsOnline(*other);
    const auto* const before = engine::FindValue(sent.isOnline, other);
    // A new friend has no earlier status, and on a new connection the whole list has just been
    // sent, so neither causes a notification here.
    if (sent.session == now.session && before && *before != isOnline) {
      PushOnlineState(player, *other, Constant::UserOnlineStatusNotification);
    }
  }
  sent = std::move(now);
}
const StartStep states(+[](World& world) {
  const auto sent = std::make_shared<std::map<const Player*, SentStates>>();
  world.players.Every(2, [sent](Player& player) { PushChanges(player, (*sent)[&player]); });
});

}  // namespace

bool IsOnline(const Player& player) {
  if (!player.IsScripted()) return player.IsConnected();
  const std::int64_t hour = Timers::Now() / Hour;
  // The hash of id and hour gives the same answer throughout an hour without any stored state. Two
  // of the five remainders mean online, so about 40% of the scripted players are.
  return std::hash<std::string>()(player.GetUserId() + std::to_string(hour)) % 5 < 2;
}

void PushOnlineState(Player& player, const Player& other, std::int32_t notification) {
  UserWatchlistTips states;
  Fill(*states.add_userwatchlist(), other);
  Notify(player, Events::UserStatusNotification, notification, states);
}

Player* FindNeighbour(Player& player, int neighbours) {
  constexpr int Attempts = 10;
  World& world = player.GetWorld();
  const auto& crowd = GetScriptedPlayers();
  const std::int64_t trophies = GetBalance(player, ResType::Trophy);
  // Counts the scripted players with more trophies. The binary search needs the crowd sorted from
  // most to fewest.
  const int place = static_cast<int>(
      std::partition_point(crowd.begin(), crowd.end(),
                           [&](const ScriptedPlayer& one) { return one.trophies > trophies; }) -
      crowd.begin());
  // For 60 neighbours in a crowd of 1000, place 500 gives a window from 470 to 530, and place 10
  // one from 0 to 60. The clamp requires a crowd of at least `neighbours` players.
  const int last = std::clamp(place + neighbours / 2, neighbours, static_cast<int>(crowd.size()));
  for (int i = 0; i < Attempts; ++i) {
    Player* other = world.players.Find(crowd[world.random.Range(last - neighbours, last)].userId);
    if (other && other != &player && !AreFriends(player, *other)) return other;
  }
  return nullptr;
}

std::vector<Player*> RecommendPlayers(Player& player, std::size_t count) {
  constexpr int Attempts = 600;
  std::vector<Player*> found;
  for (Player* other : player.GetWorld().players.GetConnected()) {
    if (found.size() == count) return found;
    if (other != &player && !AreFriends(player, *other)) found.push_back(other);
  }
  // Many scripted players are copies of the same rival. Recommends one copy of each rival, and more
  // only if too few players are found.
  std::set<const Rival*> models;
  // The window grows with each attempt: 60, 64, 68 and so on. Up to i = 300, only new rivals are
  // accepted, and later also copies. Misses use up attempts too, so the result can be shorter than
  // `count`.
  for (int i = 0; found.size() < count && i < Attempts; ++i) {
    Player* other = FindNeighbour(player, Neighbours + 4 * i);
    if (!other || std::ranges::find(found, other) != found.end()) continue;
    const bool isNew = models.insert(FindScriptedPlayer(other->GetUserId())->model).second;
    if (isNew || i > Attempts / 2) found.push_back(other);
  }
  return found;
}

}  // namespace racer::server
