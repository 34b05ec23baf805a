#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/failure.h"
#include "engine/base/ordered_map.h"
#include "engine/data/type_description.h"

namespace racer::core {

// Base class of the services in a container, which disposes them when it is disposed.
class IService {
 public:
  virtual ~IService() = default;
  virtual void Init() {}
  virtual void Dispose() {}
};

// Holds one service per key. The key of a type is its class name without the namespace, so two
// classes of the same name collide.
class ServiceContainer {
 public:
  using Factory = std::function<std::shared_ptr<IService>()>;

  ServiceContainer() = default;
  ServiceContainer(const ServiceContainer&) = delete;
  ServiceContainer& operator=(const ServiceContainer&) = delete;

  // These throw "Duplicate key …" if the key exists.
  void Register(const std::string& name, std::shared_ptr<IService> target);
  // Each Resolve creates a new object, which the container does not dispose.
  void Register(const std::string& name, Factory factory);
  // A single object, created at the first Resolve or by CreateAll. It can be resolved before its
  // Init runs, so that two services can use each other in their Init.
  void RegisterSingleton(const std::string& name, Factory factory);
  void CreateAll();
  bool Contains(const std::string& name) const { return services.contains(name); }
  template <class T>
  void Register(std::shared_ptr<T> target) {
    Register(GetServiceName<T>(), std::shared_ptr<IService>(std::move(target)));
  }
  template <class T>
  void Register(std::function<std::shared_ptr<T>()> factory) {
    Register(GetServiceName<T>(), Factory(std::move(factory)));
  }

  // Disposes and removes the service, if there is one.
  void Unregister(const std::string& name);
  template <class T>
  void Unregister() {
    Unregister(GetServiceName<T>());
  }

  std::shared_ptr<IService> Resolve(const std::string& name) const;
  // Returns null if there is no such service. Throws std::bad_cast if it is of another class.
  template <class T>
  std::shared_ptr<T> Resolve(const std::string& name) const {
    const std::shared_ptr<IService> service = Resolve(name);
    if (!service) return nullptr;
    if (auto typed = std::dynamic_pointer_cast<T>(service)) return typed;
    throw std::bad_cast();
  }
  template <class T>
  std::shared_ptr<T> Resolve() const {
    return Resolve<T>(GetServiceName<T>());
  }

  // Disposes the services in order of registration. Further calls do nothing.
  void Dispose();

  template <class T>
  static const std::string& GetServiceName() {
    static const std::string name = engine::detail::TypeName(typeid(T));
    return name;
  }

 private:
  struct Entry {
    std::shared_ptr<IService> target;
    Factory factory;
    bool isOnce = false;
  };
  void Add(const std::string& name, Entry entry);

  mutable engine::OrderedMap<std::string, Entry> services;
  bool disposed = false;
};

}  // namespace racer::core
