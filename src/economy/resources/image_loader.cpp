/*
 * Puts item icons on interface images and on sprites in the scene. Both kinds get the icon's
 * address from ResDisplayHandler, so an item looks the same in either place.
 */
#include "economy/resources/image_loader.h"

#include "engine/data/assets.h"
#include "engine/effects/sprite_renderer.h"
#include "ui/images/image_util.h"

namespace racer::economy {

using ui::ImageUtil;
using ui::ResDisplayHandler;

void ImageLoader::SetResIconSprite(engine::Image& image, std::int32_t itemId,
                                   ui::IconDisplayMode mode) {
  image.SetSprite(&ImageUtil::GetAssetIcon(ResDisplayHandler::IconAddress(itemId, mode)));
}

void ImageLoader::SetResIconSprite(engine::SpriteRenderer& renderer, std::int32_t itemId,
                                   ui::IconDisplayMode mode) {
  renderer.sprite = &ImageUtil::GetAssetIcon(ResDisplayHandler::IconAddress(itemId, mode));
}

void ImageLoader::SetAthleteIconSprite(engine::Image& image, std::int32_t modelId,
                                       std::int32_t skinId) {
  const net::AssetsModel* skin = ResDisplayHandler::GetAssetsModel(skinId);
  // Checks for the skin before reading its icon. If the skin is unknown or its picture is not
  // among the assets, the model's icon is shown instead.
  const bool hasPicture = skin && engine::HasAsset<engine::Sprite>(skin->Icon);
  SetResIconSprite(image, hasPicture ? skinId : modelId);
}

}  // namespace racer::economy
