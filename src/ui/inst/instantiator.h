#pragma once

#include <deque>
#include <memory>

#include "engine/math/math.h"
#include "engine/task/load_ticket.h"
#include "ui/inst/load_pipeline.h"
#include "ui/pools/object_cache_pool.h"
#include "ui/toolkit/persistent_singleton.h"

namespace racer::ui {

// Hears that its object was given back to the Instantiator.
class IInstantiated {
 public:
  virtual void Recycle() = 0;

 protected:
  ~IInstantiated() = default;
};

// Makes objects for tasks, without a long frame: requests wait in a queue, of which each frame
// takes as much as its number or its time allows. Objects that were given back are handed out again
// at once. For what needs no LoadingBase and no priorities.
//
//   Task<Ref<SceneObject>> making = Instantiator::Instance().Instantiate(
//       "effects/flame", LoadTicket(*this, flames), {.position = {0, 1, 0}, .parent = torch});
//   const Ref<SceneObject> flame = co_await making;
class Instantiator : public PersistentSingleton<Instantiator> {
 public:
  using Result = engine::Ref<engine::SceneObject>;
  struct Place {
    engine::Vector3 position{0};  // in the world
    engine::Quaternion rotation{1, 0, 0, 0};
    engine::Ref<engine::SceneObject> parent;
  };

  int peakLoad = -1;                      // requests a frame; -1: as many as the time allows
  float loadingMaxUpdateTimeSlice = 0.5;  // seconds a frame; 0: no limit
  bool FixedStep = false;                 // objects that were given back wait in the queue too
  engine::Event<const std::string&, engine::SceneObject&> onAssetLoaded;  // a new object was made

  void SetLoadPipeline(std::unique_ptr<LoadPipeline> value) { lp = std::move(value); }

  // Null when there is no such template or the ticket is void.
  engine::Task<Result> Instantiate(std::string address, engine::LoadTicket ticket, Place place);
  // Loads the templates ahead; false when one is missing.
  engine::Task<bool> Preload(std::vector<std::string> addresses, std::stop_token token = {});
  void Recycle(engine::SceneObject& object);
  // Ends all that is under way: who waits for it gets TaskCanceled.
  void Close();

  void OnUpdate() override;

 private:
  struct InstantiateData {
    std::string address;
    engine::LoadTicket ticket;
    Place place;
    std::stop_token token;
    engine::Completion<Result> TaskSource;
  };

  engine::Task<> ProcessOne(InstantiateData data);
  engine::Task<Result> Make(InstantiateData data);
  engine::SceneObject* TakeRecycled(const std::string& address, const Place& place);

  std::unique_ptr<LoadPipeline> lp = std::make_unique<BundleLP>();
  std::deque<InstantiateData> queue;
  std::stop_source tokenSource;
  ObjectCachePool instPool{1000};

  BOOST_DESCRIBE_CLASS(Instantiator, (Component), (peakLoad, loadingMaxUpdateTimeSlice, FixedStep),
                       (), ())
};

}  // namespace racer::ui
