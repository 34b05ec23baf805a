/*
 * Finds an athlete's trait and turns it into colors, texts and extra skill uses. The description
 * and the skill uses both rely on FindTraitEffects, which looks up the trait and then its level,
 * and they give an empty or zero result if it finds nothing. Colors depend on the rarity alone, so
 * they need no level.
 */
#include "roster/athletes/trait_util.h"

#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "net/config/boot_config_manager.h"
#include "roster/athletes/athlete_info.h"
#include "ui/items/res_display_handler.h"
#include "ui/toolkit/param_data_util.h"

namespace racer::roster {

namespace {

// The red part is not masked, so the number must not exceed 0xFFFFFF. 0x2E8A4C gives 46, 138 and
// 76, each divided by 255.
constexpr engine::Color FromRgb(int rgb) {
  return {(rgb >> 16) / 255.0f, (rgb >> 8 & 0xFF) / 255.0f, (rgb & 0xFF) / 255.0f};
}

}  // namespace

std::pair<std::int32_t, std::int32_t> TraitUtil::GetTrait(const AthleteInfo& athlete) {
  const auto& traits = athlete.BasicInfo.TraitDict;
  if (traits.empty()) return {};
  return *traits.begin();
}

std::string TraitUtil::GetTraitRarityDesc(net::RarityType rarity) {
  return engine::Localise(fmt::format("label_trait_rarity_{}", static_cast<int>(rarity)));
}

const TraitAsset& TraitUtil::GetTraitAsset(std::int32_t traitId) {
  // The entries are in the order of the rarities from 1 to 4. The array is static because the
  // method returns a reference into it.
  static const std::array<TraitAsset, 4> looks{
      TraitAsset{"common.edge", "common", "grass", FromRgb(0x2E8A4C)},
      TraitAsset{"rare.edge", "rare", "sky", FromRgb(0x2776C8)},
      TraitAsset{"epic.edge", "epic", "grape", FromRgb(0x5A3DBB)},
      TraitAsset{"legendary.edge", "legendary", "sun", FromRgb(0xA85F05)}};
  const int rarity = static_cast<int>(ui::ResDisplayHandler::GetRarity(traitId));
  // Rarities below 1 are raised to 1, which selects index 0. A rarity above 4 would need another
  // entry in the array.
  return looks[std::max(rarity, 1) - 1];
}

std::string TraitUtil::GetTraitDesc(std::int32_t traitId, std::int32_t traitLv) {
  const net::AssetsModel* item = ui::ResDisplayHandler::GetAssetsModel(traitId);
  const auto* effects = FindTraitEffects(traitId, traitLv);
  if (!item || !effects) return {};
  std::vector<std::string> strengths;
  for (const net::EffectData& effect : *effects) {
    // The strengths are passed in the order of the effects in the table, so the placeholders of
    // the localised text must follow that order.
    strengths.push_back(ui::ParamDataUtil::FormatToText(effect.ParamData));
  }
  const std::vector<engine::FormatArgument> arguments(strengths.begin(), strengths.end());
  return engine::FormatWith(engine::Localise(item->Desc), arguments);
}

const std::vector<net::EffectData>* TraitUtil::FindTraitEffects(std::int32_t traitId,
                                                                std::int32_t traitLv) {
  const auto& traits = *net::BootConfigManager::AnimalTrait;
  const auto* const trait = engine::FindValue(traits, static_cast<net::TraitType>(traitId));
  if (!trait) return nullptr;
  const auto& levels = trait->EffectLvList;
  const auto level =
      std::ranges::find_if(levels, [&](const auto& row) { return row.Lv == traitLv; });
  return level == levels.end() ? nullptr : &level->EffectList;
}

std::int32_t TraitUtil::GetTraitSkillTimesAdd(const AthleteInfo& athlete, std::int32_t baseCnt) {
  const auto [traitId, traitLv] = GetTrait(athlete);
  const auto* effects = FindTraitEffects(traitId, traitLv);
  if (!effects) return 0;
  std::int32_t added = 0;
  for (const net::EffectData& effect : *effects) {
    // Integer division drops a fraction of a use.
    const std::int32_t count = effect.ParamData.Value / core::GameConfig::INT_TEN_THOUSAND;
    if (effect.Type == net::EffectType::EffectNaturalSkillCnt) added += count;
    // This effect sets the number of uses instead of adding to it, so the base is subtracted: with
    // a base of 2, setting 5 adds 3. Combined with an effect that adds 1, the result is 4, and the
    // athlete has 6 uses.
    if (effect.Type == net::EffectType::EffectSetNaturalSkillCnt) added += count - baseCnt;
  }
  return added;
}

}  // namespace racer::roster
