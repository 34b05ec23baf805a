/*
 * Creates scene objects by address and spreads the work over updates. Instantiate takes a recycled
 * object or queues the request and waits; OnUpdate starts queued requests within its limit, and
 * ProcessOne passes the result or exception of Make to the waiting caller. Recycle returns objects
 * to the pool that later requests draw from.
 */
#include "ui/inst/instantiator.h"

#include "engine/scene/copy.h"

namespace racer::ui {

RACER_COMPONENT(Instantiator);

engine::Task<Instantiator::Result> Instantiator::Instantiate(std::string address,
                                                             engine::LoadTicket ticket,
                                                             Place place) {
  if (address.empty()) co_return nullptr;
  // With FixedStep, Make asks the pool instead, so that recycled objects also wait their turn in
  // the queue.
  if (!FixedStep) {
    if (engine::SceneObject* recycled = TakeRecycled(address, place)) co_return recycled;
  }
  const engine::Completion<Result> made;
  const std::stop_token token = tokenSource.get_token();
  queue.push_back({std::move(address), std::move(ticket), std::move(place), token, made});
  co_return co_await made.OrCanceled(token);
}

void Instantiator::OnUpdate() {
  const double start = engine::Time::SinceStart();
  const auto mayStart = [&](int started) {
    // A peakLoad of 3 starts at most three requests per update, and the time slice is then
    // ignored.
    if (peakLoad != -1) return started < peakLoad;
    return loadingMaxUpdateTimeSlice <= 0 ||
           engine::Time::SinceStart() - start < loadingMaxUpdateTimeSlice;
  };
  for (int started = 0; !queue.empty() && mayStart(started); ++started) {
    InstantiateData data = std::move(queue.front());
    queue.pop_front();
    engine::StartTask(*this, ProcessOne(std::move(data)));
  }
}

engine::Task<> Instantiator::ProcessOne(InstantiateData data) {
  // Copied before data is moved away, because the result is set afterwards.
  engine::Completion<Result> made = data.TaskSource;
  try {
    made.Set(co_await Make(std::move(data)));
  } catch (...) {
    made.Fail(std::current_exception());
  }
}

engine::Task<Instantiator::Result> Instantiator::Make(InstantiateData data) {
  if (!data.ticket) co_return nullptr;
  if (FixedStep) {
    if (auto* recycled = TakeRecycled(data.address, data.place)) co_return recycled;
  }
  const LoadPipeline::Template source = co_await lp->LoadAsset(data.address, data.token);
  // Checked again, because the ticket or the token may have lapsed during the load.
  if (!source || !data.ticket || data.token.stop_requested()) co_return nullptr;
  engine::SceneObject& object = engine::Instantiate(*source, data.place.position,
                                                    data.place.rotation, data.place.parent.Get());
  // Recycle uses the name as the key of the pool, so it must not be changed later.
  object.SetName(data.address);
  onAssetLoaded(data.address, object);
  co_return &object;
}

engine::SceneObject* Instantiator::TakeRecycled(const std::string& address, const Place& place) {
  engine::SceneObject* object = instPool.Get(address);
  if (!object) return nullptr;
  object->SetParent(place.parent.Get());
  object->GetTransform().SetPosition(place.position);
  object->GetTransform().SetRotation(place.rotation);
  // Activated last, when parent and position are already right.
  object->SetActive(true);
  return object;
}

engine::Task<bool> Instantiator::Preload(std::vector<std::string> addresses,
                                         std::stop_token token) {
  std::vector<engine::Task<LoadPipeline::Template>> loads;
  for (const std::string& address : addresses) loads.push_back(lp->LoadAsset(address, token));
  const std::vector<LoadPipeline::Template> loaded = co_await engine::WhenAll(std::move(loads));
  // True for an empty list.
  co_return std::all_of(loaded.begin(), loaded.end(), [](const auto& one) { return !!one; });
}

void Instantiator::Recycle(engine::SceneObject& object) {
  if (auto* hearing = object.GetComponent<IInstantiated>()) hearing->Recycle();
  object.GetTransform().SetPosition(engine::Vector3(9999));
  object.SetActive(false);
  instPool.Put(object.GetName(), object);
}

void Instantiator::Close() {
  queue.clear();
  // The new source is in place before the old one is stopped, so requests made from then on are
  // not cancelled.
  std::exchange(tokenSource, std::stop_source()).request_stop();
}

}  // namespace racer::ui
