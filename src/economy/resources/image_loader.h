#pragma once

#include "ui/items/res_display_handler.h"

namespace racer::engine {
class Image;
class SpriteRenderer;
}  // namespace racer::engine

namespace racer::economy {

// Sets the icons of items in views.
struct ImageLoader {
  static void SetResIconSprite(engine::Image& image, std::int32_t itemId,
                               ui::IconDisplayMode mode = ui::IconDisplayMode::normal);
  static void SetResIconSprite(engine::SpriteRenderer& renderer, std::int32_t itemId,
                               ui::IconDisplayMode mode = ui::IconDisplayMode::normal);
  // Shows the athlete in its skin, or as its species if the skin has no icon.
  static void SetAthleteIconSprite(engine::Image& image, std::int32_t modelId, std::int32_t skinId);
};

}  // namespace racer::economy
