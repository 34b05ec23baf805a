#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <vector>

#include "engine/scene/scene_object.h"

namespace racer::core {

// Runs on the main thread what other threads hand over, one batch a frame in the order of arrival.
// Without such a component in the scene the actions wait. A failing one ends its batch.
class MainThreadCall : public engine::Component {
 public:
  using Action = std::function<void()>;

  static void ExecuteActionInMainThread(Action action);  // from any thread
  static void SetHasActionToExecute(bool value) { hasActionToExecute = value; }
  void OnUpdate() override;

 private:
  static inline std::mutex locker;
  static inline std::vector<Action> waitToExecuteList;
  static inline std::atomic<bool> hasActionToExecute = false;

  BOOST_DESCRIBE_CLASS(MainThreadCall, (engine::Component), (), (), ())
};

}  // namespace racer::core
