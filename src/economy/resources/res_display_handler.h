#pragma once

#include <string>

#include "net/config/athlete_records.h"
#include "net/config/player_records.h"

namespace racer::economy {

// How items are called and pictured, by item id; athletes' species and skins are items too.
struct ResDisplayHandler {
  static constexpr const char* ResIconUnknown = "res_icon_unknown";

  // Null for an unknown item.
  static const net::AssetsModel* GetAssetsModel(std::int32_t itemId);
  // The name of its icon.
  static std::string IconAddress(std::int32_t itemId);
  // The name of the template that shows it in 3D.
  static std::string ModelAddress(std::int32_t itemId);
  // In the player's language; empty for an unknown item.
  static std::string GetNameText(std::int32_t itemId);
  static std::string GetDescText(std::int32_t itemId);
  static net::RarityType GetRarity(std::int32_t itemId);
  // As the style guide calls it: "none", "common", "rare", "epic", "legendary".
  static std::string GetRarityStyle(std::int32_t itemId);
};

}  // namespace racer::economy
