#pragma once

#include "ui/items/res_display_handler.h"

namespace racer::engine {
class Image;
class SpriteRenderer;
}  // namespace racer::engine

namespace racer::economy {

// Puts the pictures of items into views.
struct ImageLoader {
  static void SetResIconSprite(engine::Image& image, std::int32_t itemId,
                               ui::IconDisplayMode mode = ui::IconDisplayMode::normal);
  static void SetResIconSprite(engine::SpriteRenderer& renderer, std::int32_t itemId,
                               ui::IconDisplayMode mode = ui::IconDisplayMode::normal);
  // An athlete in its skin, or as its species when the skin has no picture of its own.
  static void SetAthleteIconSprite(engine::Image& image, std::int32_t modelId, std::int32_t skinId);
};

}  // namespace racer::economy
