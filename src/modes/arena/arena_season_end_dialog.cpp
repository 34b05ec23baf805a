/*
 * Plays the end of a season as one timed sequence: the badge for the old score, the rewards one by
 * one, a flash that reveals the new stage, and at last the way to continue. Show fills in the old
 * score, and ShowReward hides the parts before it builds the sequence. Appended steps follow each
 * other and set its length, while inserted fades overlay its beginning.
 */
#include "modes/arena/arena_season_end_dialog.h"

#include "core/audio/audio_controller.h"
#include "economy/resources/reward_display_item.h"
#include "engine/effects/particle_system.h"
#include "engine/scene/copy.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/layout.h"
#include "engine/widgets/scroll_view.h"
#include "modes/arena/arena_stage_item.h"
#include "modes/arena/arena_util.h"
#include "progression/stages/stage_display_item.h"

namespace racer::modes {

using engine::Ease;
using engine::Tween;

RACER_COMPONENT(ArenaSeasonEndDialog);

void ArenaSeasonEndDialog::Show() {
  Dialog::Show();
  const std::int32_t score = dialogContext.ArenaSettlementResult.OldScore;
  arenaStageItem->Setup(score, true);
  arenaStageItem->SetProgressText(std::to_string(score));
  ShowReward();
}

// The callbacks of both animations use this dialog, so neither may run on after it is gone.
void ArenaSeasonEndDialog::OnDestroyed() {
  rewardSeq.Kill();
  continueAnim.Kill();
}

void ArenaSeasonEndDialog::PrepareAnimation() {
  for (const auto& group : {bgCanvasGroup, wrappedSliderCanvas, rewardCanvas}) group->SetAlpha(0);
  // Only the width starts at zero, so the title unfolds sideways.
  titleText->SetLocalScale({0, 1, 1});
  arenaStageItem->GetStageIcon().GetTransform().SetLocalScale(0);
  continueObj->GetObject().SetActive(false);
  continueButton->SetActive(false);
}

void ArenaSeasonEndDialog::ShowReward() {
  progression::StageDisplayItem& badge = arenaStageItem->GetStageIcon();
  // Must be read before PrepareAnimation sets the scale to 0. Otherwise the badge would grow from
  // 0 to 0 and stay invisible.
  const engine::Vector3 badgeScale = badge.GetTransform().GetLocalScale();
  PrepareAnimation();
  rewardSeq = engine::Sequence(*this);
  rewardSeq.Append(Tween::Scale(badge, badgeScale, 1 / 3.0f).SetEase(animationCurve));
  AppendRewards();
  AppendNewStage();
  AppendContinue();
  // These times count from the start of the sequence, so it doesn't matter that the calls come
  // last. The fades end at 0.8 seconds, while the first rewards already appear.
  rewardSeq.Insert(0, Tween::Fade(*bgCanvasGroup, 1, 0.3f))
      .Insert(0.2f, Tween::ScaleX(*titleText, 1, 0.3f).SetEase(Ease::OutBack))
      .Insert(0.3f, Tween::Fade(*wrappedSliderCanvas, 1, 0.3f))
      .Insert(0.5f, Tween::Fade(*rewardCanvas, 1, 0.3f));
}

void ArenaSeasonEndDialog::AppendRewards() {
  for (const core::RewardData& reward : dialogContext.ArenaSettlementResult.RewardList) {
    // The callback keeps the index instead of a reference into the list, because the list can move
    // its elements as it grows.
    const std::size_t index = rewardDisplayList.size();
    auto& cell = engine::Instantiate(*rewardPrefab, &rewardContent->GetObject())
                     .Require<economy::RewardDisplayItem>();
    cell.SetDisplayMode(ui::CountDisplayMode::MinFormat);
    cell.Setup(reward);
    // All cells are created up front but stay hidden until their turn. With the badge taking 1/3
    // second, three rewards appear after about 0.43, 0.53 and 0.63 seconds.
    cell.GetObject().SetActive(false);
    rewardDisplayList.emplace_back(&cell);
    rewardSeq.AppendInterval(ShowRewardInterval).AppendCallback([this, index] {
      RewardAnim(index);
    });
  }
}

void ArenaSeasonEndDialog::RewardAnim(std::size_t index) {
  economy::RewardDisplayItem& cell = *rewardDisplayList[index];
  cell.GetObject().SetActive(true);
  cell.GetTransform().SetLocalScale(0.2f);
  core::AudioController::PlayShotWithLoad("SFX_Chest_Open_Plain_1");
  // The cell grows from 0.2 to 1.15 and settles at 1, in 0.23 seconds altogether.
  engine::Sequence(cell)
      .Append(Tween::Scale(cell, 1.15f, 0.13f))
      .Append(Tween::Scale(cell, 1, 0.1f));
  // If the row is too long, keeps the newest cell visible.
  engine::RebuildLayout(*rewardContent);
  // Relies on the layout rebuilt just before, since showing the cell can change the width. A row
  // that fits keeps its position.
  if (rewardContent->GetWidth() <= scroll->GetViewport().GetWidth()) return;
  // Pivot and anchors on the right edge with an offset of 0 align the end of the row with the
  // right edge of its parent.
  rewardContent->SetPivot({1, 0.5f});
  rewardContent->SetAnchors({1, 0.5f}, {1, 0.5f});
  rewardContent->SetAnchoredPosition({0, 0});
}

// Replaces the badge while a white flash covers it.
void ArenaSeasonEndDialog::AppendNewStage() {
  const std::int32_t score = dialogContext.ArenaSettlementResult.NewScore;
  // After three rewards, the cover starts to fade in at about 1.13 seconds, is opaque at 1.33,
  // when the callback runs, and is gone at 1.63.
  rewardSeq.AppendInterval(0.5f)
      .Append(Tween::Fade(*whiteCover, 1, 0.2f))
      .AppendCallback([this, score] {
        uiParticle->Restart();
        arenaStageItem->Setup(score, true);
      })
      .Append(Tween::Fade(*whiteCover, 0, 0.3f));
}

void ArenaSeasonEndDialog::AppendContinue() {
  rewardSeq.AppendInterval(1 / 3.0f).AppendCallback([this] {
    continueObj->GetObject().SetActive(true);
    // Activated only now, so the button can't end the dialog before the new stage has been shown.
    continueButton->SetActive(true);
    continueObj->SetLocalScale(0);
    // Kept apart from rewardSeq because the pulse never ends. The handle first holds the growth to
    // full size and then the pulse, so OnDestroyed stops whichever is running.
    continueAnim =
        engine::Sequence(*this).Append(Tween::Scale(*continueObj, 1, 0.2f)).OnComplete([this] {
          continueAnim = Tween::Scale(*continueObj, 1.2f, 0.5f)
                             .SetLoops(engine::Endless, engine::LoopType::BackAndForth);
        });
  });
}

void ArenaSeasonEndDialog::OnContinue() { Close(); }

}  // namespace racer::modes
