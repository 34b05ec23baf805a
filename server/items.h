#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <vector>

#include "core/items/reward_data.h"
#include "net/push/balance_handlers.h"
#include "proto/sync.pb.h"

// The items that players own. Everything that is won, bought or paid goes through these functions.
namespace racer::server {

class Player;
class Ranking;
struct World;
using core::ResType;
using Rewards = google::protobuf::RepeatedPtrField<server_api_params::Reward>;

// An item id, made from a number or from the name of an item that rules refer to.
struct ItemId {
  ItemId(int value) : value(value) {}
  ItemId(ResType type) : value(static_cast<int>(type)) {}
  operator int() const { return value; }
  int value;
};

// Returns the skin that all athletes of the model have.
int GetDefaultSkin(int modelId);

// If the item is already in the list, adds to its count.
void AddReward(Rewards& rewards, ItemId item, std::int64_t count);
void AddRewards(Rewards& rewards, const std::vector<core::RewardData>& list,
                std::int64_t times = 1);

std::int64_t GetBalance(Player& player, ItemId item);
// Adds the changes, which can be negative, to the player's balances, and pushes the new totals.
void ChangeBalances(Player& player, const Rewards& changes);

// Runs an action whenever a player's balance of the item has changed, after the new total was
// pushed. For example, the season pass follows its points.
class BalanceStep {
 public:
  BalanceStep(ItemId item, void (*action)(Player&));
};

// Returns the ranking of all players by their balance of the item. For trophies and arena points
// only.
Ranking& GetItemRanking(World& world, ItemId item);

// Deducts the costs. If any balance is too low, deducts nothing and returns false.
[[nodiscard]] bool Charge(Player& player, const Rewards& costs);
// Gives the player the rewards and returns what they got: an athlete for each animal model, and a
// substitute for each piece of clothing that they would own twice. The caller tells the game.
Rewards Give(Player& player, const Rewards& rewards);
// Also tells the game, which shows the rewards according to the reason.
void Grant(Player& player, const Rewards& rewards, net::ItemChangeType reason);

}  // namespace racer::server
