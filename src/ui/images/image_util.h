#pragma once

#include "engine/ui/image.h"

namespace racer::ui {

// Pictures that are told by a text, as those of players and clans.
class ImageUtil {
 public:
  static constexpr std::string_view LocalPrefix = "local://";

  // "local://" and the name of one of the game's icons, which shows at once, or a web address. The
  // default one stands in while the picture loads and when that fails; it is what the image shows
  // now unless told. Rows that are used again tell it, or they would show their last player's. An
  // empty path changes nothing.
  static void SetWebSpriteAuto(engine::Image& image, const std::string& spritePath);
  static void SetWebSpriteAuto(engine::Image& image, const std::string& spritePath,
                               const engine::Ref<engine::Sprite>& defaultSprite);

  // The game's icon of that name, or one that shows nothing.
  static engine::Sprite& GetAssetIcon(std::string_view assetsName);
};

// Lets touches through where pictures are transparent.
class AlphaHitMinimum : public engine::Component {
 public:
  void OnCreated() override;

 private:
  std::vector<engine::Ref<engine::Image>> images;
  float alphaMinimum = 1;  // pixels that are more transparent are let through

  BOOST_DESCRIBE_CLASS(AlphaHitMinimum, (Component), (), (), (images, alphaMinimum))
};

}  // namespace racer::ui
