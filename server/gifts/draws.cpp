/*
 * Handles two draw requests, one for athletes and one for clothes, and offers helpers that replace
 * duplicates and top up a player's balance. Both handlers charge first through PayForDraws and
 * stop if it returns 0, because the refusal has been sent by then. They choose by weight, collect
 * the results of the whole batch, and change the player's belongings after the loop. Checks inside
 * the loop therefore see the state before the batch, so each handler keeps its own record of what
 * it has drawn so far.
 */
#include "server/gifts/draws.h"

#include <set>

#include "engine/base/find_value.h"
#include "net/config/boot_bundles.h"
#include "server/athletes.h"
#include "server/chance.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "server/table.h"
#include "server/world.h"

// The capsule machine and the boutique. The odds are those that the game shows, because the game
// and the server read the same table.
namespace racer::server {

using namespace server_api_params;

namespace {

struct DrawRules {
  struct Boutique {
    // What the player gets instead of an item that they already own, by the item's rarity.
    std::map<int, std::vector<core::RewardData>> duplicate;
    // Boost.Describe exposes just the members listed here, so a new rule must be added to this
    // list as well as declared.
    BOOST_DESCRIBE_CLASS(Boutique, (), (duplicate), (), ())
  };
  Boutique boutique;
  BOOST_DESCRIBE_CLASS(DrawRules, (), (boutique), (), ())
};

const net::DrawCardCfgBundle& GetMachines() {
  return GetTable<net::DrawCardCfgBundle>("abDrawCfg");
}

// Returns 0 for an item without a row in the model table. GetCapsules uses the result as a group
// key, and GetSubstitute raises 0 to 1.
int GetRarity(int itemId) {
  const auto& models = GetTable<net::BasicResourceCfgBundle>("basicResourceCfg").AssetsModel;
  const auto* const model = engine::FindValue(models, itemId);
  return model ? static_cast<int>(model->Rarity) : 0;
}

// Charges the price of the machine's button and returns the number of draws. If that is not
// possible, refuses the request and returns 0.
int PayForDraws(Player& player, EventName event, const std::vector<net::CaptureCostCfg>& buttons,
                int type) {
  // The type comes from the request and may match no button. Such a request is refused before
  // anything is charged.
  const auto button = std::ranges::find_if(
      buttons, [&](const net::CaptureCostCfg& row) { return row.ClawType == type; });
  if (button == buttons.end()) {
    player.Refuse(event, NotPossible);
    return 0;
  }
  Rewards cost;
  AddRewards(cost, button->ClawCosts);
  if (Charge(player, cost)) return button->ClawCnt;
  player.Refuse(event, TooExpensive);
  return 0;
}

// Returns the species that the player has unlocked, by rarity.
engine::OrderedMap<int, std::vector<int>> GetCapsules(Player& player) {
  const int best = GetPush(player, Events::PvPInfoSync).seasonmaxtrophy();
  const auto& species = GetTable<net::AnimalCfgBundle>("abAnimalCfg_min1540").AnimalBasic;
  // A rarity without an unlocked species gets no key, so the groups made from this map are not
  // empty and ChooseSpecies can pick from each of them.
  engine::OrderedMap<int, std::vector<int>> capsules;
  for (const int model : GetMachines().DrawAnimalCfg.AnimalList) {
    if (species.at(model).UnlockHistoryTrophy <= best) capsules[GetRarity(model)].push_back(model);
  }
  return capsules;
}

// Chooses a species from `groups[chosen]`. A new player's first draws bring species that the player
// does not have yet, if necessary from other groups.
int ChooseSpecies(Player& player, const std::vector<std::vector<int>>& groups, std::size_t chosen,
                  const Rewards& drawn) {
  constexpr int FirstDraws = 5;
  std::vector<int> choice = groups[chosen];
  // ClawExp grows by one for each draw, but after the batch, so the draws of the current batch are
  // added here. With a balance of 3 and a batch of ten, the first two draws (3 + 0 and 3 + 1)
  // prefer new species, and the third (3 + 2) does not.
  if (GetBalance(player, ResType::ClawExp) + drawn.size() < FirstDraws) {
    std::set<int> known = GetModels(player);
    for (const Reward& athlete : drawn) known.insert(athlete.itemid());
    // Takes the species by value, so that erasing the known ones leaves the caller's group intact.
    const auto getNew = [&](std::vector<int> species) {
      std::erase_if(species, [&](int model) { return known.contains(model); });
      return species;
    };
    std::vector<int> newItems = getNew(choice);
    // Runs only if the chosen group has nothing new, and stops at the first group that has. If the
    // player knows every unlocked species, the choice stays with the chosen group.
    for (auto group = groups.begin(); newItems.empty() && group != groups.end(); ++group)
      newItems = getNew(*group);
    if (!newItems.empty()) choice = std::move(newItems);
  }
  return choice[player.GetWorld().random.Range(0, static_cast<int>(choice.size()))];
}

void DrawAthletes(Player& player, const ClawRandomReq& request) {
  const net::CaptureRandomCfg& machine = GetMachines().DrawAnimalCfg;
  const int count =
      PayForDraws(player, Events::ClawRandomCatchReward, machine.ClawCostCfg, request.clawtype());
  if (count == 0) return;
  std::vector<std::vector<int>> groups;
  std::vector<int> weights;
  for (const auto& [rarity, models] : GetCapsules(player)) {
    groups.push_back(models);
    // Must stay parallel to `groups`, because the index that ChooseByWeight returns for the
    // weights selects the group. Rarities that are still locked add no weight, so the others share
    // their odds.
    weights.push_back(machine.AnimalRarityWeightCfg.at(rarity));
  }
  engine::Random& random = player.GetWorld().random;
  Rewards athletes, experience;
  for (int i = 0; i < count; ++i) {
    const int species = ChooseSpecies(player, groups, ChooseByWeight(random, weights), athletes);
    Reward& athlete = *athletes.Add();
    athlete.set_itemid(species);
    athlete.set_itemcnt(1);
  }
  // Added after the loop, because ChooseSpecies already counts the athletes of this batch. Raising
  // the balance during the loop would count them twice.
  AddReward(experience, ResType::ClawExp, count);
  ChangeBalances(player, experience);
  CountAction(player, TaskAction::capture, count);
  Grant(player, athletes, net::ItemChangeType::CawRandomType);
}
const Route drawAthletes(Events::ClawRandomCatchReward, &DrawAthletes);

void DrawClothes(Player& player, const ClawRandomReq& request) {
  const net::CaptureSkinCfg& machine = GetMachines().DrawSkinCfg;
  const int count = PayForDraws(player, Events::ClawRandomSkinReward, machine.ClawSkinCostCfg,
                                request.clawtype());
  if (count == 0) return;
  std::vector<int> rates;
  for (const net::RewardRatio& row : machine.ClawSkinRatioCfg) rates.push_back(row.Rate);
  ItemChangeResp result;
  result.set_rewardtype(static_cast<int>(net::ItemChangeType::ClawSkinItem));
  // One-of-a-kind items of this batch. GetBalance does not show them until ChangeBalances has run
  // after the loop.
  std::set<int> drawn;
  Rewards rewards;
  for (int i = 0; i < count; ++i) {
    const net::RewardRatio& row =
        machine.ClawSkinRatioCfg[ChooseByWeight(player.GetWorld().random, rates)];
    Reward& reward = *result.add_changes();
    reward.set_itemid(row.Id);
    reward.set_itemcnt(row.Count);
    // If a skin that the player lacks comes up twice in a batch, the first insertion succeeds and
    // the balance is 0, so the skin is kept. The second insertion fails, and that draw brings the
    // substitute.
    if (IsOneOfAKind(row.Id) && (!drawn.insert(row.Id).second || GetBalance(player, row.Id) > 0)) {
      TransformItem& change = *result.add_transformitems();
      // Each draw adds exactly one change, so the draw's number is also the position of its entry
      // in the changes.
      change.set_index(i);
      *change.mutable_before() = reward;
      // `reward` refers to the entry in the result, so this replaces the item there, too. The
      // original must be copied to `before` first.
      reward = GetSubstitute(row.Id);
      *change.mutable_after() = reward;
    }
    AddReward(rewards, reward.itemid(), reward.itemcnt());
  }
  ChangeBalances(player, rewards);
  player.Push(Events::ItemChange, result);
}
const Route drawClothes(Events::ClawRandomSkinReward, &DrawClothes);

}  // namespace

bool IsOneOfAKind(int itemId) {
  // The main type of an item is the remainder of its id.
  const auto type = static_cast<core::ResMainType>(itemId % core::GameConfig::INT_HUNDRED);
  return type == core::ResMainType::Skin || type == core::ResMainType::Fashion;
}

void MakeDrawAffordable(Player& player) {
  Rewards missing;
  // Looks at the first button's price, so the table needs at least one button. If an item costs 10
  // and the player has 4, 6 are added; with 12, the difference is negative and becomes 0.
  for (const core::RewardData& cost : GetMachines().DrawAnimalCfg.ClawCostCfg.front().ClawCosts) {
    AddReward(missing, cost.ItemId,
              std::max<std::int64_t>(0, cost.ItemCnt - GetBalance(player, cost.ItemId)));
  }
  if (!missing.empty()) ChangeBalances(player, missing);
}

Reward GetSubstitute(int itemId) {
  const auto& gifts = GetServerRules<DrawRules, "draws.json">().boutique.duplicate;
  Rewards gift;
  // Items without a rarity use the gift for rarity 1. The lookup throws for a rarity that
  // draws.json does not list, and only the first reward of the list is returned.
  AddRewards(gift, gifts.at(std::max(1, GetRarity(itemId))));
  return gift.at(0);
}

}  // namespace racer::server
