/*
 * Shows and hides the trait tag with a short move and change of scale. Setup records the resting
 * position and scale, and both animations are worked out from these rather than from the current
 * state, so interrupting one does not shift the tag for good.
 */
#include "athletes/traits/athlete_trait_tip.h"

#include "engine/data/assets.h"
#include "engine/text/style_guide.h"
#include "ui/items/res_display_handler.h"

namespace racer::athletes {

RACER_COMPONENT(AthleteTraitTip);

using engine::Tween;
using ui::ResDisplayHandler;

namespace {

constexpr float AniDuration = 0.2f;

}  // namespace

void AthleteTraitTip::Setup() {
  originScale = GetTransform().GetLocalScale();
  originPos = GetTransform().GetLocalPosition();
}

void AthleteTraitTip::SetTrait(int traitType) {
  const auto& guide = engine::StyleGuide::Get();
  const auto look = guide.FindTones(ResDisplayHandler::GetRarityStyle(traitType));
  // Without tones for the rarity, the panel keeps its previous color.
  if (look) panelRenderer->color = look->top;
  panelMarkRenderer->sprite =
      engine::FindAsset<engine::Sprite>(ResDisplayHandler::IconAddress(traitType));
  spriteText->SetText(ResDisplayHandler::GetNameText(traitType));
}

void AthleteTraitTip::ShowTrait() {
  // Stops a hide in progress, whose completion would switch the tag off again.
  animSeq.Kill();
  GetObject().SetActive(true);
  GetTransform().SetLocalScale(0);
  // Only y is animated back, so move should have no x or z part.
  GetTransform().SetLocalPosition(originPos - move);
  animSeq = engine::Sequence(*this)
                .Append(Tween::LocalMoveY(*this, originPos.y, AniDuration))
                .Join(Tween::Scale(*this, originScale, AniDuration));
}

void AthleteTraitTip::HideTrait() {
  animSeq.Kill();
  if (!GetObject().IsActive()) return;
  // Jumps to 0.5 above the resting place by default, then sinks back while shrinking.
  GetTransform().SetLocalPosition(originPos + move);
  animSeq = engine::Sequence(*this)
                .Append(Tween::LocalMoveY(*this, originPos.y, AniDuration))
                .Join(Tween::Scale(*this, 0, AniDuration))
                .OnComplete([this] { GetObject().SetActive(false); });
}

}  // namespace racer::athletes
