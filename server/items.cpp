/*
 * Keeps the player's item balances in their BaseSync push and carries out changes to them. Charge,
 * Give and Grant first collect what changes in a Rewards list. The result goes through
 * ChangeBalances, which stores and pushes the new totals, updates the rankings and then runs the
 * registered balance steps.
 */
#include "server/items.h"

#include <algorithm>
#include <map>

#include "net/config/boot_bundles.h"
#include "server/arena/arena.h"
#include "server/athletes.h"
#include "server/entries.h"
#include "server/gifts/draws.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/scripted_players.h"
#include "server/table.h"
#include "server/world.h"

namespace racer::server {

namespace {

// Created on first use, because BalanceStep objects in other files may register before the globals
// of this file exist. Several actions can share an item; they run in the order in which they were
// registered.
std::multimap<int, void (*)(Player&)>& BalanceSteps() {
  static std::multimap<int, void (*)(Player&)> steps;
  return steps;
}

// If the server was ever killed, pushes all balances that are 0. The game may still show items that
// the server has lost, because it keeps a balance until a push contains that item.
void PushEmptyBalances(Player& player) {
  if (player.GetWorld().crashCount == 0) return;
  server_api_params::SyncBaseResp missing;
  for (const auto& [id, model] :
       GetTable<net::BasicResourceCfgBundle>("basicResourceCfg").AssetsModel) {
    if (GetBalance(player, id) == 0) GetEntry(*missing.mutable_item(), id).set_value(0);
  }
  player.Push(Events::BaseSync, missing);
}
const LoginStep push(1, &PushEmptyBalances);

}  // namespace

BalanceStep::BalanceStep(ItemId item, void (*action)(Player&)) {
  BalanceSteps().emplace(item, action);
}

// For example, model 105 has the skin 1,050,032. The result fits in an int up to model 214,748.
int GetDefaultSkin(int modelId) { return modelId * 10'000 + 32; }

void AddReward(Rewards& rewards, ItemId item, std::int64_t count) {
  if (count == 0) return;
  for (server_api_params::Reward& reward : rewards) {
    if (reward.itemid() == item) return reward.set_itemcnt(reward.itemcnt() + count);
  }
  server_api_params::Reward& reward = *rewards.Add();
  reward.set_itemid(item);
  reward.set_itemcnt(count);
}

void AddRewards(Rewards& rewards, const std::vector<core::RewardData>& list, std::int64_t times) {
  for (const core::RewardData& item : list) AddReward(rewards, item.ItemId, item.ItemCnt * times);
}

std::int64_t GetBalance(Player& player, ItemId item) {
  const auto* const balance = FindEntry(GetPush(player, Events::BaseSync).item(), item.value);
  return balance ? balance->value() : 0;
}

Ranking& GetItemRanking(World& world, ItemId item) {
  Ranking& ranking = world.GetRanking(fmt::format("item {}", item.value));
  // The scripted players are entered only while the ranking is empty, so a score must be set
  // through this function and not on the ranking directly. Items other than trophies get the arena
  // scores.
  if (ranking.GetCount() == 0) {
    for (const ScriptedPlayer& player : GetScriptedPlayers()) {
      ranking.Set(player.userId,
                  item == ItemId(ResType::Trophy) ? player.trophies : player.arenaScore);
    }
  }
  return ranking;
}

void ChangeBalances(Player& player, const Rewards& changes) {
  auto& balances = *GetPush(player, Events::BaseSync).mutable_item();
  server_api_params::ItemBalanceResp totals;
  for (const auto& change : changes) {
    auto& balance = GetEntry(balances, change.itemid());
    // The total stops at 0: a balance of 5 with a change of -8 becomes 0. The push, the ranking
    // and the experience all use this limited total.
    const std::int64_t total = std::max<std::int64_t>(0, balance.value() + change.itemcnt());
    balance.set_value(total);
    auto& entry = *totals.add_currencybalance();
    entry.set_key(change.itemid());
    entry.set_value(total);
    const auto type = static_cast<ResType>(change.itemid());
    if (type == ResType::Trophy || type == ResType::ArenaScore)
      GetItemRanking(player.GetWorld(), type).Set(player.GetUserId(), total);
    if (type == ResType::PlayerExp) {
      auto& user = GetPush(player, Events::UserSync);
      user.mutable_userinfo()->set_exp(static_cast<std::int32_t>(total));
      player.Push(Events::UserSync, user);
    }
  }
  player.Push(Events::ItemBalance, totals);
  // Needs a second loop, so that the steps see all new balances. An item that is listed twice runs
  // its steps twice.
  for (const auto& change : changes) {
    const auto [first, last] = BalanceSteps().equal_range(change.itemid());
    for (auto step = first; step != last; ++step) step->second(player);
  }
}

bool Charge(Player& player, const Rewards& costs) {
  Rewards changes;
  for (const auto& cost : costs) {
    // Checks each count before the counts are added up, because invalid counts could overflow.
    if (cost.itemcnt() < 0 || cost.itemcnt() > GetBalance(player, cost.itemid())) return false;
    AddReward(changes, cost.itemid(), -cost.itemcnt());
  }
  // Costs may name an item twice. With a balance of 100, two costs of 60 each pass the first
  // check, but add up to -120 here and are refused before anything is deducted.
  for (const auto& change : changes) {
    if (GetBalance(player, change.itemid()) + change.itemcnt() < 0) return false;
  }
  if (!changes.empty()) ChangeBalances(player, changes);
  return true;
}

// Returns the rewards with a substitute for each piece of clothing that the player would own twice.
static Rewards ReplaceDuplicates(Player& player, const Rewards& rewards) {
  Rewards result;
  for (const auto& reward : rewards) {
    const int itemId = reward.itemid();
    if (!IsOneOfAKind(itemId)) {
      *result.Add() = reward;
      continue;
    }
    // Also looks at the result so far, because the same piece can occur twice in the list, before
    // any balance has changed.
    const bool isOwned = GetBalance(player, itemId) > 0 ||
                         std::ranges::count(result, itemId, &server_api_params::Reward::itemid) > 0;
    // Three pieces that the player lacks become one piece and two substitutes. If the piece is
    // owned, all three are replaced, and AddReward skips the piece because its count is 0.
    const std::int64_t spare = reward.itemcnt() - (isOwned ? 0 : 1);
    const server_api_params::Reward substitute = GetSubstitute(itemId);
    AddReward(result, itemId, reward.itemcnt() - spare);
    AddReward(result, substitute.itemid(), substitute.itemcnt() * spare);
  }
  return result;
}

Rewards Give(Player& player, const Rewards& rewards) {
  Rewards given, balances;
  for (const auto& reward : ReplaceDuplicates(player, rewards)) {
    // The last two digits of an item id are its main type.
    if (reward.itemid() % 100 != static_cast<int>(core::ResMainType::Animal)) {
      AddReward(balances, reward.itemid(), reward.itemcnt());
      *given.Add() = reward;
      continue;
    }
    // Each animal becomes a separate athlete. The player also gets the default skin of its model.
    for (std::int64_t i = 0; i < reward.itemcnt(); ++i) {
      auto& athlete = *given.Add();
      athlete.set_itemid(AddAthlete(player, reward.itemid()));
      athlete.set_itemcnt(1);
    }
    // The skin is added only to the balances, so the returned list does not contain it.
    const int skin = GetDefaultSkin(reward.itemid());
    if (GetBalance(player, skin) == 0) AddReward(balances, skin, 1);
  }
  if (!balances.empty()) ChangeBalances(player, balances);
  return given;
}

void Grant(Player& player, const Rewards& rewards, net::ItemChangeType reason) {
  server_api_params::ItemChangeResp change;
  *change.mutable_changes() = Give(player, rewards);
  change.set_rewardtype(static_cast<int>(reason));
  player.Push(Events::ItemChange, change);
}

}  // namespace racer::server
