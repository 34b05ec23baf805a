#pragma once

#include "engine/effects/sprite_renderer.h"
#include "engine/text/sprite_text.h"
#include "engine/tween/tween.h"

namespace racer::athletes {

// A tag above an athlete with the name of its trait, in the colors of its rarity. Shown while the
// trait is active.
class AthleteTraitTip : public engine::Component {
 public:
  engine::Vector3 move{0, 0.5f, 0};  // how far it rises

  // Stores the original position and scale. Call this first.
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
