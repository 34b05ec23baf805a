#pragma once

#include <functional>
#include <queue>

#include "engine/task/load_ticket.h"
#include "ui/loading/loading_base.h"
#include "ui/pools/object_cache_pool.h"

namespace racer::ui {

// Somebody waits for an instance of the template at the address.
struct InstantiateTask {
  std::string address;
  int priority = 0;  // the smallest number is served first
  engine::LoadTicket ticket;
  std::function<void(LoadingBase*)> onComplete;  // null when there is no such template
};

// Turns requests into instances, a limited number each frame and fewer when they take long, so that
// a burst of them costs no long frame. Instances that were given back are lent again before new
// ones are made; until then they are parked far outside the scene, still active, which spares the
// cost of waking them.
class InstantiatePipeline : public engine::Tracked {
 public:
  explicit InstantiatePipeline(int peakLoad) : peakLoad(peakLoad) {}

  int peakLoad;                        // requests that are started in a frame
  double longestWork = 0.004;          // seconds after which the rest waits for the next frame
  engine::Vector3 recyclePoint{9999};  // where instances wait
  void SetLruCapacity(int capacity) { objectPool.SetLruCapacity(capacity); }

  void AddTask(InstantiateTask task) { taskQueue.push(std::move(task)); }
  // One frame: makes and hands over what its limits allow.
  void OnProcess();
  // Forgets all requests. The version tells later who was among them.
  void Close();
  std::uint32_t GetVersion() const { return version; }
  // Destroys the parked instances.
  void ClearCache() { objectPool.Clear(); }

 private:
  struct IsServedLater {
    bool operator()(const InstantiateTask& a, const InstantiateTask& b) const {
      return a.priority > b.priority;
    }
  };

  LoadingBase* Instantiate(const std::string& address);
  void Put(LoadingBase& instance);

  std::uint32_t version = 0;
  std::priority_queue<InstantiateTask, std::vector<InstantiateTask>, IsServedLater> taskQueue;
  ObjectCachePool objectPool{10000};
};

}  // namespace racer::ui
