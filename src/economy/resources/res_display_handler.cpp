/*
 * Answers how an item is called, pictured and rated from its row in the boot config. Each function
 * finds the row through GetAssetsModel() and keeps no state, so the config must be loaded before
 * the first call. An id without a row gives a fallback instead of an error: the unknown icon's
 * name, an empty text or rarity 0.
 */
#include "economy/resources/res_display_handler.h"

#include "engine/data/localisation.h"
#include "net/config/boot_config_manager.h"

namespace racer::economy {

const net::AssetsModel* ResDisplayHandler::GetAssetsModel(std::int32_t itemId) {
  const auto& rows = net::BootConfigManager::BasicResource->AssetsModel;
  const auto row = rows.find(itemId);
  return row == rows.end() ? nullptr : &row->second;
}

std::string ResDisplayHandler::IconAddress(std::int32_t itemId) {
  const net::AssetsModel* row = GetAssetsModel(itemId);
  // A row with an empty icon name falls back as well, so the result is never empty.
  return row && !row->Icon.empty() ? row->Icon : ResIconUnknown;
}

std::string ResDisplayHandler::ModelAddress(std::int32_t itemId) {
  const net::AssetsModel* row = GetAssetsModel(itemId);
  return row && !row->ModelPrefab.empty() ? row->ModelPrefab : ResIconUnknown;
}

std::string ResDisplayHandler::GetNameText(std::int32_t itemId) {
  const net::AssetsModel* row = GetAssetsModel(itemId);
  return row ? engine::Localise(row->Name) : std::string();
}

std::string ResDisplayHandler::GetDescText(std::int32_t itemId) {
  const net::AssetsModel* row = GetAssetsModel(itemId);
  return row ? engine::Localise(row->Desc) : std::string();
}

net::RarityType ResDisplayHandler::GetRarity(std::int32_t itemId) {
  const net::AssetsModel* row = GetAssetsModel(itemId);
  // The clamp keeps GetRarityStyle() inside its five styles: a configured 7 counts as 4,
  // "legendary", and -1 as 0, "none".
  return static_cast<net::RarityType>(row ? std::clamp(row->Rarity, 0, 4) : 0);
}

std::string ResDisplayHandler::GetRarityStyle(std::int32_t itemId) {
  constexpr const char* styles[] = {"none", "common", "rare", "epic", "legendary"};
  return styles[static_cast<int>(GetRarity(itemId))];
}

}  // namespace racer::economy
