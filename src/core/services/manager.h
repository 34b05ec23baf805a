#pragma once

#include <memory>

#include "core/services/service_container.h"
#include "engine/base/object.h"

namespace racer::core {

// Base class of the feature managers, which hold the state of one feature during a login. Available
// as Context::Services<ShopManager>(). Use MakeManager to create a manager without a container.
class Manager : public IService, public engine::Tracked {
 public:
  void Dispose() override {}
};

// Subscribes a manager to pushes and events. Features derive from net::ManagerMsgHandler, whose
// subscriptions end with the object.
template <class T>
class ManagerMsgHandler : public engine::Tracked {
 public:
  explicit ManagerMsgHandler(T& manager) : Mgr(manager) {}
  virtual ~ManagerMsgHandler() = default;
  virtual void AddListener() = 0;

 protected:
  T& Mgr;
};

// Base class of managers with a message handler. TManager is the derived class. Overrides of Init
// and Dispose must call these.
template <class TManager, class TMsg>
class ManagerOf : public Manager {
 public:
  void Init() override {
    msgHandler = std::make_unique<TMsg>(static_cast<TManager&>(*this));
    msgHandler->AddListener();
  }
  void Dispose() override { msgHandler.reset(); }

 protected:
  std::unique_ptr<TMsg> msgHandler;
};

// Creates and initializes a manager, including its push routes.
template <class T>
std::shared_ptr<T> MakeManager() {
  auto manager = std::make_shared<T>();
  manager->Init();
  return manager;
}

}  // namespace racer::core
