#pragma once

#include <deque>
#include <vector>

#include "economy/collect/collect_target.h"
#include "economy/collect/collector_info.h"
#include "engine/base/object.h"
#include "engine/base/ordered_map.h"
#include "engine/base/singleton.h"

namespace racer::economy {

// Keeps track of the counters on the screen and flies reward icons to them. Never changes a
// balance: the server has already sent it. Callers first set the counter back by the reward
// (SetUpdateOriginValue), and it counts up again when the icons land.
//
//   CollectorManager::Instance().Show({.ResData = {201, 500}, .From = chest.GetPosition()});
class CollectorManager : public engine::Singleton<CollectorManager> {
 public:
  // Receives icons that have no counter on the screen. Set by the latest DefaultUpdater.
  engine::Ref<ICollectUIUpdater> DefaultUpdater;

  // Icons fly to the most recently registered counter that is on the screen. Registering a counter
  // again does not change its position.
  void RegisterCollectTarget(core::ResType type, ICollectUIUpdater& target);
  // Deactivates the counter, and gives it the lowest priority. It receives no icons until it is
  // registered again.
  void UnRegisterCollectTarget(core::ResType type, ICollectUIUpdater& target);
  void DestroyCollectTarget(core::ResType type, ICollectUIUpdater& target);
  // Returns the counter to which icons fly, or null if there is none.
  ICollectUIUpdater* FindCollectUIUpdater(core::ResType type);
  // Makes all counters of the type show the balance at once, except one that will count to it.
  void CallRealTimeSyncUpdaters(core::ResType type, const ICollectUIUpdater* except = nullptr);

  // Starts in the next frame. Rewards that do not fly update their counters without animation.
  void Show(CollectorInfo info);
  // Counts to the balance without icons. Returns the counter, or null if there is none.
  ICollectUIUpdater* ReduceCollection(const CollectorInfo& info);

  // Buffer rewards, merged by type, until ReleaseCollectActionBuffer() shows them one after
  // another.
  void AddCollectActionBuffer(std::vector<CollectorInfo> infos);
  void AddCollectActionBuffer(CollectorInfo info);
  // Returns whether anything was released, and whether any of it has a positive amount.
  std::pair<bool, bool> ReleaseCollectActionBuffer(std::function<void()> releaseComplete);
  void ShowCollectAnimations(const std::vector<core::RewardData>& rewards);
  // Drops the buffered rewards. Their counters show the balance at once.
  void ReleaseBuffer();
  // Returns null if no reward of the type is buffered.
  const CollectorInfo* GetCollectorInfoFromBuffer(core::ResType type) const;

 private:
  using Targets = std::vector<engine::Ref<ICollectUIUpdater>>;  // the most recently registered last

  // Whether rewards of this type are shown as flying icons.
  static bool IsCollected(core::ResType type);
  void Start(const CollectorInfo& info, const engine::Ref<ICollectUIUpdater>& target);

  engine::OrderedMap<core::ResType, Targets> collectUpdaters;
  std::deque<CollectorInfo> collectActionBuffer;
};

}  // namespace racer::economy
