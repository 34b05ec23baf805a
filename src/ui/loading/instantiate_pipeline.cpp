#include "ui/loading/instantiate_pipeline.h"

#include "engine/base/log.h"
#include "engine/data/templates.h"
#include "engine/loop/time.h"
#include "engine/model/model.h"
#include "engine/scene/copy.h"
#include "engine/scene/scene.h"

namespace racer::ui {

namespace {

// The parent of parked instances. It persists when the scene changes.
engine::SceneObject& GetPoolContainer() {
  static engine::Ref<engine::SceneObject> container;
  if (!container) {
    container = &engine::SceneObject::Create("[GameObjectsPool]",
                                             &engine::Scene::Instance().GetPersistentRoot());
  }
  return *container;
}

// Creates an instance of a template or, for fashion items, of a model. Null if there is neither.
LoadingBase* Make(const std::string& address, engine::Vector3 position) {
  engine::SceneObject& container = GetPoolContainer();
  if (const auto* source = engine::FindTemplate<LoadingBase>(address)) {
    return engine::Instantiate(source->GetObject(), position, {1, 0, 0, 0}, &container)
        .GetComponent<LoadingBase>();
  }
  if (!engine::FindModel(address)) return nullptr;
  engine::Model& model = engine::CreateModel(address, &container);
  model.GetTransform().SetLocalPosition(position);
  return &model.GetObject().AddComponent<LoadingBase>();
}

}  // namespace

void InstantiatePipeline::Close() {
  ++version;
  taskQueue = {};
}

void InstantiatePipeline::OnProcess() {
  const double start = engine::Time::Worked();
  for (int started = 0; !taskQueue.empty() && started < peakLoad;) {
    const InstantiateTask task = taskQueue.top();
    taskQueue.pop();
    if (!task.ticket) continue;
    ++started;
    const engine::Ref<LoadingBase> instance = Instantiate(task.address);
    if (task.ticket) {
      engine::Guard("loaded instance", [&] { task.onComplete(instance.Get()); });
    } else if (instance) {
      instance->Recycle();
    }
    if (engine::Time::Worked() - start > frameTimeLimit) return;
  }
}

LoadingBase* InstantiatePipeline::Instantiate(const std::string& address) {
  const engine::SceneObject* parked = objectPool.Get(address);
  LoadingBase* instance = parked ? parked->GetComponent<LoadingBase>() : nullptr;
  if (!instance) {
    instance = Make(address, recyclePoint);
    if (!instance) {
      engine::LogError(fmt::format("There is no template \"{}\" with a LoadingBase", address));
      return nullptr;
    }
    instance->address = address;
    instance->onRecycle = engine::Bind<&InstantiatePipeline::Put>(this);
  }
  instance->Activated = true;
  return instance;
}

void InstantiatePipeline::Put(LoadingBase& instance) {
  instance.GetObject().SetParent(&GetPoolContainer());
  instance.GetTransform().SetLocalPosition(recyclePoint);
  objectPool.Put(instance.address, instance.GetObject());
}

}  // namespace racer::ui
