/*
 * Turns a machine's list of athletes and its rarity weights into drop rates. Athletes are grouped
 * by rarity and sorted, then the weights of the rarities open at the given trophy count are added
 * up, and each weight becomes a share of that sum. The sum must be complete before any share is
 * computed, hence the two loops.
 */
#include "athletes/capture/capture_rates.h"

#include "engine/base/find_value.h"
#include "net/config/boot_config_manager.h"
#include "ui/items/res_display_handler.h"

namespace racer::athletes {

namespace {

using Animals = std::vector<const net::AnimalBasicInfoCfg*>;

engine::OrderedMap<net::RarityType, Animals> GroupByRarity(const std::vector<std::int32_t>& ids) {
  const auto& species = net::BootConfigManager::Animal->AnimalBasic;
  engine::OrderedMap<net::RarityType, Animals> groups;
  for (const std::int32_t id : ids) {
    const auto* const animal = engine::FindValue(species, id);
    // Skipping unknown IDs before touching the map means that a group is never empty, which the
    // calls to front() in GetAnimalRates rely on.
    if (!animal) continue;
    groups[ui::ResDisplayHandler::GetRarity(id)].push_back(animal);
  }
  for (auto& [rarity, animals] : groups) {
    std::ranges::sort(animals, [](const auto* a, const auto* b) {
      return std::pair(a->UnlockHistoryTrophy, a->ModelId) <
             std::pair(b->UnlockHistoryTrophy, b->ModelId);
    });
  }
  return groups;
}

}  // namespace

std::vector<GachaRateGroup> GetAnimalRates(const net::CaptureRandomCfg& machine,
                                           std::int32_t maxTrophy) {
  std::vector<GachaRateGroup> rates;
  std::int32_t fullWeight = 0;
  for (const auto& [rarity, animals] : GroupByRarity(machine.AnimalList)) {
    GachaRateGroup& group = rates.emplace_back();
    group.Rarity = rarity;
    group.StarNum = animals.front()->InitStar;
    // The athletes are sorted by the trophies that unlock them. If the first is locked, all are.
    const auto* const weight =
        engine::FindValue(machine.AnimalRarityWeightCfg, static_cast<std::int32_t>(rarity));
    // A locked rarity, or one without a weight, keeps a rate of 0 and adds nothing to the sum.
    if (animals.front()->UnlockHistoryTrophy <= maxTrophy && weight) {
      group.Rate = *weight;
    }
    fullWeight += group.Rate;
    for (const auto* animal : animals) group.Animals.push_back({animal->ModelId, 1, 0});
  }
  std::ranges::sort(rates, [](const auto& a, const auto& b) { return a.Rarity > b.Rarity; });
  for (GachaRateGroup& group : rates) {
    // With open weights 60 and 30 the sum is 90, so the rates become 66666 and 33333 after
    // truncation.
    const float share =
        fullWeight > 0 ? static_cast<float>(group.Rate) * 100'000 / static_cast<float>(fullWeight)
                       : 0;
    group.Rate = static_cast<std::int32_t>(share);
    for (net::RewardRatio& animal : group.Animals) {
      animal.Rate = static_cast<std::int32_t>(share / static_cast<float>(group.Animals.size()));
    }
  }
  return rates;
}

}  // namespace racer::athletes
