#pragma once

#include "engine/data/assets.h"
#include "engine/task/task.h"
#include "ui/loading/instantiate_pipeline.h"
#include "ui/toolkit/persistent_singleton.h"

namespace racer::ui {

// Provides race maps, athletes, fashion items and models of rewards: instances of the template at
// an address. They are created or reused in one of the next frames.
//
//   LoadingSystem::System().Instantiate(
//       address, LoadTicket(*this, modelLoads),
//       [this](LoadingBase* model) { if (model) model->RetPos({}, {}, &GetObject()); });
class LoadingSystem : public PersistentSingleton<LoadingSystem> {
 public:
  static LoadingSystem& System() { return Instance(); }

  // Calls `handle` with the instance, or with null if there is no such template. If the ticket
  // expires first, nothing is created and `handle` is not called.
  void Instantiate(std::string address, engine::LoadTicket ticket,
                   std::function<void(LoadingBase*)> handle);
  // For coroutines, and for less urgent requests: co_await System().InstantiateAsync(address,
  // ticket). Also returns null if the ticket has expired.
  engine::Task<engine::Ref<LoadingBase>> InstantiateAsync(std::string address,
                                                          engine::LoadTicket ticket,
                                                          int priority = 1);
  // Returns one of the game's own assets immediately, or null if there is none.
  template <class T>
  static T* LoadAsset(std::string_view resPath, std::string_view address) {
    return engine::FindAsset<T>(fmt::format("{}/{}", resPath, address));
  }
  // Destroys all unused instances.
  void ClearCache();
  // Drops all requests. Their handles are not called, and their tasks return null.
  void Close();

  // The maximum number of requests per frame, for Instantiate and for InstantiateAsync.
  void SetSyncPeakLoadCount(int maxLoad) { syncPipeline.peakLoad = maxLoad; }
  void SetAsyncPeakLoadCount(int maxLoad) { asyncPipeline.peakLoad = maxLoad; }

  // The maximum time per frame, in seconds. Applies to Instantiate and InstantiateAsync separately.
  void SetFrameTimeLimit(double seconds) {
    syncPipeline.frameTimeLimit = asyncPipeline.frameTimeLimit = seconds;
  }

  void OnUpdate() override;

 private:
  InstantiatePipeline syncPipeline{10}, asyncPipeline{20};

  BOOST_DESCRIBE_CLASS(LoadingSystem, (Component), (), (), ())
};

}  // namespace racer::ui
