#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/failure.h"
#include "engine/base/ordered_map.h"
#include "engine/data/type_description.h"

namespace racer::core {

// Base of every service that a container holds; the end of the container ends the services that can
// end.
class IService {
 public:
  virtual ~IService() = default;
  virtual void Init() {}
  virtual void Dispose() {}
};

// One registration a key. Types are registered under their short class name, which shares the key
// space with names, so two classes of one name collide.
class ServiceContainer {
 public:
  using Factory = std::function<std::shared_ptr<IService>()>;

  ServiceContainer() = default;
  ServiceContainer(const ServiceContainer&) = delete;
  ServiceContainer& operator=(const ServiceContainer&) = delete;

  // Both throw "Duplicate key …" when the key is taken.
  void Register(const std::string& name, std::shared_ptr<IService> target);
  // A new object for each Resolve; the container does not end it.
  void Register(const std::string& name, Factory factory);
  // One object, made when it is asked for first, and by MakeAll at the latest. It is found from its
  // Init on: there two services can ask for each other.
  void RegisterOnce(const std::string& name, Factory factory);
  void MakeAll();
  bool Contains(const std::string& name) const { return services.contains(name); }
  template <class T>
  void Register(std::shared_ptr<T> target) {
    Register(GetServiceName<T>(), std::shared_ptr<IService>(std::move(target)));
  }
  template <class T>
  void Register(std::function<std::shared_ptr<T>()> factory) {
    Register(GetServiceName<T>(), Factory(std::move(factory)));
  }

  // Ends the service; nothing happens when there is none.
  void Unregister(const std::string& name);
  template <class T>
  void Unregister() {
    Unregister(GetServiceName<T>());
  }

  std::shared_ptr<IService> Resolve(const std::string& name) const;
  // Null when there is none; std::bad_cast when it is of another class.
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

  // Ends the services in the order of their registration. Once.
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
