/*
 * Finds the item in the battle config and returns the value of its first PowerEnhance effect, or 0
 * if the item or such an effect is missing.
 */
#include "athletes/widgets/item_power.h"

#include "net/config/boot_config_manager.h"

namespace racer::athletes {

std::int32_t GetItemPower(std::int32_t itemId) {
  const auto& items = net::BootConfigManager::Battle->ItemSkillCfg;
  const auto item =
      std::ranges::find_if(items, [&](const net::GameItemCfg& one) { return one.Id == itemId; });
  if (item == items.end()) return 0;
  for (const net::EffectData& effect : item->Effects) {
    if (effect.Type == net::EffectType::PowerEnhance) return effect.ParamData.Value;
  }
  return 0;
}

}  // namespace racer::athletes
