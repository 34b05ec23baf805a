#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <vector>

#include "core/items/reward_data.h"
#include "net/push/balance_handlers.h"
#include "proto/sync.pb.h"

// What players own, by item id: all that is won, bought or paid goes through here.
namespace racer::server {

class Player;
class Ranking;
struct World;
using core::ResType;
using Rewards = google::protobuf::RepeatedPtrField<server_api_params::Reward>;

// The number of an item, or the name of one that the rules name.
struct ItemId {
  ItemId(int value) : value(value) {}
  ItemId(ResType type) : value(static_cast<int>(type)) {}
  operator int() const { return value; }
  int value;
};

// The look that every animal of the model has.
int GetDefaultSkin(int modelId);

// Of the same item the counts add up.
void AddReward(Rewards& rewards, ItemId item, std::int64_t count);
void AddRewards(Rewards& rewards, const std::vector<core::RewardData>& list,
                std::int64_t times = 1);

std::int64_t GetBalance(Player& player, ItemId item);
// Adds them to what the player has, or takes negative ones away, and tells the new totals.
void ChangeBalances(Player& player, const Rewards& changes);

// What follows a balance, as the season pass follows its points. Runs once the player's game knows
// the new total.
class BalanceStep {
 public:
  BalanceStep(ItemId item, void (*action)(Player&));
};

// All players by how much they have of the item; for trophies and arena points only.
Ranking& GetItemRanking(World& world, ItemId item);

// Takes the costs, or nothing and gives false when one balance is short.
[[nodiscard]] bool Charge(Player& player, const Rewards& costs);
// Gives them, and lets the game show them in the way of the reason. A model of an animal becomes an
// athlete of that model.
void Grant(Player& player, const Rewards& rewards, net::ItemChangeType reason);

}  // namespace racer::server
