#pragma once

#include "engine/ui/image.h"

namespace racer::ui {

// Shows images that are identified by a string, such as the avatars of players and clans.
class ImageUtil {
 public:
  static constexpr std::string_view LocalPrefix = "local://";

  // The path is a web address, or "local://" and the name of a game icon, which is shown at once.
  // The default sprite is shown while the image loads and if that fails. If it is omitted, the
  // current sprite stays. Reused rows must pass a default sprite, or they would show the previous
  // player's image. An empty path changes nothing.
  static void SetWebSpriteAuto(engine::Image& image, const std::string& spritePath);
  static void SetWebSpriteAuto(engine::Image& image, const std::string& spritePath,
                               const engine::Ref<engine::Sprite>& defaultSprite);

  // Returns the game's icon of that name, or a transparent sprite.
  static engine::Sprite& GetAssetIcon(std::string_view assetsName);
};

// Lets touches through where images are transparent.
class AlphaHitMinimum : public engine::Component {
 public:
  void OnCreated() override;

 private:
  std::vector<engine::Ref<engine::Image>> images;
  float alphaMinimum = 1;  // touches pass through pixels with a lower alpha

  BOOST_DESCRIBE_CLASS(AlphaHitMinimum, (Component), (), (), (images, alphaMinimum))
};

}  // namespace racer::ui
