#pragma once

#include <memory>

#include "core/services/service_container.h"
#include "engine/base/object.h"

namespace racer::core {

// Base of the feature managers: the state of one feature for the length of a login. Views reach
// them with Context::Services<ShopManager>(). Who makes one without a container takes MakeManager.
class Manager : public IService, public engine::Tracked {
 public:
  void Dispose() override {}
};

// Says what a feature listens to. Features derive from net::ManagerMsgHandler, which ends the
// listening with this object.
template <class T>
class ManagerMsgHandler : public engine::Tracked {
 public:
  explicit ManagerMsgHandler(T& manager) : Mgr(manager) {}
  virtual ~ManagerMsgHandler() = default;
  virtual void AddListener() = 0;

 protected:
  T& Mgr;
};

// A manager with pushes. TManager is the derived class itself. Overriding Init or Dispose calls
// these.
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

// Its push routes are in place when this returns.
template <class T>
std::shared_ptr<T> MakeManager() {
  auto manager = std::make_shared<T>();
  manager->Init();
  return manager;
}

}  // namespace racer::core
