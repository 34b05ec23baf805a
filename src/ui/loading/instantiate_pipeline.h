#pragma once

#include <functional>
#include <queue>

#include "engine/task/load_ticket.h"
#include "ui/loading/loading_base.h"
#include "ui/pools/object_cache_pool.h"

namespace racer::ui {

// A request for an instance of the template at the address.
struct InstantiateTask {
  std::string address;
  int priority = 0;  // lower numbers first
  engine::LoadTicket ticket;
  std::function<void(LoadingBase*)> onComplete;  // receives null if there is no such template
};

// Creates requested instances. The number per frame is limited, also by time, so that many requests
// do not cause a long frame. Returned instances are reused before new ones are created. Until then
// they are parked far outside of the scene. They stay active, which saves the cost of reactivation.
class InstantiatePipeline : public engine::Tracked {
 public:
  explicit InstantiatePipeline(int peakLoad) : peakLoad(peakLoad) {}

  int peakLoad;                        // the maximum number of requests per frame
  double frameTimeLimit = 0.004;       // seconds after which requests wait for the next frame
  engine::Vector3 recyclePoint{9999};  // where unused instances are parked
  void SetLruCapacity(int capacity) { objectPool.SetLruCapacity(capacity); }

  void AddTask(InstantiateTask task) { taskQueue.push(std::move(task)); }
  // Processes as many requests as the limits of one frame allow.
  void OnProcess();
  // Drops all requests without calling onComplete. Callers recognize this by a new GetVersion().
  void Close();
  std::uint32_t GetVersion() const { return version; }
  // Destroys the parked instances.
  void ClearCache() { objectPool.Clear(); }

 private:
  struct HasLowerPriority {
    bool operator()(const InstantiateTask& a, const InstantiateTask& b) const {
      return a.priority > b.priority;
    }
  };

  LoadingBase* Instantiate(const std::string& address);
  void Put(LoadingBase& instance);

  std::uint32_t version = 0;
  std::priority_queue<InstantiateTask, std::vector<InstantiateTask>, HasLowerPriority> taskQueue;
  ObjectCachePool objectPool{10000};
};

}  // namespace racer::ui
