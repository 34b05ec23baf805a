/*
 * Decides which counter receives a reward's icons, when they start, and what happens if nothing
 * can fly. Show() picks the counter and calls Start() a frame later, which launches the icons and
 * brings the type's other counters up to date. Buffered rewards are merged by type, and a release
 * schedules a Show() for each with growing delays. The waiting runs on the CollectAnimHelper, so
 * it ends if that object is destroyed.
 */
#include "economy/collect/collector_manager.h"

#include "core/screen/ui_camera.h"
#include "core/settings/timer.h"
#include "economy/collect/collect_anim_helper.h"
#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "net/config/boot_config_manager.h"

namespace racer::economy {

using core::ResType;
using engine::Ref;

namespace {

constexpr float IntervalForSequence = 0.5f;  // seconds between buffered rewards

void Call(const std::function<void()>& action) {
  if (action) action();
}

// Whether the counter is on the screen. The home's inactive tabs are laid out beside the screen,
// together with their counters.
bool IsOnScreen(const ICollectUIUpdater& target) {
  const auto camera = core::UICamera::Current;
  // Without a camera the place cannot be judged, so the counter is taken as visible.
  if (!camera || !camera->UiCam) return true;
  const engine::Vector2 place(camera->UiCam->WorldToScreen(target.GetPosition()));
  // Clamping changes a point only if it lies outside the screen. On a screen 1080 pixels wide, x =
  // 1500 becomes 1080, so the counter is off the screen. Points on the edge count as inside.
  return place == glm::clamp(place, engine::Vector2(0), camera->UiCam->GetPixelSize());
}

}  // namespace

bool CollectorManager::IsCollected(ResType type) {
  return net::BootConfigManager::Resource->ResCollectAnimCfg.contains(type);
}

void CollectorManager::RegisterCollectTarget(ResType type, ICollectUIUpdater& target) {
  Targets& targets = collectUpdaters[type];
  // An unregistered counter is still in the list, at the front. Registering it again reactivates
  // it there, behind the counters that were registered after it.
  if (std::ranges::find(targets, &target) == targets.end()) {
    targets.push_back(&target);
  }
  target.Activated = true;
}

void CollectorManager::UnRegisterCollectTarget(ResType type, ICollectUIUpdater& target) {
  auto* const found = engine::FindValue(collectUpdaters, type);
  if (!found) return;
  // Moved to the front rather than removed, so that CallRealTimeSyncUpdaters() still reaches the
  // counter while it is inactive.
  std::erase(*found, &target);
  found->insert(found->begin(), &target);
  target.Activated = false;
}

void CollectorManager::DestroyCollectTarget(ResType type, ICollectUIUpdater& target) {
  if (auto* const found = engine::FindValue(collectUpdaters, type)) std::erase(*found, &target);
}

ICollectUIUpdater* CollectorManager::FindCollectUIUpdater(ResType type) {
  if (auto* const found = engine::FindValue(collectUpdaters, type)) {
    Targets& targets = *found;
    // Destroyed counters must go first, because the search below dereferences each entry.
    std::erase_if(targets, [](const auto& target) { return !target; });
    // Searches from the back, where the newest counters are. If A, B and C were registered in this
    // order and C is off the screen, B is chosen.
    const auto top = std::find_if(targets.rbegin(), targets.rend(), [](const auto& target) {
      return target->Activated && IsOnScreen(*target);
    });
    if (top != targets.rend()) return top->Get();
  }
  return DefaultUpdater.Get();
}

void CollectorManager::CallRealTimeSyncUpdaters(ResType type, const ICollectUIUpdater* except) {
  const auto* const found = engine::FindValue(collectUpdaters, type);
  if (!found) return;
  // Iterates over a copy, so that a counter may register or remove counters from within
  // ForceSyncUI() without invalidating the loop.
  const Targets targets = *found;
  for (const Ref<ICollectUIUpdater>& target : targets) {
    if (target && target != except) target->ForceSyncUI();
  }
}

void CollectorManager::Show(CollectorInfo info) {
  const ResType type = info.GetResourceType();
  // Chosen now, not in the next frame. If the counter is destroyed in between, the Ref is null and
  // Start() finishes without icons. Types that do not fly get null from the outset.
  const Ref<ICollectUIUpdater> target = IsCollected(type) ? FindCollectUIUpdater(type) : nullptr;
  const auto helper = CollectAnimHelper::Instance();
  // Without a helper there is no component to run the timer and nothing to create icons, so the
  // reward completes within this call.
  if (!helper) return Start(info, nullptr);
  core::Timer::ScheduleFrames(
      1, [this, info = std::move(info), target] { Start(info, target); }, *helper);
}

void CollectorManager::Start(const CollectorInfo& info, const Ref<ICollectUIUpdater>& target) {
  // Nothing can fly for zero or a negative amount. The counter still moves to the balance, for
  // example down after a deduction.
  if (info.ResData.ItemCnt < 1) {
    ReduceCollection(info);
    return;
  }
  Call(info.CollectCallback.onCollectBegin);
  // A target arrives here only through the timer that runs on the helper, so the helper exists.
  if (target) CollectAnimHelper::Instance()->ShowCollectItems(info, *target);
  // The target is left out because it must keep its earlier value until the first icon lands.
  CallRealTimeSyncUpdaters(info.GetResourceType(), target.Get());
  // From here on, the landing icons call the remaining callbacks. Going on would call the
  // completion callbacks twice.
  if (target) return;
  if (IsCollected(info.GetResourceType())) {
    engine::LogInfo(fmt::format("get collect target updater error. collector type :{}",
                                static_cast<int>(info.GetResourceType())));
  }
  // No icon will land, so completion is reported at once to keep callers from waiting.
  Call(info.CollectCallback.onCompleteAll);
  Call(info.CollectCallback.onCompleteUpdater);
}

ICollectUIUpdater* CollectorManager::ReduceCollection(const CollectorInfo& info) {
  const Ref<ICollectUIUpdater> target = FindCollectUIUpdater(info.GetResourceType());
  if (target) target->Reduce(info.CollectCallback.onCompleteUpdater);
  CallRealTimeSyncUpdaters(info.GetResourceType(), target.Get());
  Call(info.CollectCallback.onCompleteAll);
  return target.Get();
}

void CollectorManager::AddCollectActionBuffer(std::vector<CollectorInfo> infos) {
  // A stable sort keeps rewards of one type in their given order. This matters because merging
  // keeps the position and callbacks of the first.
  std::ranges::stable_sort(infos, [](const auto& a, const auto& b) {
    return a.GetResourceType() < b.GetResourceType();
  });
  for (CollectorInfo& info : infos) AddCollectActionBuffer(std::move(info));
}

void CollectorManager::AddCollectActionBuffer(CollectorInfo info) {
  for (CollectorInfo& waiting : collectActionBuffer) {
    if (waiting.GetResourceType() != info.GetResourceType()) continue;
    // Adds up only the amount: 200 and then 300 become one entry of 500, with the start position
    // and callbacks of the entry that was already waiting.
    waiting.ResData.ItemCnt += info.ResData.ItemCnt;
    return;
  }
  collectActionBuffer.push_back(std::move(info));
}

std::pair<bool, bool> CollectorManager::ReleaseCollectActionBuffer(
    std::function<void()> releaseComplete) {
  const auto helper = CollectAnimHelper::Instance();
  if (collectActionBuffer.empty() || !helper) {
    // Without a helper no timer can run, so the counters jump to the balance and the caller is
    // told immediately.
    ReleaseBuffer();
    Call(releaseComplete);
    return {false, false};
  }
  std::function<void()>& last = collectActionBuffer.back().CollectCallback.onCompleteAll;
  // Chains releaseComplete behind the last reward's own callback. This must happen before the
  // buffer is emptied below.
  last = [before = std::move(last), releaseComplete = std::move(releaseComplete)] {
    Call(before);
    Call(releaseComplete);
  };
  float delay = 0;
  bool rewardGrowth = false;
  // Empties the buffer before showing anything, so rewards added from now on belong to the next
  // release.
  for (CollectorInfo& info : std::exchange(collectActionBuffer, {})) {
    rewardGrowth |= info.ResData.ItemCnt > 0;
    // Types that do not fly take no time of their own. For a flying, a non-flying and another
    // flying type, the delays are 0, 0.5 and 0.5 seconds. The type is read here because info is
    // moved away below.
    const float interval = IsCollected(info.GetResourceType()) ? IntervalForSequence : 0;
    core::Timer::Schedule(
        delay, [this, info = std::move(info)] { Show(info); }, *helper);
    delay += interval;
  }
  return {true, rewardGrowth};
}

// Goes through the buffer, so rewards of one type are merged, and any that were already waiting
// are released along with these.
void CollectorManager::ShowCollectAnimations(const std::vector<core::RewardData>& rewards) {
  std::vector<CollectorInfo> infos;
  for (const core::RewardData& reward : rewards) infos.push_back({.ResData = reward});
  AddCollectActionBuffer(std::move(infos));
  ReleaseCollectActionBuffer({});
}

void CollectorManager::ReleaseBuffer() {
  // The callbacks of the dropped rewards are not called.
  for (const CollectorInfo& info : std::exchange(collectActionBuffer, {})) {
    CallRealTimeSyncUpdaters(info.GetResourceType());
  }
}

const CollectorInfo* CollectorManager::GetCollectorInfoFromBuffer(ResType type) const {
  // Merging leaves at most one entry per type, so the first match is the only one. The pointer is
  // valid until the buffer is released, and the amount behind it can still grow.
  const auto found = std::ranges::find_if(collectActionBuffer, [&](const CollectorInfo& info) {
    return info.GetResourceType() == type;
  });
  return found == collectActionBuffer.end() ? nullptr : &*found;
}

}  // namespace racer::economy
