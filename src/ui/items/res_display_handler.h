#pragma once

#include <string>

#include "core/items/reward_data.h"
#include "net/config/athlete_records.h"
#include "net/config/player_records.h"

namespace racer::ui {

enum class IconDisplayMode { normal = 0, large = 1 };
BOOST_DESCRIBE_ENUM(IconDisplayMode, normal, large)

// How the number of an item is written: "1234", "+1234", "x1234", not at all; and in short, as
// "x1.23K", either from 10,000 or (Min…) from 1,000 on.
enum class CountDisplayMode {
  None = 0,
  Plus = 1,
  Mul = 2,
  Hide = 3,
  MulNoFormat = 4,
  MulMinFormat = 5,
  MinFormat = 6
};
BOOST_DESCRIBE_ENUM(CountDisplayMode, None, Plus, Mul, Hide, MulNoFormat, MulMinFormat, MinFormat)

// How items are called and pictured, by item id; athletes' species and skins are items too.
struct ResDisplayHandler {
  static constexpr const char* ResIconUnknown = "res_icon_unknown";

  // Null for an unknown item.
  static const net::AssetsModel* GetAssetsModel(std::int32_t itemId);
  // The name of its icon.
  static std::string IconAddress(std::int32_t itemId,
                                 IconDisplayMode mode = IconDisplayMode::normal);
  // The name of the template that shows it in 3D.
  static std::string ModelAddress(std::int32_t itemId);
  // In the player's language; empty for an unknown item.
  static std::string GetNameText(std::int32_t itemId);
  static std::string GetDescText(std::int32_t itemId);
  static net::RarityType GetRarity(std::int32_t itemId);
  // As the style guide calls it: "none", "common", "rare", "epic", "legendary".
  static std::string GetRarityStyle(std::int32_t itemId);

  // Empty for what is one of a kind, such as skins.
  static std::string GetRewardCountText(const core::RewardData& reward, CountDisplayMode mode);
  // "1.23K"
  static std::string MinNumberFormat(std::int64_t number);
  // "5 Coins"
  static std::string GetResourcesNumDesc(const core::RewardData& reward);

  // Whether there is something to look at from all sides.
  static bool Supports3D(std::int32_t itemId);
  // Whether an athlete shows it: species, athletes and skins.
  static bool DisplayByAnimal(const core::RewardData& reward);
};

}  // namespace racer::ui
