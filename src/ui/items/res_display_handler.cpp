#include "ui/items/res_display_handler.h"

#include "core/kits/string_kit.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "net/config/boot_config_manager.h"
#include "ui/items/reward_data_ext.h"

namespace racer::ui {

using core::ResMainType;
using core::RewardData;
using core::StringKit;

const net::AssetsModel* ResDisplayHandler::GetAssetsModel(std::int32_t itemId) {
  const auto& rows = net::BootConfigManager::BasicResource->AssetsModel;
  return engine::FindValue(rows, itemId);
}

std::string ResDisplayHandler::IconAddress(std::int32_t itemId, IconDisplayMode mode) {
  const net::AssetsModel* row = GetAssetsModel(itemId);
  if (!row || row->Icon.empty()) return ResIconUnknown;
  return mode == IconDisplayMode::large ? row->Icon + "_large" : row->Icon;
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
  return static_cast<net::RarityType>(row ? std::clamp(row->Rarity, 0, 4) : 0);
}

std::string ResDisplayHandler::GetRarityStyle(std::int32_t itemId) {
  constexpr const char* styles[] = {"none", "common", "rare", "epic", "legendary"};
  return styles[static_cast<int>(GetRarity(itemId))];
}

std::string ResDisplayHandler::GetRewardCountText(const RewardData& reward, CountDisplayMode mode) {
  const ResMainType type = reward.GetMainType();
  if (type == ResMainType::Box || type == ResMainType::Fashion || type == ResMainType::Skin) {
    return {};
  }
  switch (mode) {
    case CountDisplayMode::Plus:
      return "+" + StringKit::NumberFormat(reward.ItemCnt);
    case CountDisplayMode::Mul:
      return "x" + StringKit::NumberFormat(reward.ItemCnt);
    case CountDisplayMode::Hide:
      return {};
    case CountDisplayMode::MulNoFormat:
      return "x" + std::to_string(reward.ItemCnt);
    case CountDisplayMode::MulMinFormat:
      return "x" + MinNumberFormat(reward.ItemCnt);
    case CountDisplayMode::MinFormat:
      return MinNumberFormat(reward.ItemCnt);
    default:
      return std::to_string(reward.ItemCnt);
  }
}

std::string ResDisplayHandler::MinNumberFormat(std::int64_t number) {
  return StringKit::NumberFormat(number, 1000);
}

std::string ResDisplayHandler::GetResourcesNumDesc(const RewardData& reward) {
  return fmt::format("{} {}", reward.ItemCnt, GetNameText(reward.ItemId));
}

bool ResDisplayHandler::Supports3D(std::int32_t itemId) {
  return RewardDataExt::ParseMainType(itemId) == ResMainType::Athlete ||
         ModelAddress(itemId) != ResIconUnknown;
}

bool ResDisplayHandler::DisplayByAnimal(const RewardData& reward) {
  const ResMainType type = reward.GetMainType();
  return type == ResMainType::Animal || type == ResMainType::Athlete || type == ResMainType::Skin;
}

}  // namespace racer::ui
