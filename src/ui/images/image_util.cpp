/*
 * Sets local icons on an image at once and hands other addresses to the web loader, with the
 * default sprite as loading and error picture. Unknown icons fall back to the default or to a
 * shared transparent sprite. Separately, AlphaHitMinimum passes its threshold to its images on
 * creation.
 */
#include "ui/images/image_util.h"

#include "engine/base/log.h"
#include "engine/data/assets.h"
#include "ui/images/web_image_loader.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(AlphaHitMinimum);

void ImageUtil::SetWebSpriteAuto(Image& image, const std::string& spritePath) {
  SetWebSpriteAuto(image, spritePath, image.GetSprite());
}

void ImageUtil::SetWebSpriteAuto(Image& image, const std::string& spritePath,
                                 const Ref<Sprite>& defaultSprite) {
  if (spritePath.empty()) return;
  // Comes before the local branch too, or an earlier download could finish later and replace the
  // icon.
  WebImageLoader::CancelFor(image);
  if (spritePath.starts_with(LocalPrefix)) {
    // Shows the default sprite if the icon is unknown. Another player's newer version of the game
    // may have more icons.
    const auto name = std::string_view(spritePath).substr(LocalPrefix.size());
    const bool isKnown = HasAsset<Sprite>(name) || !defaultSprite;
    image.SetSprite(isKnown ? Ref(&GetAssetIcon(name)) : defaultSprite);
    return;
  }
  WebImageLoader::Get()
      ->SetUrl(spritePath)
      .SetLoadingImage(defaultSprite)
      .SetErrorImage(defaultSprite)
      .Into(image)
      .Start();
}

Sprite& ImageUtil::GetAssetIcon(std::string_view assetsName) {
  if (Sprite* icon = FindAsset<Sprite>(assetsName)) return *icon;
  static Ref<Texture> nothing;
  static Ref<Sprite> empty;
  // Made on first use and again if the texture has been destroyed; the old sprite goes too, as it
  // refers to that texture.
  if (!nothing) {
    constexpr std::byte clear[4]{};
    nothing = &Texture::Create(1, 1, PixelFormat::Rgba8, clear);
    Destroy(empty);
    empty = new Sprite(nothing, {0, 0, 1, 1});
  }
  return *empty;
}

void AlphaHitMinimum::OnCreated() {
  if (images.empty()) return LogError("The images array is null.");
  for (const Ref<Image>& image : images) {
    if (image) {
      image->SetHitThreshold(alphaMinimum);
    } else {
      LogError("An image in the images array is null.");
    }
  }
}

}  // namespace racer::ui
