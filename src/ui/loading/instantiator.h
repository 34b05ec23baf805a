#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/math/math.h"
#include "engine/task/completion.h"
#include "ui/loading/load_pipeline.h"
#include "ui/pools/object_cache_pool.h"
#include "ui/toolkit/persistent_singleton.h"

namespace racer::ui {

// Implemented by components that need to know when their object is recycled.
class IInstantiated {
 public:
  virtual void Recycle() = 0;

 protected:
  ~IInstantiated() = default;
};

// Where to place an object.
struct InstantiatePose {
  engine::Vector3 position{0};  // in the world
  engine::Quaternion rotation{1, 0, 0, 0};
  engine::Ref<engine::SceneObject> parent;
};

// Creates objects from the template at an address, spread over several frames to avoid a long
// frame. Unlike LoadingSystem, it needs no component on the template. An object is named after its
// address. Recycled objects are reused.
//
//   Task<Ref<SceneObject>> making =
//       Instantiator::Instance().Instantiate("hub/Sofa", {.position = place, .parent = room});
//   const Ref<SceneObject> sofa = co_await making;  // null when there is no such template
class Instantiator : public PersistentSingleton<Instantiator> {
 public:
  using Pose = InstantiatePose;
  static constexpr int TimeSliced = -1;

  int peakLoad = TimeSliced;  // maximum number of requests per frame; TimeSliced: as time allows
  // Once a frame has taken this many seconds, further requests start in the next one. 0: no limit.
  float loadingMaxUpdateTimeSlice = 0.5f;
  // Once a frame has taken this many seconds, requests for reused objects complete in the next one.
  float popMaxUpdateTimeSlice = 0.0625f;
  bool FixedStep = false;  // whether requests for reused objects are queued, too
  engine::Event<const std::string&, engine::SceneObject&> onAssetLoaded;  // raised for new objects

  // Replaces the source of the templates, which is assets/templates by default.
  void Init(int requestsPerFrame, std::shared_ptr<LoadPipeline> loadPipeline);

  engine::Task<engine::Ref<engine::SceneObject>> Instantiate(std::string address, Pose pose = {});
  // Creates an object for each address, all concurrently. The result is in the order of the
  // addresses.
  engine::Task<std::vector<engine::Ref<engine::SceneObject>>> InstantiateAll(
      std::vector<std::string> addresses);
  // Loads the templates. Returns whether all of them exist.
  engine::Task<bool> Preload(std::vector<std::string> addresses, std::stop_token token = {});
  void Recycle(engine::SceneObject& object);
  // Cancels all requests. Callers that await a request get TaskCanceled.
  void Close();

  // Destroy unused objects: all, or stepSize of them. ClearByStep returns true when none is left.
  void Clear() { instPool.Clear(); }
  bool ClearByStep(int stepSize) { return instPool.ClearByStep(stepSize); }

  void OnUpdate() override;

 private:
  struct InstantiateData {
    std::string address;
    Pose pose;
    std::stop_token token;
    engine::Completion<engine::Ref<engine::SceneObject>> TaskSource;
  };

  engine::Task<> ProcessOne(InstantiateData request);
  engine::Task<engine::Ref<engine::SceneObject>> Make(const InstantiateData& request);
  engine::SceneObject* TakeFromPool(const std::string& address, const Pose& pose);
  bool MayStart(int started) const;
  double GetFrameSeconds() const;

  std::shared_ptr<LoadPipeline> lp = std::make_shared<BundleLP>();
  std::deque<InstantiateData> queue;
  std::stop_source tokenSource;
  ObjectCachePool instPool{1000};
  double realtimeSinceUpdateStartup = 0;

  BOOST_DESCRIBE_CLASS(Instantiator, (Component), (), (), ())
};

}  // namespace racer::ui
