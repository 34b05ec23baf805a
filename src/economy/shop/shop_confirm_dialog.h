/*
 * Declares the dialog that asks a player to confirm a purchase, and the styles it can take on. The
 * caller describes the goods, the price and the action in a ShopConfirmCtx, and the dialog only
 * displays them and runs the action on confirmation.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "economy/shop/shop_screens.h"

namespace racer::roster {
class AssetRarityView;
}  // namespace racer::roster
namespace racer::engine {
class Image;
class LocalisedText;
class Shape;
class Text;
}  // namespace racer::engine

namespace racer::economy {

class ResourceCostTips;
class ResStars;
class ShopExBanner;

// The dialog's appearance for goods of a style.
struct ShopConfirmStyle {
  // StyleId is compared with the style in the context. BgFill is for the panel and CloseFace for
  // the close button.
  std::string StyleId, BgFill, CloseFace;
  engine::Color TextColor;
};
BOOST_DESCRIBE_STRUCT(ShopConfirmStyle, (), (StyleId, BgFill, CloseFace, TextColor))

class ShopConfirmDialog : public core::Dialog<ShopConfirmCtx> {
 public:
  void Show() override;
  void OnConfirmClick();

 protected:
  void OnShowComplete() override;

 private:
  void ShowStyle();
  void ShowReward();
  void ShowAnimal();

  engine::Ref<engine::Image> rewardIcon;
  engine::Ref<engine::LocalisedText> title;
  // The first three are hidden for animals, and animalName is hidden for everything else.
  engine::Ref<engine::Text> rewardName, rewardDesc, rewardCount, animalName;
  engine::Ref<ResourceCostTips> resourceCostTips;
  engine::Ref<ShopExBanner> exBanner;
  engine::Ref<engine::Shape> panelImg, picture;
  // Must carry an AnimatedButton, whose face changes with the style.
  engine::Ref<engine::SceneObject> closeImg;
  std::vector<ShopConfirmStyle> styles;  // the first one is the default
  engine::Ref<roster::AssetRarityView> assetRarity;
  engine::Ref<ResStars> stars;

  BOOST_DESCRIBE_CLASS(ShopConfirmDialog, (Dialog<ShopConfirmCtx>), (OnConfirmClick), (),
                       (rewardIcon, title, rewardName, rewardDesc, rewardCount, animalName,
                        resourceCostTips, exBanner, panelImg, picture, closeImg, styles,
                        assetRarity, stars))
};

}  // namespace racer::economy
