#pragma once

#include <deque>
#include <vector>

#include "economy/collect/collect_target.h"
#include "economy/collect/collector_info.h"
#include "engine/base/object.h"
#include "engine/base/ordered_map.h"
#include "engine/base/singleton.h"

namespace racer::economy {

// Knows the counters on the screen and lets icons of gains fly to them. A gain is never counted
// twice: balances are the server's, and a counter that icons fly to is first set back by the gain.
//
//   CollectorManager::Instance().Show({.ResData = {201, 500}, .From = chest.GetPosition()});
class CollectorManager : public engine::Singleton<CollectorManager> {
 public:
  // Takes what has no counter on the screen; the last one made.
  engine::Ref<ICollectUIUpdater> DefaultUpdater;

  // Of those on the screen the one registered last gets the icons; registering again changes no
  // place.
  void RegisterCollectTarget(core::ResType type, ICollectUIUpdater& target);
  // It goes to the bottom and gets no icons until it is registered again.
  void UnRegisterCollectTarget(core::ResType type, ICollectUIUpdater& target);
  void DestroyCollectTarget(core::ResType type, ICollectUIUpdater& target);
  // Who gets the icons; null when there is nobody.
  ICollectUIUpdater* FindCollectUIUpdater(core::ResType type);
  // All counters of the type show the balance at once, except one that is about to count to it.
  void CallRealTimeSyncUpdaters(core::ResType type, const ICollectUIUpdater* except = nullptr);

  // Begins in the next frame. What doesn't fly is shown at once.
  void Show(CollectorInfo info);
  // The counter counts to the balance without icons; null when there is none.
  ICollectUIUpdater* ReduceCollection(const CollectorInfo& info);

  // Gains that wait for their moment, one for each type, and then fly one after another.
  void AddCollectActionBuffer(std::vector<CollectorInfo> infos);
  void AddCollectActionBuffer(CollectorInfo info);
  // Whether anything flies, and whether any of it is a gain.
  std::pair<bool, bool> ReleaseCollectActionBuffer(std::function<void()> releaseComplete);
  void ShowCollectAnimations(const std::vector<core::RewardData>& rewards);
  // Drops them; their counters show the balances.
  void ReleaseBuffer();
  // Null when none of the type waits.
  const CollectorInfo* GetCollectorInfoFromBuffer(core::ResType type) const;

 private:
  using Targets = std::vector<engine::Ref<ICollectUIUpdater>>;  // the top one last

  // Whether icons of the type fly at all.
  static bool IsCollected(core::ResType type);
  void Start(const CollectorInfo& info, const engine::Ref<ICollectUIUpdater>& target);

  engine::OrderedMap<core::ResType, Targets> collectUpdaters;
  std::deque<CollectorInfo> collectActionBuffer;
};

}  // namespace racer::economy
