#pragma once

#include "engine/data/assets.h"
#include "engine/task/task.h"
#include "ui/loading/instantiate_pipeline.h"
#include "ui/toolkit/persistent_singleton.h"

namespace racer::ui {

// Where race maps, athletes, fashion items and shown rewards come from: instances of the template
// at an address, made or taken from those that were given back, in one of the next frames.
//
//   LoadingSystem::System().Instantiate(
//       address, LoadTicket(*this, modelLoads),
//       [this](LoadingBase* model) { if (model) model->RetPos({}, {}, &GetObject()); });
class LoadingSystem : public PersistentSingleton<LoadingSystem> {
 public:
  static LoadingSystem& System() { return Instance(); }

  // The handle gets null when there is no such template. It is not called, and nothing is made,
  // once the ticket is void.
  void Instantiate(std::string address, engine::LoadTicket ticket,
                   std::function<void(LoadingBase*)> handle);
  // For tasks, and for what may wait: co_await System().InstantiateAsync(address, ticket). Null
  // also when the ticket is void.
  engine::Task<engine::Ref<LoadingBase>> InstantiateAsync(std::string address,
                                                          engine::LoadTicket ticket,
                                                          int priority = 1);
  // One of the game's own assets at once; null when there is none.
  template <class T>
  static T* LoadAsset(std::string_view resPath, std::string_view address) {
    return engine::FindAsset<T>(fmt::format("{}/{}", resPath, address));
  }
  // Destroys all instances that wait to be lent again.
  void ClearCache();
  // Forgets all requests: no handle of theirs is called, and their tasks get null.
  void Close();

  // How many instances a frame makes for Instantiate and for InstantiateAsync.
  void SetSyncPeakLoadCount(int maxLoad) { syncPipeline.peakLoad = maxLoad; }
  void SetAsyncPeakLoadCount(int maxLoad) { asyncPipeline.peakLoad = maxLoad; }

  // Of each of the two, a frame; in seconds.
  void SetLongestWork(double seconds) {
    syncPipeline.longestWork = asyncPipeline.longestWork = seconds;
  }

  void OnUpdate() override;

 private:
  InstantiatePipeline syncPipeline{10}, asyncPipeline{20};

  BOOST_DESCRIBE_CLASS(LoadingSystem, (Component), (), (), ())
};

}  // namespace racer::ui
