#pragma once

#include <functional>

#include "engine/base/class_name.h"
#include "engine/base/object.h"
#include "engine/task/worker.h"
#include "net/config/configurator.h"

namespace racer::net {

// A value that is created on first use:
//   BootConfigManager::Animal->MaxStar
// A value created during a launch is created again after it, since newer tables may have arrived.
// From then on it stays the same until the game is restarted. To keep an earlier value, hold the
// pointer that GetValue returns. Main thread only.
template <class T>
class Deferred {
 public:
  using Pointer = std::shared_ptr<const T>;

  explicit Deferred(std::function<Pointer()> factory) : factory(std::move(factory)) {}

  // Null if there is no such value. If the factory throws, the next call tries again.
  const Pointer& GetValue() const {
    if (!IsMade()) Keep(factory());
    return value;
  }
  void SetValue(Pointer newValue) { Keep(std::move(newValue)); }

  // These throw MissingObject if there is no value.
  const T& operator*() const {
    if (!GetValue()) throw engine::MissingObject(fmt::format("no {}", engine::ClassName<T>()));
    return *value;
  }
  const T* operator->() const { return &**this; }

 protected:
  bool IsMade() const { return hasValue && (!isEarly || Configurator::IsLaunching()); }

 private:
  void Keep(Pointer newValue) const {
    value = std::move(newValue);
    hasValue = true;
    isEarly = Configurator::IsLaunching();
  }

  std::function<Pointer()> factory;
  mutable Pointer value;
  mutable bool hasValue = false, isEarly = false;
};

// A value that can be created before its first use, on a worker thread. It must outlive the task.
class Preloaded {
 public:
  virtual engine::Task<> Preload() = 0;

 protected:
  ~Preloaded() = default;
};

// A configuration table, or a value that `then` makes from another ConfigDeferred, the
// `dependency`. Preload loads the dependency first. `then` may run on any thread.
template <class T>
class ConfigDeferred : public Deferred<T>, public Preloaded {
 public:
  using Pointer = typename Deferred<T>::Pointer;

  explicit ConfigDeferred(std::string_view modelName)
      : Deferred<T>([name = std::string(modelName)] { return Configurator::LoadConfig<T>(name); }),
        key(modelName) {
    Configurator::Expect<T>(modelName);
  }
  ConfigDeferred(Preloaded& dependency, std::function<Pointer()> then)
      : Deferred<T>(then), dependency(&dependency), then(std::move(then)) {}

  engine::Task<> Preload() override {
    if (this->IsMade()) co_return;
    if (dependency) {
      engine::Task<> before = dependency->Preload();
      co_await before;
    }
    engine::Task<Pointer> loading =
        dependency ? engine::OnWorker(then) : Configurator::LoadConfigAsync<T>(key);
    Pointer made = co_await loading;
    if (!this->IsMade()) this->SetValue(std::move(made));
  }

 private:
  const std::string key;
  Preloaded* const dependency = nullptr;
  const std::function<Pointer()> then;
};

}  // namespace racer::net
