#pragma once

#include "engine/scene/scene_object.h"

namespace racer::engine {
class Text;
}

namespace racer::roster {

// Name, rarity and description of a thing to wear; templates leave out what they don't show.
class AssetRarityView : public engine::Component {
 public:
  // Hidden for an item without rarity.
  void Setup(std::int32_t itemId);

 private:
  engine::Ref<engine::SceneObject> rarityPanel;  // a tag in the colours of the rarity
  engine::Ref<engine::Text> rarityText, nameText, descText;

  BOOST_DESCRIBE_CLASS(AssetRarityView, (Component), (), (),
                       (rarityPanel, rarityText, nameText, descText))
};

}  // namespace racer::roster
