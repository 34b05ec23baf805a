#pragma once

#include "core/services/manager.h"
#include "net/config/boot_bundles.h"
#include "net/config/deferred.h"

namespace racer::net {

// The configuration tables that most features read. Each is decoded on first use:
//   for (const MapData& map : BootConfigManager::Map->MapData) …
class BootConfigManager : public core::Manager {
 public:
  static ConfigDeferred<AnimalCfgBundle> Animal;
  static ConfigDeferred<AnimalTraits> AnimalTrait;
  static ConfigDeferred<CosmeticsCfgBundle> Cosmetics;
  static ConfigDeferred<MapCfgBundle> Map;
  static ConfigDeferred<BattleCfgBundle> Battle;
  static ConfigDeferred<PvpCfgBundle> Pvp;
  static Deferred<StageMap> StageCfg;  // the rows of Pvp by stage
  static ConfigDeferred<ArenaCfgBundle> Arena;
  static ConfigDeferred<DrawCardCfgBundle> DrawCard;
  static ConfigDeferred<SocialCfgBundle> Social;
  static ConfigDeferred<PlayerLevelCfgBundle> PlayerLevel;
  static ConfigDeferred<ModuleCfgBundle> Module;
  static ConfigDeferred<ResourceCfgBundle> Resource;
  static ConfigDeferred<BasicResourceCfgBundle> BasicResource;
  static ConfigDeferred<BeatRunCfgBundle> BeatRun;
};

}  // namespace racer::net
