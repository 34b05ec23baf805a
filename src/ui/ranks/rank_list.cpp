/*
 * Fills a ranking list and slides its first rows in. The panel binds each row to its data and
 * hands it a shared RankAnimCtx, from which new rows draw staggered delays. Once all delays have
 * been returned, the animation is switched off for good.
 */
#include "ui/ranks/rank_list.h"

#include "engine/ui/canvas.h"
#include "engine/widgets/list_view.h"

namespace racer::ui {

using engine::Tween;

RACER_COMPONENT(RankOSAPanel);

float RankAnimCtx::GetAddDelayTime() {
  return std::exchange(nextDelayTime, nextDelayTime + everyDelayDuration);
}

void RankAnimCtx::ReturnDelayTime() {
  nextDelayTime -= everyDelayDuration;
  // With steps of 0.06, three rows get 0, 0.06 and 0.12, and nextDelayTime is 0.18. Three returns
  // bring it back to about 0; half a step allows for rounding.
  if (nextDelayTime < everyDelayDuration / 2) UseListAnim = false;
}

void RankRow::Enter(std::shared_ptr<RankAnimCtx> ctx, bool isNew) {
  // Must precede the new context, because killing a delayed animation returns its delay to the old
  // one.
  ResetAnim();
  rankAnimCtx = std::move(ctx);
  if (isNew && rankAnimCtx->UseListAnim) PlayAnim();
}

void RankRow::ResetAnim() {
  listAnim.Kill();
  sliding->SetAnchoredX(0);
}

void RankRow::PlayAnim() {
  sliding->SetAnchoredX(rankAnimCtx->StartX);
  isDelayed = true;
  listAnim = engine::Sequence(*this)
                 .AppendInterval(rankAnimCtx->GetAddDelayTime())
                 .AppendCallback([this] { EndDelay(); })
                 .Append(Tween::AnchoredMoveX(*sliding, 0, rankAnimCtx->ListAnimDuration))
                 .OnKill([this] { EndDelay(); });
}

void RankRow::EndDelay() {
  // Runs after the delay and again on a kill; the flag lets only the first call return the delay.
  if (std::exchange(isDelayed, false)) rankAnimCtx->ReturnDelayTime();
}

void RankOSAPanel::OnCreated() { list->bind = engine::Bind<&RankOSAPanel::BindRow>(this); }

void RankOSAPanel::InitCtx() {
  const auto* const canvas = GetComponentInParent<engine::Canvas>();
  rankAnimCtx = std::make_shared<RankAnimCtx>(
      RankAnimCtx{useListAnim, canvas ? canvas->GetRootCanvas().GetRect().GetWidth() : 0,
                  ListAnimDuration, everyDelayDuration});
}

void RankOSAPanel::SetItems(int count, ShowRow show) {
  // Set before the list changes, because BindRow uses it.
  showRow = std::move(show);
  if (!rankAnimCtx) InitCtx();
  const int before = list->GetCount();
  if (before > 0 && count > before) {
    list->Append(count - before);
  } else {
    list->SetCount(count, count == before);
  }
}

void RankOSAPanel::BindRow(engine::SceneObject& row, int item) {
  showRow(row, item);
  // Compared before showedIndex is raised, so rows that are scrolled back into view do not slide
  // in again.
  row.Require<RankRow>().Enter(rankAnimCtx, item > showedIndex);
  showedIndex = std::max(showedIndex, item);
}

}  // namespace racer::ui
