/*
 * Stores services by name as finished objects, as factories that run at each Resolve, or as
 * singletons that are made on demand. Resolve turns a singleton's entry into a finished object,
 * which Unregister and Dispose can then dispose.
 */
#include "core/services/service_container.h"

#include "engine/base/find_value.h"

namespace racer::core {

void ServiceContainer::Add(const std::string& name, Entry entry) {
  if (services.contains(name)) throw std::logic_error("Duplicate key " + name);
  services[name] = std::move(entry);
}

void ServiceContainer::Register(const std::string& name, std::shared_ptr<IService> target) {
  Add(name, {std::move(target), nullptr});
}

void ServiceContainer::Register(const std::string& name, Factory factory) {
  Add(name, {nullptr, std::move(factory)});
}

void ServiceContainer::RegisterSingleton(const std::string& name, Factory factory) {
  Add(name, {nullptr, std::move(factory), true});
}

void ServiceContainer::CreateAll() {
  // The names are copied first, because an Init can change the map during the loop.
  std::vector<std::string> names;
  for (const auto& [name, entry] : services) names.push_back(name);
  for (const std::string& name : names) Resolve(name);
}

void ServiceContainer::Unregister(const std::string& name) {
  const auto* const found = engine::FindValue(services, name);
  if (!found) return;
  // This copy keeps the service alive until its Dispose has returned.
  const std::shared_ptr<IService> target = found->target;
  if (target) target->Dispose();
  services.erase(name);
}

std::shared_ptr<IService> ServiceContainer::Resolve(const std::string& name) const {
  auto* const found = engine::FindValue(services, name);
  if (!found) return nullptr;
  Entry& entry = *found;
  if (!entry.factory) return entry.target;
  if (!entry.isOnce) return entry.factory();
  // The factory is cleared before it runs and the target is stored before Init. If A's Init
  // resolves B and B's Init resolves A, B therefore gets the existing A instead of starting a
  // second one.
  const auto made = std::exchange(entry.factory, nullptr)();
  services[name].target = made;
  made->Init();
  return made;
}

void ServiceContainer::Dispose() {
  if (disposed) return;
  disposed = true;
  // Continues if a service throws, because the push routes of the others would otherwise stay
  // active.
  for (const auto& [name, entry] : services) {
    // Singletons that were never resolved and plain factories have no target and are skipped.
    if (entry.target) engine::Guard(name, [&] { entry.target->Dispose(); });
  }
  services.clear();
}

}  // namespace racer::core
