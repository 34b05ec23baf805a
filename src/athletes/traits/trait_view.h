#pragma once

#include "engine/scene/scene_object.h"

namespace racer::engine {
class Icon;
class Shape;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

// An athlete's trait in the interface, in the colors of its rarity. A tap explains the trait.
// Templates omit what they don't show.
class TraitViewUGUI : public engine::Component {
 public:
  void SetTrait(std::pair<std::int32_t, std::int32_t> traitAndLevel);  // trait 0 hides the view

  void OnClick();

 private:
  engine::Ref<engine::Text> text;
  engine::Ref<engine::Shape> panelImg, panelMark;  // the frame; the icon's background
  engine::Ref<engine::Icon> panelMarkImg;
  // Keeps the text's own color, because the trait's color is too dark for a text over the scene.
  bool keepsColor = false;
  std::pair<std::int32_t, std::int32_t> shown;  // the trait and its level

  BOOST_DESCRIBE_CLASS(TraitViewUGUI, (Component), (OnClick), (),
                       (text, panelImg, panelMark, panelMarkImg, keepsColor))
};

// Explains a trait.
class TraitTipsPanel : public engine::Component {
 public:
  void SetTrait(std::pair<std::int32_t, std::int32_t> traitAndLevel);  // trait 0 hides the panel
  void CalLayout();

  void OnEnabled() override { CalLayout(); }

 private:
  engine::Ref<TraitViewUGUI> traitViewUGUI;
  engine::Ref<engine::SceneObject> rarityTag;
  engine::Ref<engine::Text> rarityText, traitDesc;

  BOOST_DESCRIBE_CLASS(TraitTipsPanel, (Component), (), (),
                       (traitViewUGUI, rarityTag, rarityText, traitDesc))
};

}  // namespace racer::athletes
