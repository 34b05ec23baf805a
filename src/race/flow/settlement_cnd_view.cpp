/*
 * Shows one pooled row for each star condition. Each Setup of the view hides the rows in the pool
 * and then fills one for every view model.
 */
#include "race/flow/settlement_cnd_view.h"

#include "core/services/context.h"
#include "engine/render/texture.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "progression/unlock/main_game.h"

namespace racer::race {

RACER_COMPONENT(SettlementCndItem);
RACER_COMPONENT(SettlementCndView);

void SettlementCndItem::Setup(const CompleteStarVm& vm) {
  descText->SetText(vm.DescTxt);
  if (vm.StarSprite) {
    starIcon->SetSprite(vm.StarSprite);
    goalIcon->SetSprite(vm.StarSprite);
  }
  starRect->GetObject().SetActive(vm.StarEnable);
}

void SettlementCndView::Setup(const std::vector<CompleteStarVm>& viewModels) {
  InitItemPool();
  CreateItems(viewModels);
}

void SettlementCndView::InitItemPool() {
  // The pool is made only once, so the first Setup fixes the row template for the life of the
  // view. Without a MainGame service, the race counts as a normal one and uses itemPrefab.
  if (!itemPool) {
    auto* const mainGame = core::Context::FindService<progression::MainGame>();
    const bool isActivity = mainGame && mainGame->IsActivityGameType();
    const auto& row = isActivity ? activityItemPrefab : itemPrefab;
    itemPool.emplace(row->GetComponent<SettlementCndItem>());
  }
  itemPool->HideAll();
}

void SettlementCndView::CreateItems(const std::vector<CompleteStarVm>& viewModels) {
  for (const CompleteStarVm& vm : viewModels) {
    itemPool->InstantiateOne(itemContent->GetObject()).Setup(vm);
  }
}

}  // namespace racer::race
