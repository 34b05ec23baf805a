#pragma once

#include "engine/scene/scene_object.h"

namespace racer::engine {
class Text;
}

namespace racer::roster {

// The name, rarity and description of something to wear. Templates omit what they don't show.
class AssetRarityView : public engine::Component {
 public:
  // Hides the view if the item has no rarity.
  void Setup(std::int32_t itemId);

 private:
  engine::Ref<engine::SceneObject> rarityPanel;  // a tag in the colors of the rarity
  engine::Ref<engine::Text> rarityText, nameText, descText;

  BOOST_DESCRIBE_CLASS(AssetRarityView, (Component), (), (),
                       (rarityPanel, rarityText, nameText, descText))
};

}  // namespace racer::roster
