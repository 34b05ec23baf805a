#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/settings/game_config.h"
#include "engine/data/type_description.h"

namespace racer::economy {

// Where the tabs of a type are shown. The values are the server's.
enum class ShopTabType { None = 0, MainShop = 1, HomeLeft = 2, HomeRight = 3, ExBanner = 4 };
BOOST_DESCRIBE_ENUM(ShopTabType, None, MainShop, HomeLeft, HomeRight, ExBanner)

// A section of a shop.
struct TabViewModel {
  std::int32_t TabId = 0;
  std::string StyleId;
  ShopTabType ShopType = ShopTabType::None;
  bool DisplayNavbar = false;  // it has a navigation button
  std::int32_t OrderIndex = 0;
};

// A group of goods inside a section.
struct WindowViewModel {
  std::int32_t WindowId = 0;
  std::string StyleId;
  std::int64_t RefreshTs = 0;  // when its goods change, in server seconds; 0 or less: never
  std::int32_t OrderIndex = 0;
  std::vector<std::int32_t> GoodsIds;

  // The last two digits of the window ID are the tab ID.
  std::int32_t GetTabId() const { return WindowId % core::GameConfig::INT_HUNDRED; }
};

}  // namespace racer::economy
