/*
 * Collects actions under a mutex and takes the whole list out in one swap per update.
 */
#include "core/platform/main_thread_call.h"

namespace racer::core {

RACER_COMPONENT(MainThreadCall);

void MainThreadCall::ExecuteActionInMainThread(Action action) {
  const std::lock_guard lock(locker);
  waitToExecuteList.push_back(std::move(action));
  hasActionToExecute = true;
}

void MainThreadCall::OnUpdate() {
  if (!hasActionToExecute) return;
  std::vector<Action> executeActions;
  {
    // The lock ends before the actions run, so an action can queue another without a deadlock;
    // that one waits for the next update.
    const std::lock_guard lock(locker);
    executeActions.swap(waitToExecuteList);
    hasActionToExecute = false;
  }
  for (const Action& action : executeActions) {
    if (action) action();
  }
}

}  // namespace racer::core
