#pragma once

#include <string>

#include "core/items/reward_data.h"
#include "net/config/athlete_records.h"
#include "net/config/player_records.h"

namespace racer::ui {

enum class IconDisplayMode { normal = 0, large = 1 };
BOOST_DESCRIBE_ENUM(IconDisplayMode, normal, large)

// How the amount of an item is written: "1234" (None), "+1234", "x1234", or not at all. Plus and
// Mul shorten it from 10,000 on, as in "x12.3K", and the Min formats from 1,000 on.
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

// Names, icons and models of items, by item id. Species and skins of athletes are items, too.
struct ResDisplayHandler {
  static constexpr const char* ResIconUnknown = "res_icon_unknown";

  // Returns null if the item is unknown.
  static const net::AssetsModel* GetAssetsModel(std::int32_t itemId);
  // Returns the name of the item's icon.
  static std::string IconAddress(std::int32_t itemId,
                                 IconDisplayMode mode = IconDisplayMode::normal);
  // Returns the name of the template that shows the item in 3D.
  static std::string ModelAddress(std::int32_t itemId);
  // Returns the name in the player's language; empty for an unknown item.
  static std::string GetNameText(std::int32_t itemId);
  static std::string GetDescText(std::int32_t itemId);
  static net::RarityType GetRarity(std::int32_t itemId);
  // The name in the style guide: "none", "common", "rare", "epic", "legendary".
  static std::string GetRarityStyle(std::int32_t itemId);

  // Returns an empty text for items whose amount is not shown, such as skins.
  static std::string GetRewardCountText(const core::RewardData& reward, CountDisplayMode mode);
  // "1.23K"
  static std::string MinNumberFormat(std::int64_t number);
  // "5 Coins"
  static std::string GetResourcesNumDesc(const core::RewardData& reward);

  // Whether there is a 3D model of the item.
  static bool Supports3D(std::int32_t itemId);
  // Whether an athlete displays the item: species, athletes and skins.
  static bool DisplayByAnimal(const core::RewardData& reward);
};

}  // namespace racer::ui
