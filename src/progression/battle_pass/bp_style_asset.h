#pragma once

#include <string>

#include "engine/base/ordered_map.h"
#include "net/config/data_asset.h"

namespace racer::progression {

// How a season of the pass looks. The pictures are templates.
struct BpStyleAsset {
  std::string ShopBanner = "pass/art_base";      // its card in the shop
  std::string PopupBanner = "pass/art_base";     // the offer, without athletes
  std::string DetailBannerBg = "pass/art_base";  // the head of the pass
  std::string PayDialogKey = "BattlePassPayDialog";
  std::string ShopGoodItemStyle = "season_pass";
};
BOOST_DESCRIBE_STRUCT(BpStyleAsset, (),
                      (ShopBanner, PopupBanner, DetailBannerBg, PayDialogKey, ShopGoodItemStyle))

// The looks of all seasons: assets/data/BpStyleAssetScriptable.json.
class BpStyleAssetScriptable : public net::ScripTableSingleton<BpStyleAssetScriptable> {
 public:
  engine::OrderedMap<std::string, BpStyleAsset> Styles;

 private:
  BOOST_DESCRIBE_CLASS(BpStyleAssetScriptable, (), (Styles), (), ())
};

struct BpStyleAssetUtil {
  static std::string StyleAssetPath(int sid) { return fmt::format("BpStyle_{}", sid); }
  // "BpStyleBase" for a season without a look of its own.
  static const BpStyleAsset& GetSidStyleAsset(int sid);
};

}  // namespace racer::progression
