#pragma once

#include "core/dialog/common_msg_dialog.h"
#include "engine/task/task.h"

namespace racer::core {

// A message box that stays open as long as a problem lasts. It reopens if all dialogs are closed or
// the scene changes. It closes when the problem is over or the player presses a button. The class
// that handles the problem keeps it as a member.
class ProblemBox : public engine::Tracked {
 public:
  // Replaces any earlier problem. The box stays open while `lasts` returns true.
  void Begin(CommonMsgDialogCtx ctx, std::function<bool()> lasts);
  void End();
  bool IsUnderWay() const { return isUnderWay; }

 private:
  engine::Task<> KeepOpen(CommonMsgDialogCtx ctx, std::function<bool()> lasts);
  std::function<void()> EndWith(std::function<void()> action);

  engine::Ref<Dialog<>> box;
  std::uint32_t problems = 0;
  bool isUnderWay = false;
};

}  // namespace racer::core
