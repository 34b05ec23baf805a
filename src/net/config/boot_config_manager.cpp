/*
 * Defines the shared configuration tables and ties each to the ConfigType it is decoded from.
 * StageCfg is the exception: ParseStageCfg derives it from the rows of Pvp. The definitions only
 * register their sources, and decoding waits for the first use.
 */
#include "net/config/boot_config_manager.h"

#include "core/services/player_services.h"
#include "net/config/config_type.h"

namespace racer::net {
namespace {

std::shared_ptr<const StageMap> ParseStageCfg() {
  auto stages = std::make_shared<StageMap>();
  // Reading Pvp here decodes that table first if nothing has used it yet.
  for (const StageCfg& row : BootConfigManager::Pvp->StageCfg) {
    // Checked before the assignment, because operator[] would silently replace the earlier row.
    // Two rows for stage 5 thus stop the parse.
    if (stages->contains(row.Stage)) {
      throw std::runtime_error(fmt::format("Duplicate stage {} in its table", row.Stage));
    }
    (*stages)[row.Stage] = row;
  }
  // Returned as a pointer to const, so readers share one map that they cannot change.
  return stages;
}

}  // namespace

ConfigDeferred<AnimalCfgBundle> BootConfigManager::Animal(ConfigType::AnimalCfg);
ConfigDeferred<AnimalTraits> BootConfigManager::AnimalTrait(ConfigType::AnimalTraitCfg);
ConfigDeferred<CosmeticsCfgBundle> BootConfigManager::Cosmetics(ConfigType::CosmeticsCfg);
ConfigDeferred<MapCfgBundle> BootConfigManager::Map(ConfigType::MapCfg);
ConfigDeferred<BattleCfgBundle> BootConfigManager::Battle(ConfigType::BattleCfg);
ConfigDeferred<PvpCfgBundle> BootConfigManager::Pvp(ConfigType::PvpCfg);
// Takes a function instead of a ConfigType, as there is no separate table for it.
Deferred<StageMap> BootConfigManager::StageCfg(&ParseStageCfg);
ConfigDeferred<ArenaCfgBundle> BootConfigManager::Arena(ConfigType::ArenaCfg);
ConfigDeferred<DrawCardCfgBundle> BootConfigManager::DrawCard(ConfigType::DrawCardCfg);
ConfigDeferred<SocialCfgBundle> BootConfigManager::Social(ConfigType::SocialCfg);
ConfigDeferred<PlayerLevelCfgBundle> BootConfigManager::PlayerLevel(ConfigType::PlayerLevelCfg);
ConfigDeferred<ModuleCfgBundle> BootConfigManager::Module(ConfigType::ModuleCfg);
ConfigDeferred<ResourceCfgBundle> BootConfigManager::Resource(ConfigType::ResourceCfg);
// The one table here whose ConfigType is not named after its member.
ConfigDeferred<BasicResourceCfgBundle> BootConfigManager::BasicResource(ConfigType::GameCsvCfg);
ConfigDeferred<BeatRunCfgBundle> BootConfigManager::BeatRun(ConfigType::BeatRunCfg);

RACER_PLAYER_SERVICE(BootConfigManager);

}  // namespace racer::net
