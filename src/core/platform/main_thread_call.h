#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <vector>

#include "engine/scene/scene_object.h"

namespace racer::core {

// Runs actions from other threads on the main thread, once per frame, in order of arrival. Actions
// wait while the scene has no MainThreadCall. If an action throws, the remaining actions of that
// frame are lost.
class MainThreadCall : public engine::Component {
 public:
  using Action = std::function<void()>;

  static void ExecuteActionInMainThread(Action action);  // callable from any thread
  static void SetHasActionToExecute(bool value) { hasActionToExecute = value; }
  void OnUpdate() override;

 private:
  static inline std::mutex locker;
  static inline std::vector<Action> waitToExecuteList;
  static inline std::atomic<bool> hasActionToExecute = false;

  BOOST_DESCRIBE_CLASS(MainThreadCall, (engine::Component), (), (), ())
};

}  // namespace racer::core
