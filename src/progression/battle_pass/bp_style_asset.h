#pragma once

#include <string>

#include "engine/base/ordered_map.h"
#include "net/config/data_asset.h"

namespace racer::progression {

// How a season of the pass looks: templates that draw its pictures, and faces of the style guide.
struct BpStyleAsset {
  std::string ShopBanner = "pass/art_base";      // its card in the shop
  std::string ShopBannerBottom;                  // in front of the great prize on that card
  std::string TitleObject = "pass/title";        // bears the season's name there
  std::string PopupBanner = "pass/art_base";     // the offer, without athletes
  std::string DetailBannerBg = "pass/art_base";  // the head of the pass
  std::string CloseIcon = "berry";               // the offer's close button
  std::string MainRewardBg = "sun";              // the names of its great rewards
  std::string SubRewardBg;                       // the cells of the others; empty: by their rarity
  std::string PayDialogKey = "BattlePassPayDialog";
  std::string ShopGoodItemStyle = "season_pass";
};
BOOST_DESCRIBE_STRUCT(BpStyleAsset, (),
                      (ShopBanner, ShopBannerBottom, TitleObject, PopupBanner, DetailBannerBg,
                       CloseIcon, MainRewardBg, SubRewardBg, PayDialogKey, ShopGoodItemStyle))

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
