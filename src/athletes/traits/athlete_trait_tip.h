#pragma once

#include "engine/effects/sprite_renderer.h"
#include "engine/text/sprite_text.h"
#include "engine/tween/tween.h"

namespace racer::athletes {

// A tag over an athlete that names its trait, in the colours of its rarity; it pops up while the
// trait works.
class AthleteTraitTip : public engine::Component {
 public:
  engine::Vector3 move{0, 0.5f, 0};  // how far it rises

  // Keeps its place and size; before anything else.
  void Setup();
  void SetTrait(int traitType);
  void ShowTrait();
  void HideTrait();

  void OnDestroyed() override { animSeq.Kill(); }

 private:
  engine::Ref<engine::SpriteText> spriteText;
  engine::Ref<engine::SpriteRenderer> panelRenderer, panelMarkRenderer;
  engine::Vector3 originScale{1}, originPos{0};
  engine::Tween animSeq;

  BOOST_DESCRIBE_CLASS(AthleteTraitTip, (Component), (move), (),
                       (spriteText, panelRenderer, panelMarkRenderer))
};

}  // namespace racer::athletes
