/*
 * Provides the moving parts of a promotion: the progress within a stage, the badge's change, and a
 * panel that compares rewards. The badge and the panel return their tweens, so that a caller can
 * chain or join them in a longer sequence.
 */
#include "progression/stages/stage_promotion.h"

#include "engine/effects/particle_system.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "ui/items/res_display_handler.h"

namespace racer::progression {

using engine::Ease;
using engine::Tween;

RACER_COMPONENT(StagePromoBadge);
RACER_COMPONENT(StagePromoRewardItem);
RACER_COMPONENT(StagePromoRewardPanel);
RACER_COMPONENT(StagePromoContinueAnim);

float StagePromoVm::GetProgress(std::int32_t amount, const net::StageCfg& stage) {
  // An empty or reversed range counts as complete, which also keeps the divisor above zero.
  if (stage.End <= stage.Start) return 1;
  // In a stage from 100 to 300, 150 gives 0.25. Amounts outside the stage give values below 0 or
  // above 1.
  return static_cast<float>(amount - stage.Start) / static_cast<float>(stage.End - stage.Start);
}

Tween StagePromoBadge::Pulse() {
  // Scales relative to restScale, so that a badge whose normal scale is not 1 returns to its own
  // size.
  return engine::Sequence(*this)
      .Append(Tween::Scale(*stageRect, restScale * 1.25f, 1 / 15.0f))
      .Append(Tween::Scale(*stageRect, restScale, 1 / 6.0f));
}

Tween StagePromoBadge::Change(std::function<void()> showNewStage) {
  constexpr float Gathering = 1.5f;
  // The shaking and the white cover share the 1.5 s of Gathering. With the pause before and the
  // growth after, the burst comes at about 1.87 s.
  return engine::Sequence(*this)
      .AppendInterval(0.2f)
      .AppendCallback([this] { prepareParticle->Play(); })
      .Append(Tween::ShakePosition(*stageRect, {9, 9, 0}, Gathering, 14, 90, false))
      .Join(Tween::ShakeRotation(*stageRect, {0, 0, 7}, Gathering, 14, 90, false))
      .Join(Tween::Fade(*whiteCover, 1, Gathering).SetEase(Ease::InQuad))
      .Append(Tween::Scale(*stageRect, restScale * 2.0f, 1 / 6.0f))
      .AppendCallback([this, showNewStage = std::move(showNewStage)] {
        // The new stage is set while the white cover still hides the badge. Burst() then removes
        // the cover.
        showNewStage();
        Burst();
      })
      .AppendInterval(0.01f)
      .Append(Tween::Scale(*stageRect, restScale, 1 / 3.0f).SetEase(Ease::OutBack));
}

void StagePromoBadge::Burst() {
  whiteCover->SetAlpha(0);
  bombParticle->GetObject().SetActive(true);
  bombParticle->Restart();
  for (const auto& part : celebration) part->SetActive(true);
}

void StagePromoRewardItem::Setup(const core::RewardData& before, std::int32_t after) {
  iconImg->SetIcon(ui::ResDisplayHandler::IconAddress(before.ItemId));
  beforeValueText->SetText(std::to_string(before.ItemCnt));
  afterValueText->SetText(std::to_string(after));
}

void StagePromoRewardPanel::Setup(const std::string& title,
                                  const std::vector<core::RewardData>& before,
                                  const std::vector<core::RewardData>& after) {
  titleText->SetText(title);
  // The pool is created on first use and kept, so that later calls can reuse its items.
  if (!items) items.emplace(itemPre->GetComponent<StagePromoRewardItem>());
  // Clears what an earlier call has shown, which may have been more items.
  items->HideAll();
  for (const core::RewardData& old : before) {
    // Matches by item, not by position, because the lists can differ in order and length.
    const auto now =
        std::ranges::find_if(after, [&](const auto& item) { return item.ItemId == old.ItemId; });
    if (now != after.end()) items->InstantiateOne(*itemRoot).Setup(old, now->ItemCnt);
  }
}

Tween StagePromoRewardPanel::Bump() {
  return engine::Sequence(*this)
      .Append(Tween::Scale(*panelRect, 1.05f, 0.1f))
      .Append(Tween::Scale(*panelRect, 1, 0.1f));
}

void StagePromoContinueAnim::OnCreated() {
  Tween::Scale(*continueRect, 1.1f, 0.5f).SetLoops(engine::Endless, engine::LoopType::BackAndForth);
}

}  // namespace racer::progression
