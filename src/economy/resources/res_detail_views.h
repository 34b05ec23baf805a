#pragma once

#include "core/items/reward_data.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

namespace racer::roster {
class AssetRarityView;
struct AthleteInfo;
}  // namespace racer::roster
namespace racer::engine {
class Image;
class Text;
}  // namespace racer::engine

namespace racer::economy {

// Details of a new athlete: its name, stars, and trait with description.
class ResDetailAnimalView : public engine::Component {
 public:
  void Setup(const roster::AthleteInfo& athlete);
  // Makes the stars pop up one by one.
  void ShowStar();

  void OnDestroyed() override { starSequence.Kill(); }

 private:
  void ShowTrait(std::pair<std::int32_t, std::int32_t> traitAndLevel);

  engine::Ref<engine::Text> animalName, traitName, traitRarity, traitDesc;
  engine::Ref<engine::SceneObject> traitTipsPanel, rarityTag;
  engine::Ref<engine::Image> traitIcon;
  engine::Ref<engine::SceneObject> starRow;  // one slot per star; the star is the slot's last child
  int stars = 0;
  engine::Tween starSequence;

  BOOST_DESCRIBE_CLASS(ResDetailAnimalView, (Component), (), (),
                       (animalName, traitName, traitRarity, traitDesc, traitTipsPanel, rarityTag,
                        traitIcon, starRow))
};

// Details of a new item: its name, count, and either description or rarity.
class ResDetailItemView : public engine::Component {
 public:
  void ShowItemUI(const core::RewardData& reward);

 private:
  engine::Ref<engine::Text> itemNameText, itemDescText, itemNumText;
  engine::Ref<engine::SceneObject> fashionUIObj;
  engine::Ref<roster::AssetRarityView> assetRarity;

  BOOST_DESCRIBE_CLASS(ResDetailItemView, (Component), (), (),
                       (itemNameText, itemDescText, itemNumText, fashionUIObj, assetRarity))
};

}  // namespace racer::economy
