/*
 * Shows the stars of a race as rows and animates them. Setup has to come first: it takes rows from
 * the pool and lets the layout place them. ShowStarAnim then moves the active rows aside, slides
 * them in and, after the last has arrived, scales up the new stars.
 */
#include "race/results/complete_star.h"

#include "engine/render/texture.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_groups.h"

namespace racer::race {

RACER_COMPONENT(CompleteStarItem);
RACER_COMPONENT(CompleteStarView);

using engine::Tween;

void CompleteStarItem::Setup(const CompleteStarVm& vm) {
  Vm = vm;
  starRect->GetObject().SetActive(vm.StarEnable);
  descText->SetText(vm.DescTxt);
  // Without a sprite, both images keep the one they have.
  if (vm.StarSprite) {
    starImg->SetSprite(vm.StarSprite);
    goalImg->SetSprite(vm.StarSprite);
  }
  if (vm.OnSetup) vm.OnSetup(*this);
}

void CompleteStarView::Setup(const std::vector<CompleteStarVm>& viewModels) {
  if (!itemPool) itemPool.emplace(starItemPre->GetComponent<CompleteStarItem>());
  // Returns the rows of an earlier Setup to the pool, so that they can be used again.
  itemPool->HideAll();
  for (const CompleteStarVm& vm : viewModels) {
    itemPool->InstantiateOne(itemContent->GetObject()).Setup(vm);
  }
  // Arranges the rows once. The layout then stays disabled, because it would undo their animation.
  layoutGroup->SetEnabled(true);
  engine::RebuildLayout(*itemContent);
  layoutGroup->SetEnabled(false);
}

Tween CompleteStarView::ShowStarAnim() {
  const Items items = itemPool ? itemPool->GetAllActivationItem() : Items();
  animSeq.Kill();
  animSeq = engine::Sequence(*this);
  animSeq.Append(PlayItemShowAnim(items)).Append(PlayStarShowAnim(items));
  return animSeq;
}

Tween CompleteStarView::PlayItemShowAnim(const Items& items) {
  Tween rows = engine::Sequence(*this);
  for (std::size_t i = 0; i < items.size(); ++i) {
    InitItemAnim(*items[i]);
    // The slides overlap: each row starts 0.1 seconds after the previous one, so three rows are
    // done after 0.45 seconds.
    rows.Insert(0.1f * static_cast<float>(i),
                Tween::AnchoredMoveX(*items[i], 0, 0.25f).SetEase(engine::Ease::OutBack));
  }
  return rows;
}

Tween CompleteStarView::PlayStarShowAnim(const Items& items) {
  Tween stars = engine::Sequence(*this);
  for (CompleteStarItem* item : items) {
    if (IsShowStarAnim(item->Vm)) stars.Append(Tween::Scale(item->GetStarRect(), 1, 0.15f));
  }
  return stars;
}

void CompleteStarView::InitItemAnim(CompleteStarItem& item) {
  item.GetRect().SetAnchoredX(item.GetRect().GetWidth());
  // Stars from earlier races are at full size from the start, since PlayStarShowAnim skips them.
  item.GetStarRect().SetLocalScale(IsShowStarAnim(item.Vm) ? 0.0f : 1.0f);
}

}  // namespace racer::race
