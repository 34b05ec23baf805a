#include "ui/loading/loading_system.h"

#include "engine/task/completion.h"

namespace racer::ui {

RACER_COMPONENT(LoadingSystem);

void LoadingSystem::Instantiate(std::string address, engine::LoadTicket ticket,
                                std::function<void(LoadingBase*)> handle) {
  syncPipeline.AddTask({std::move(address), 0, std::move(ticket), std::move(handle)});
}

engine::Task<engine::Ref<LoadingBase>> LoadingSystem::InstantiateAsync(std::string address,
                                                                       engine::LoadTicket ticket,
                                                                       int priority) {
  engine::Completion<engine::Ref<LoadingBase>> made;
  std::function<void(LoadingBase*)> take = [made](LoadingBase* instance) mutable {
    made.Set(instance);
  };
  asyncPipeline.AddTask({std::move(address), priority, ticket, std::move(take)});
  std::function<bool()> isOver = [made, ticket, pipeline = engine::Ref(&asyncPipeline),
                                  version = asyncPipeline.GetVersion()] {
    return made.IsDone() || !ticket || !pipeline || pipeline->GetVersion() != version;
  };
  co_await engine::Until(std::move(isOver));
  if (!made.IsDone()) co_return nullptr;
  co_return made.Get();
}

void LoadingSystem::ClearCache() {
  syncPipeline.ClearCache();
  asyncPipeline.ClearCache();
}

void LoadingSystem::Close() {
  syncPipeline.Close();
  asyncPipeline.Close();
}

void LoadingSystem::OnUpdate() {
  syncPipeline.OnProcess();
  asyncPipeline.OnProcess();
}

}  // namespace racer::ui
