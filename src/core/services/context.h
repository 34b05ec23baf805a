#pragma once

#include <any>
#include <map>

#include "core/services/service_container.h"
#include "engine/base/object.h"

namespace racer::core {

// Services and named values of one span of life. What a context does not have is looked for in its
// parent. The application context lives as long as the process; a player context is made for each
// login, with it as parent, and owns the feature managers.
class Context {
 public:
  // Without a container the context makes its own and ends it; a given one is only used.
  explicit Context(std::shared_ptr<ServiceContainer> container = nullptr,
                   std::shared_ptr<Context> contextBase = nullptr);
  virtual ~Context() = default;

  ServiceContainer& GetContainer() const { return *container; }
  template <class T>
  std::shared_ptr<T> GetService() const {
    return GetService<T>(ServiceContainer::GetServiceName<T>());
  }
  template <class T>
  std::shared_ptr<T> GetService(const std::string& name) const {
    auto service = container->template Resolve<T>(name);
    return service || !contextBase ? service : contextBase->GetService<T>(name);
  }

  bool Contains(const std::string& name, bool cascade) const;
  // A default T when the name is missing; std::bad_any_cast when the value is of another type.
  template <class T>
  T Get(const std::string& name, bool cascade) const {
    const auto found = attributes.find(name);
    if (found != attributes.end()) return std::any_cast<T>(found->second);
    return cascade && contextBase ? contextBase->Get<T>(name, true) : T();
  }
  void Set(const std::string& name, std::any value) { attributes[name] = std::move(value); }
  template <class T>
  T Remove(const std::string& name) {
    const auto found = attributes.find(name);
    if (found == attributes.end()) return T();
    const std::any value = std::move(found->second);
    attributes.erase(found);
    return std::any_cast<T>(value);
  }
  const std::map<std::string, std::any>& GetAttributes() const { return attributes; }

  // Ends the services of its own container, once. The context can still be asked: it then finds
  // only what its parent has.
  void Dispose();

  // Makes a fresh application context; runs before the first scene.
  static void OnInitialize();
  static std::shared_ptr<Context> GetApplicationCtx() { return context; }
  static void SetApplicationContext(std::shared_ptr<Context> value) { context = std::move(value); }
  static std::shared_ptr<Context> GetPlayerCtx() { return playerCtx; }
  static void SetPlayerContext(std::shared_ptr<Context> value) { playerCtx = std::move(value); }

  // The player's service of that type. MissingObject when there is none: before the first login,
  // after a logout, or when nobody registered one.
  template <class T>
  static T& Services() {
    if (T* service = FindService<T>()) return *service;
    ThrowNoService(ServiceContainer::GetServiceName<T>());
  }
  // The same, or null.
  template <class T>
  static T* FindService() {
    return playerCtx ? playerCtx->GetService<T>().get() : nullptr;
  }

  static std::shared_ptr<Context> GetContext(const std::string& key);
  static void AddContext(const std::string& key,
                         std::shared_ptr<Context> value);  // throws when taken
  static void RemoveContext(const std::string& key) { contexts.erase(key); }

 private:
  [[noreturn]] static void ThrowNoService(const std::string& name);

  static inline std::shared_ptr<Context> context, playerCtx;
  static inline std::map<std::string, std::shared_ptr<Context>> contexts;

  bool innerContainer;
  std::shared_ptr<Context> contextBase;
  std::shared_ptr<ServiceContainer> container;
  std::map<std::string, std::any> attributes;
  bool disposed = false;
};

class ApplicationContext : public Context {
 public:
  explicit ApplicationContext(std::shared_ptr<ServiceContainer> container = nullptr)
      : Context(std::move(container)) {}
};

class PlayerContext : public Context {
 public:
  PlayerContext() : Context(nullptr, GetApplicationCtx()) {}
};

}  // namespace racer::core
