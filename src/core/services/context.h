#pragma once

#include <any>
#include <map>

#include "core/services/service_container.h"
#include "engine/base/object.h"

namespace racer::core {

// Holds the services and named values of one lifetime. A service or value that it does not have is
// looked up in its parent. The application context lives as long as the process. Its child, the
// player context, is created at each login and owns the feature managers.
class Context {
 public:
  // Without a container, the context creates its own and disposes it in Dispose. A container that
  // was passed in is not disposed.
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
  // Returns a default T if the name is missing. Throws std::bad_any_cast if the type is different.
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

  // Disposes the container if the context has created it. After that, lookups only find the
  // services of its parent.
  void Dispose();

  // Creates a new application context. Called before the first scene.
  static void OnInitialize();
  static std::shared_ptr<Context> GetApplicationCtx() { return context; }
  static void SetApplicationContext(std::shared_ptr<Context> value) { context = std::move(value); }
  static std::shared_ptr<Context> GetPlayerCtx() { return playerCtx; }
  static void SetPlayerContext(std::shared_ptr<Context> value) { playerCtx = std::move(value); }

  // Returns the player's service of that type. Throws MissingObject if there is none: before the
  // first login, after a logout, or if it is not registered.
  template <class T>
  static T& Services() {
    if (T* service = FindService<T>()) return *service;
    ThrowNoService(ServiceContainer::GetServiceName<T>());
  }
  // Returns the player's service of that type, or null.
  template <class T>
  static T* FindService() {
    return playerCtx ? playerCtx->GetService<T>().get() : nullptr;
  }

  static std::shared_ptr<Context> GetContext(const std::string& key);
  static void AddContext(const std::string& key,
                         std::shared_ptr<Context> value);  // throws if the key exists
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
