/*
 * Finds where an item can be obtained and acts on it. The general source is looked up first,
 * because it holds the ids that lead to the task and the goods.
 */
#include "athletes/dress_up/dress_up_source.h"

#include "core/services/context.h"
#include "economy/resources/source_manager.h"
#include "economy/shop/goods_manager.h"
#include "economy/shop/shop_handler.h"
#include "progression/tasks/task_manager.h"

namespace racer::athletes {

using core::Context;
using economy::ResSourceHandler;
using progression::TaskManager;

DressUpSource::DressUpSource(std::int32_t itemId)
    : GeneralSource(ResSourceHandler::GetSourceDefault(itemId)) {
  if (!GeneralSource) return;
  // Without a task service, TaskSource stays null and the shop is still tried.
  const auto* const tasks = Context::FindService<TaskManager>();
  if (tasks) TaskSource = tasks->FindTask(GeneralSource->taskgroupid(), GeneralSource->taskid());
  const auto* const shop = Context::FindService<economy::GoodsManager>();
  if (shop) ShopSource = shop->GetGoodsViewModel(GeneralSource->goodsid());
}

bool DressUpSource::CanClaim() const {
  return TaskSource && TaskSource->Status == economy::RewardStatus::CanClaim;
}

void DressUpSource::Go() const {
  if (TaskSource) {
    // An unfinished task ends here. It does not fall through to the shop, even if the item is for
    // sale.
    if (CanClaim()) Context::Services<TaskManager>().OnClaimTask(*TaskSource);
  } else if (ShopSource) {
    economy::ShopHandler::OnPurchaseClick(ShopSource);
  } else if (LeadsElsewhere()) {
    ResSourceHandler::Redirect(*GeneralSource);
  }
}

}  // namespace racer::athletes
