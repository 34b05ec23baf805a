/*
 * Keeps the accounts and finds players by user id, token, device or identity. The constructor
 * loads and indexes the accounts, and Find creates a Player when it is first needed. Later account
 * changes go through Change, which updates the shared list, the player's document and the index.
 * Every spreads repeated work over the connected players, and KeepStates writes the players'
 * states back. Deleted players keep an account entry without a token, so that their user ids are
 * not given out again.
 */
#include "server/players.h"

#include <boost/json.hpp>
#include <random>

#include "engine/base/failure.h"
#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/data/json.h"
#include "engine/data/json_value.h"
#include "engine/data/text_form.h"
#include "engine/loop/time.h"
#include "server/arena/arena_rivals.h"
#include "server/items.h"
#include "server/numbered_pushes.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/social/friends.h"
#include "server/social/groups.h"
#include "server/world.h"

namespace racer::server {

namespace json = boost::json;

namespace {

constexpr const char* Kind = "players";
constexpr std::int64_t FirstUserId = 10'000'001;
// The start of 2020, in seconds since 1970. If a player's file was lost, the numbers of new pushes
// start at the seconds since 2020. Seconds since 1970 would soon need more than 31 bits.
constexpr std::int64_t NumbersEpoch = 1'577'836'800;

std::string MakeToken() {
  std::random_device source;
  std::string token;
  for (int i = 0; i < 8; ++i) token += fmt::format("{:08x}", source());
  return token;
}

json::value ToJson(const Account& account) { return json::parse(engine::WriteJson(account)); }

// Whether the player has experience, which even the first race brings.
bool HasRaced(Player& player) { return GetBalance(player, ResType::PlayerExp) > 0; }

const LoginStep visit(
    100, +[](Player& player) { player.GetWorld().players.NoteVisit(player); });
const StartStep forgetVisitors(+[](World& world) { world.players.DeleteInactivePlayers(); });

}  // namespace

// Accounts are stored in a file of their own and also with each player's state, so that a damaged
// file does not lock anyone out.
Players::Players(World& world) : world(world) {
  json::object& kept = world.store.Get("world", "accounts");
  if (kept.empty()) {
    for (const std::string& userId : world.store.GetNames(Kind)) {
      const json::value* account = world.store.Get(Kind, userId).if_contains("account");
      if (account) kept[userId] = *account;
    }
  }
  for (auto& [userId, entry] : kept) {
    // emplace leaves an existing value alone. For older accounts, the time of absence counts from
    // now.
    entry.as_object().emplace("lookedIn", Timers::Now());  // missing in older data
    Account account;
    std::string problem;
    if (engine::ReadJson(entry.as_object(), engine::TypeOf<Account>(), &account, problem)) {
      Index(std::string(userId), account);
    } else {
      engine::LogError(fmt::format("The account of {}: {}", std::string_view(userId), problem));
    }
  }
}

// One map serves all kinds of keys, such as "token VALUE" and "deviceId VALUE". Empty values are
// left out, so that looking for one finds nobody. Keys of earlier values are not removed here;
// callers that replace a value must do that, as AddIdentity does.
void Players::Index(const std::string& userId, const Account& account) {
  accounts[userId] = account;
  const auto add = [&](std::string_view key, const std::string& value) {
    if (!value.empty()) userIds[fmt::format("{} {}", key, value)] = userId;
  };
  add("token", account.token);
  add("deviceId", account.deviceId);
  for (const auto& [platform, identity] : account.identities) add(platform, identity);
}

Player* Players::FindBy(std::string_view key, std::string_view value) {
  const auto* const found = engine::FindValue(userIds, fmt::format("{} {}", key, value));
  return found ? Find(*found) : nullptr;
}

// An account without a token belongs to a deleted player, who is not found even if the Player
// object still exists. An id without an account must be that of a scripted player.
Player* Players::Find(std::string_view userId) {
  const auto* const account = engine::FindValue(accounts, userId);
  const bool exists = account ? !account->token.empty() : FindScriptedPlayer(userId) != nullptr;
  if (!exists) return nullptr;
  if (auto* const known = engine::FindValue(players, userId)) return known;
  return &players.try_emplace(std::string(userId), world, std::string(userId)).first->second;
}

std::vector<Player*> Players::GetConnected() {
  std::vector<Player*> connected;
  for (auto& [userId, player] : players) {
    if (player.IsConnected()) connected.push_back(&player);
  }
  return connected;
}

// Runs the action for the connected players once per round, in turns of 0.1 seconds. For 6000
// players and 10 seconds, the share is 60, so 61 players per turn finish the round in 99 of the
// 100 turns. For 1000 players the share is only 10, so the minimum of 25 applies and the round
// ends after 40 turns.
void Players::Every(double seconds, std::function<void(Player&)> action) {
  constexpr double Turn = 0.1;
  constexpr std::size_t FewestAtOnce = 25;
  struct Round {
    std::vector<Player*> players;
    std::size_t next = 0, atOnce = 0;
  };
  // Shared by both timers, whose functions hold copies of this pointer and so keep the round
  // alive.
  const auto round = std::make_shared<Round>();
  const auto goOn = [=] {
    const std::size_t end = std::min(round->next + round->atOnce, round->players.size());
    while (round->next < end) {
      Player& player = *round->players[round->next++];
      // The list dates from the start of the round, so a player may have disconnected since.
      if (player.IsConnected()) engine::Guard("the local server's round", [&] { action(player); });
    }
  };
  world.timers.Every(Turn, goOn);
  world.timers.Every(seconds, [=, this] {
    // An unfinished round goes on, and the new one is skipped, so that no player is left out.
    if (round->next < round->players.size()) return;
    *round = {GetConnected()};
    const double share = static_cast<double>(round->players.size()) * Turn / seconds;
    round->atOnce = std::max(FewestAtOnce, static_cast<std::size_t>(share) + 1);
    goOn();
  });
}

// Takes the number after the highest user id, counting deleted players too. Without accounts, the
// first player gets 10000001.
Player& Players::Create(std::string_view deviceId) {
  std::int64_t last = FirstUserId - 1;
  for (const auto& [userId, account] : accounts) {
    std::int64_t number = 0;
    if (engine::ParseText(userId, number)) last = std::max(last, number);
  }
  const std::string userId = std::to_string(last + 1);
  // Must come before Change, which asks for the document before the account is indexed.
  // GetDocument takes an id without an account for a scripted player, so the document must already
  // exist by then.
  world.store.Get(Kind, userId)["state"] = json::object();
  Change(userId, {MakeToken(), std::string(deviceId), {}, Timers::Now()});
  Player& player = *Find(userId);
  if (world.welcome) world.welcome(player);
  return player;
}

void Players::Change(const std::string& userId, const Account& account) {
  const json::value kept = ToJson(account);
  world.store.Get("world", "accounts")[userId] = kept;
  GetDocument(userId)["account"] = kept;
  Index(userId, account);
}

void Players::AddIdentity(const Player& player, std::string_view platform,
                          std::string_view identity) {
  Account account = accounts.at(player.GetUserId());
  std::string& known = account.identities[std::string(platform)];
  userIds.erase(fmt::format("{} {}", platform, known));  // the old identity no longer signs in
  known = identity;
  Change(player.GetUserId(), account);
}

void Players::KeepStates() {
  constexpr std::size_t Pause = 60;
  // The start moves by one with each call. When `timesKept` becomes 1, the 59th and 119th players
  // unload their unused states; in the next call, the 58th and 118th do.
  std::size_t number = ++timesKept;
  for (auto& [userId, player] : players) {
    // Players take turns, so that not all states are unloaded at once.
    ++number % Pause == 0 ? player.UnloadUnusedStates() : player.KeepStates();
  }
}

void Players::Delete(std::string_view token) {
  Player* player = FindByToken(token);
  if (!player) return;
  std::erase_if(userIds, [&](const auto& entry) { return entry.second == player->GetUserId(); });
  player->session = nullptr;  // ignores further requests of the player's game
  // The empty account has no token, which makes Find treat the player as gone.
  Clear(*player, {});
  world.RemoveFromRankings(player->GetUserId());
  UpdateOffers(*player);
}

// `lookedIn` is the last visit of a player who has not raced yet. Once the player has raced it
// becomes 0, which exempts the account from DeleteInactivePlayers for good.
void Players::NoteVisit(Player& player) {
  Account account = accounts.at(player.GetUserId());
  if (account.lookedIn == 0) return;
  account.lookedIn = HasRaced(player) ? 0 : Timers::Now();
  Change(player.GetUserId(), account);
}

void Players::DeleteInactivePlayers() {
  constexpr std::int64_t LongAgo = 60 * Day;
  constexpr std::size_t MaxAtOnce = 1000;  // because connected players wait during the deletion
  // Collects the players first, because Change and Clear write to `accounts`.
  std::vector<Player*> absent;
  for (const auto& [userId, account] : accounts) {
    if (absent.size() == MaxAtOnce) break;
    const bool isDue = account.lookedIn != 0 && Timers::Now() - account.lookedIn > LongAgo;
    if (Player* player = isDue ? Find(userId) : nullptr) absent.push_back(player);
  }
  for (Player* player : absent) {
    Account account = accounts.at(player->GetUserId());
    account.lookedIn = 0;
    // Players who have raced after all are just exempted. The others lose their state but keep
    // their token, so they can still sign in and start over.
    HasRaced(*player) ? Change(player->GetUserId(), account) : Clear(*player, account);
  }
}

// The order matters. Groups, friends and pushes are left while the player's state still exists.
// Forgetting the loaded states keeps a later KeepStates from writing old data back. Change writes
// the account into the document, so the document is cleared last; GetDocument fills it again if
// the player is used later.
void Players::Clear(Player& player, const Account& account) {
  LeaveGroups(player);
  LeaveFriends(player);
  NumberedPushes pushes(player);
  for (const auto& [id, topic] : pushes.GetTopics()) pushes.DropTopic(id);
  player.ForgetStates();
  Change(player.GetUserId(), account);
  world.store.Get(Kind, player.GetUserId()).clear();
}

const Account* Players::FindAccount(const std::string& userId) const {
  return engine::FindValue(accounts, userId);
}

// Creates what is missing: a scripted player's document starts with the arena defence and map of
// its model, and an empty document of an account gets a fresh state. An id without an account must
// belong to a scripted player.
json::object& Players::GetDocument(const std::string& userId) {
  const Account* account = FindAccount(userId);
  if (!account) {
    return world.store.Get(Kind, userId, [&] {
      const Rival& model = *FindScriptedPlayer(userId)->model;
      const json::object arena{{"defence", json::value_from(model.defence)},
                               {"map", model.arenaMap}};
      return json::object{{"state", {{"arena", arena}}}};
    });
  }
  json::object& document = world.store.Get(Kind, userId);
  if (document.empty()) {
    // The player's file was lost, so the player starts over. The game still remembers the numbers
    // of earlier pushes, so new pushes must have higher numbers.
    document = {{"account", ToJson(*account)},
                {"state", json::object()},
                {"numbersFrom", engine::Time::UtcMilliseconds() / 1000 - NumbersEpoch}};
  }
  return document;
}

const json::object& Players::ReadDocument(const std::string& userId) {
  const json::object& kept = world.store.Read(Kind, userId);
  // Reading can therefore create the document, but only if nothing is stored yet.
  return kept.empty() ? GetDocument(userId) : kept;
}

}  // namespace racer::server
