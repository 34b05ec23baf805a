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

// A component that wants to know when its object is given back.
class IInstantiated {
 public:
  virtual void Recycle() = 0;

 protected:
  ~IInstantiated() = default;
};

// Where an object is to stand.
struct InstantiatePose {
  engine::Vector3 position{0};  // in the world
  engine::Quaternion rotation{1, 0, 0, 0};
  engine::Ref<engine::SceneObject> parent;
};

// Makes objects from the template at an address, wherever they are to stand, without a long frame.
// It needs nothing on the template, unlike LoadingSystem. An object bears its address as its name
// and waits, once it was given back, to be handed out again.
//
//   Task<Ref<SceneObject>> making =
//       Instantiator::Instance().Instantiate("hub/Sofa", {.position = place, .parent = room});
//   const Ref<SceneObject> sofa = co_await making;  // null when there is no such template
class Instantiator : public PersistentSingleton<Instantiator> {
 public:
  using Pose = InstantiatePose;
  static constexpr int TimeSliced = -1;

  int peakLoad = TimeSliced;  // requests that are started in a frame, or as many as its time allows
  // Seconds of a frame: for starting requests, without end when it is 0; and after which an object
  // that waited is handed out in the next frame.
  float loadingMaxUpdateTimeSlice = 0.5f, popMaxUpdateTimeSlice = 0.0625f;
  bool FixedStep = false;  // objects that waited stand in line with the new ones
  engine::Event<const std::string&, engine::SceneObject&> onAssetLoaded;  // a new object was made

  // Where the templates come from, if not from assets/templates.
  void Init(int requestsPerFrame, std::shared_ptr<LoadPipeline> loadPipeline);

  engine::Task<engine::Ref<engine::SceneObject>> Instantiate(std::string address, Pose pose = {});
  // All at the same time, in the order of their addresses.
  engine::Task<std::vector<engine::Ref<engine::SceneObject>>> InstantiateAll(
      std::vector<std::string> addresses);
  // Whether all of these templates are there and ready.
  engine::Task<bool> Preload(std::vector<std::string> addresses, std::stop_token token = {});
  void Recycle(engine::SceneObject& object);
  // Ends all requests; who awaits one gets TaskCanceled.
  void Close();

  // Destroys what waits: all, or so many; true when nothing is left.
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
