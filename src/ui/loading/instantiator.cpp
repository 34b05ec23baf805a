#include "ui/loading/instantiator.h"

#include "engine/loop/time.h"
#include "engine/scene/copy.h"
#include "engine/task/waits.h"

namespace racer::ui {

using engine::Ref;
using engine::SceneObject;
using engine::Task;

RACER_COMPONENT(Instantiator);

void Instantiator::Init(int requestsPerFrame, std::shared_ptr<LoadPipeline> loadPipeline) {
  peakLoad = requestsPerFrame;
  lp = std::move(loadPipeline);
}

Task<Ref<SceneObject>> Instantiator::Instantiate(std::string address, Pose pose) {
  if (address.empty()) co_return nullptr;
  const std::stop_token token = tokenSource.get_token();
  if (!FixedStep) {
    if (const Ref<SceneObject> waited = TakeFromPool(address, pose)) {
      if (popMaxUpdateTimeSlice > 0 && GetFrameSeconds() >= popMaxUpdateTimeSlice) {
        co_await engine::NextFrame(token);
      }
      co_return waited;
    }
  }
  const InstantiateData request{std::move(address), std::move(pose), token, {}};
  queue.push_back(request);
  co_return co_await request.TaskSource.OrCanceled(token);
}

Task<std::vector<Ref<SceneObject>>> Instantiator::InstantiateAll(
    std::vector<std::string> addresses) {
  std::vector<Task<Ref<SceneObject>>> all;
  for (std::string& address : addresses) all.push_back(Instantiate(std::move(address)));
  return engine::WhenAll(std::move(all));
}

Task<bool> Instantiator::Preload(std::vector<std::string> addresses, std::stop_token token) {
  const std::shared_ptr<LoadPipeline> loader = lp;  // Init may replace lp during the loading
  std::vector<Task<LoadPipeline::Template>> loads;
  for (std::string& address : addresses) {
    loads.push_back(loader->LoadAsset(std::move(address), token));
  }
  Task<std::vector<LoadPipeline::Template>> loading = engine::WhenAll(std::move(loads));
  const std::vector<LoadPipeline::Template> templates = co_await loading;
  co_return std::ranges::all_of(templates,
                                [](const auto& found) { return static_cast<bool>(found); });
}

void Instantiator::Recycle(SceneObject& object) {
  for (engine::Component* component : object.GetAllComponents()) {
    if (auto* listener = dynamic_cast<IInstantiated*>(component)) {
      listener->Recycle();
      break;
    }
  }
  instPool.Put(object.GetName(), object);
  object.GetTransform().SetPosition(engine::Vector3(9999));
  object.SetActive(false);
}

void Instantiator::Close() {
  queue.clear();
  std::exchange(tokenSource, {}).request_stop();
}

void Instantiator::OnUpdate() {
  realtimeSinceUpdateStartup = engine::Time::SinceStart();
  for (int started = 0; !queue.empty() && MayStart(started); ++started) {
    InstantiateData request = std::move(queue.front());
    queue.pop_front();
    engine::StartTask(*this, ProcessOne(std::move(request)));
  }
}

bool Instantiator::MayStart(int started) const {
  if (peakLoad != TimeSliced) return started < peakLoad;
  return loadingMaxUpdateTimeSlice <= 0 || GetFrameSeconds() < loadingMaxUpdateTimeSlice;
}

double Instantiator::GetFrameSeconds() const {
  return engine::Time::SinceStart() - realtimeSinceUpdateStartup;
}

Task<> Instantiator::ProcessOne(InstantiateData request) {
  try {
    Task<Ref<SceneObject>> making = Make(request);
    request.TaskSource.Set(co_await making);
  } catch (...) {
    request.TaskSource.Fail(std::current_exception());
  }
}

Task<Ref<SceneObject>> Instantiator::Make(const InstantiateData& request) {
  const auto& [address, pose, token, source] = request;
  if (FixedStep) {
    if (SceneObject* waited = TakeFromPool(address, pose)) co_return waited;
  }
  const std::shared_ptr<LoadPipeline> loader = lp;
  Task<LoadPipeline::Template> loading = loader->LoadAsset(address, token);
  const LoadPipeline::Template found = co_await loading;
  if (!found || token.stop_requested()) co_return nullptr;
  SceneObject& made = engine::Instantiate(*found, pose.position, pose.rotation, pose.parent.Get());
  made.SetName(address);
  onAssetLoaded(address, made);
  co_return &made;
}

SceneObject* Instantiator::TakeFromPool(const std::string& address, const Pose& pose) {
  SceneObject* waited = instPool.Get(address);
  if (!waited) return nullptr;
  waited->SetParent(pose.parent.Get());
  waited->GetTransform().SetPosition(pose.position);
  waited->GetTransform().SetRotation(pose.rotation);
  waited->SetActive(true);
  return waited;
}

}  // namespace racer::ui
