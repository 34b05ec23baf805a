/*
 * Lays out the drifting lines of the star strip. Setup fills pooled items and measures their
 * widths; SetupMove then places them from left to right, each relative to the one before, and
 * returns where the last one ends. Setup must come first, because placement relies on the measured
 * lengths.
 */
#include "modes/pvp/pvp_complete_star.h"

#include "engine/render/texture.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"

namespace racer::modes {

RACER_COMPONENT(PvpCompleteStarItem);
RACER_COMPONENT(PvpCompleteStarView);

using engine::Vector2;

void PvpCompleteStarItem::Setup(const PvpCompleteStarVm& vm, Vector2 heightParams) {
  constexpr float Gap = 100;
  height = heightParams.x;
  contentHeight = static_cast<int>(heightParams.y);
  descText->SetText(vm.DescTxt);
  if (vm.StarSprite) starImg->SetSprite(vm.StarSprite);
  starRect->GetObject().SetActive(vm.StarEnable);
  if (vm.OnSetup) vm.OnSetup(*this);
  // The width read next must reflect the text, star and OnSetup changes made above.
  engine::RebuildLayout(*contentRect);
  Length = contentRect->GetWidth() + Gap;
  GetRect().SetWidth(Length);
}

float PvpCompleteStarItem::ShowAt(int index, const PvpCompleteStarItem& lastItem, int baseOffset) {
  auto y = static_cast<float>(random.Range(0, contentHeight));
  if (index == 0) {
    GetRect().SetAnchoredPosition({0, y});
    return Length;
  }
  const Vector2 last = lastItem.GetRect().GetAnchoredPosition();
  const float length = lastItem.Length;
  const int end = static_cast<int>(last.x + length);
  // A line may start from the middle of the previous one, shifted by baseOffset. With the previous
  // line at 0 and 400 long, the range runs from 200 to 400, or from 350 to 550 with an offset of
  // 150.
  const int middle = static_cast<int>(last.x + 0.5 * length);
  // Places this line directly after the previous line if the strip is only one line high.
  const int x = contentHeight > 0 ? random.Range(middle + baseOffset, end + baseOffset) : end;
  if (x <= end) {
    // Moves this line up or down if it would cover the previous line.
    const bool isNearStart = x < static_cast<int>(length / 1.3 + last.x);
    // The more the lines overlap, the larger the step. Say the previous line is at (0, 50) and 400
    // long, height is 40 and the strip is 200 high. A start at x 250 is below 307, so the step is
    // 64. A y of 60 lies between -14 and 178 and must change: side -1 gives -14, outside the
    // strip, so the line goes to 114.
    const float step = isNearStart ? height * 1.6f : height;
    if (last.y - step <= y && y <= last.y + 2 * step) {
      const float side = random.Range(0, 2) == 0 ? 1.0f : -1.0f;
      y = last.y + step * side;
      if (y < 0 || y > static_cast<float>(contentHeight)) y = last.y - step * side;
    }
  }
  GetRect().SetAnchoredPosition({static_cast<float>(x), y});
  return Length + static_cast<float>(x);
}

void PvpCompleteStarView::Setup(const std::vector<PvpCompleteStarVm>& viewModels) {
  // The pool is created on first use; until then SetupMove finds no items and returns 0.
  if (!itemPool) itemPool.emplace(starItemPre->GetComponent<PvpCompleteStarItem>());
  itemPool->HideAll();
  for (const PvpCompleteStarVm& vm : viewModels) {
    itemPool->InstantiateOne(itemContent->GetObject()).Setup(vm, heightParams);
  }
}

float PvpCompleteStarView::SetupMove() {
  const auto items =
      itemPool ? itemPool->GetAllActivationItem() : std::vector<PvpCompleteStarItem*>();
  // Spreads the lines further apart when there are fewer than four.
  const int baseOffset = items.size() < 4 ? 150 : 0;
  float end = 0;
  for (std::size_t i = 0; i < items.size(); ++i) {
    // The first item is passed as its own predecessor, which ShowAt ignores for index 0.
    end = items[i]->ShowAt(static_cast<int>(i), *items[i == 0 ? 0 : i - 1], baseOffset);
  }
  return end;
}

}  // namespace racer::modes
