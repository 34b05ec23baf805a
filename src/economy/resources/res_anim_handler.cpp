/*
 * Decides whether received rewards are presented full screen or fly to their counters as icons.
 * The full-screen route adds them to QueuedRewards in CurrencyManager, and ShowQueuedRewards()
 * takes them out once nothing is in the way. ShowNext() then links the dialogs through their
 * confirm actions, and ends by flying the icons of the whole batch.
 */
#include "economy/resources/res_anim_handler.h"

#include "core/dialog/dialog.h"
#include "core/loading/transitions.h"
#include "core/services/context.h"
#include "economy/collect/collector_manager.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/resources_screens.h"
#include "engine/loop/time.h"
#include "engine/task/waits.h"
#include "ui/items/res_display_handler.h"
#include "ui/loading/scene_mag.h"

namespace racer::economy {

using core::RewardData;

namespace {

engine::Task<> ShowLater(engine::Ref<engine::Tracked> screen, double end,
                         ResAnimHandler::Rewards rewards) {
  // Keeps watch on the service during the wait: if it is gone by the end, the rewards are dropped.
  const engine::Ref login = core::Context::FindService<CurrencyManager>();
  co_await engine::Until([&] { return !screen || engine::Time::UnscaledNow() >= end; });
  if (login) ResAnimHandler::ShowAnim(rewards, pb::ResourceAnimationNone);
}

}  // namespace

void ResAnimHandler::ShowAnimAfter(engine::Ref<engine::Tracked> screen, float seconds,
                                   Rewards rewards) {
  engine::StartTask(
      ShowLater(std::move(screen), engine::Time::UnscaledNow() + seconds, std::move(rewards)));
}

void ResAnimHandler::ShowAnim(const Rewards& rewards, pb::ResourceAnimationType type) {
  // Types other than the two explicit ones count as automatic. One reward with a model then sends
  // the whole batch full screen, where ShowReward() passes over those without a model.
  const bool isAutomatic =
      type != pb::ResourceAnimationFullScreen && type != pb::ResourceAnimationFly;
  const bool isFullScreen = isAutomatic
                                ? std::ranges::any_of(rewards, &ResAnimHandler::Prioritize3D)
                                : type == pb::ResourceAnimationFullScreen;
  isFullScreen ? ShowAnim3d(rewards) : ShowAnim2d(rewards);
}

bool ResAnimHandler::Prioritize3D(const RewardData& reward) {
  return reward.GetMainType() != core::ResMainType::Digital &&
         ui::ResDisplayHandler::Supports3D(reward.ItemId);
}

void ResAnimHandler::ShowAnim3d(const Rewards& rewards) {
  Rewards& waiting = core::Context::Services<CurrencyManager>().QueuedRewards;
  waiting.insert(waiting.end(), rewards.begin(), rewards.end());
  ShowQueuedRewards();
}

ResAnimHandler::Rewards ResAnimHandler::TakeQueuedRewards() {
  auto* const currency = core::Context::FindService<CurrencyManager>();
  return currency ? std::exchange(currency->QueuedRewards, {}) : Rewards();
}

void ResAnimHandler::ShowQueuedRewards() {
  const auto& scenes = ui::SceneMag::Instance();
  const auto fade = core::TransitionFade::Instance();  // closes all dialogs when it ends
  if (scenes.IsLoading() || scenes.IsCurrent(ui::Scenes::c_RunCamp) ||
      core::Dialog<>::AreRewardsDelayed() || (fade && fade->IsUnderWay())) {
    return;  // the lobby calls ShowQueuedRewards() later
  }
  if (core::IsOpen<ResDetailDialog>() || core::IsOpen<RewardListDialog>()) return;
  const Rewards rewards = TakeQueuedRewards();
  if (!rewards.empty()) ShowNext(rewards, 0);
}

void ResAnimHandler::ShowNext(Rewards rewards, std::size_t index) {
  // Rewards that arrived while the last dialog was open join this run. If two were shown and one
  // has arrived, index 2 is now below the size of 3, and the new one is presented too.
  const Rewards later = TakeQueuedRewards();
  rewards.insert(rewards.end(), later.begin(), later.end());
  if (index < rewards.size()) {
    // The lambda copies the list, because this call has returned by the time the player confirms.
    return ShowReward(rewards[index], [=] { ShowNext(rewards, index + 1); });
  }
  ShowAnim2d(rewards);
}

void ResAnimHandler::ShowReward(const RewardData& reward, std::function<void()> onConfirm) {
  if (!ui::ResDisplayHandler::Supports3D(reward.ItemId)) return onConfirm();
  ResDetailCtx ctx;
  ctx.RewardData = reward;
  ctx.OnConfirmAction = std::move(onConfirm);
  core::OpenOnce<ResDetailDialog>(std::move(ctx));
}

void ResAnimHandler::ShowAnim2d(const Rewards& rewards) {
  // Adds up repeated items so that each has one starting value. With a balance of 500 after gains
  // of 50 and 30, the counter starts at 420; handled separately, they would start it at 450 and
  // 470.
  engine::OrderedMap<std::int32_t, std::int32_t> gains;
  for (const RewardData& reward : rewards) gains[reward.ItemId] += reward.ItemCnt;
  auto& collector = CollectorManager::Instance();
  for (const auto& [itemId, count] : gains) {
    const RewardData gain{itemId, count};
    if (auto* const counter = collector.FindCollectUIUpdater(gain.GetResType())) {
      counter->SetUpdateOriginValue(CalOriValue(gain));
    }
    collector.Show({.ResData = gain});
  }
}

std::int64_t ResAnimHandler::CalOriValue(const RewardData& reward) {
  // The balance already includes the reward, so the previous value is found by subtracting it.
  return std::int64_t{ResHandler::GetResCnt(reward.GetResType())} - reward.ItemCnt;
}

}  // namespace racer::economy
