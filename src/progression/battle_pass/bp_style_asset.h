#pragma once

#include <string>

#include "engine/base/ordered_map.h"
#include "net/config/data_asset.h"

namespace racer::progression {

// The look of a season's pass: templates for its images, and faces from the style guide.
struct BpStyleAsset {
  std::string ShopBanner = "pass/art_base";      // the card of the pass in the shop
  std::string ShopBannerBottom;                  // on the shop card, in front of the main reward
  std::string TitleObject = "pass/title";        // on the shop card, with the season's name
  std::string PopupBanner = "pass/art_base";     // the offer, without athletes
  std::string DetailBannerBg = "pass/art_base";  // the header of the pass
  std::string CloseIcon = "berry";               // the offer's close button
  std::string MainRewardBg = "sun";              // behind the names of the top rewards
  std::string SubRewardBg;                       // cells of the other rewards; empty: by rarity
  std::string PayDialogKey = "BattlePassPayDialog";
  std::string ShopGoodItemStyle = "season_pass";
};
BOOST_DESCRIBE_STRUCT(BpStyleAsset, (),
                      (ShopBanner, ShopBannerBottom, TitleObject, PopupBanner, DetailBannerBg,
                       CloseIcon, MainRewardBg, SubRewardBg, PayDialogKey, ShopGoodItemStyle))

// The styles of all seasons: assets/data/BpStyleAssetScriptable.json.
class BpStyleAssetScriptable : public net::ScripTableSingleton<BpStyleAssetScriptable> {
 public:
  engine::OrderedMap<std::string, BpStyleAsset> Styles;

 private:
  BOOST_DESCRIBE_CLASS(BpStyleAssetScriptable, (), (Styles), (), ())
};

struct BpStyleAssetUtil {
  static std::string StyleAssetPath(int sid) { return fmt::format("BpStyle_{}", sid); }
  // Returns "BpStyleBase" for seasons without their own style.
  static const BpStyleAsset& GetSidStyleAsset(int sid);
};

}  // namespace racer::progression
