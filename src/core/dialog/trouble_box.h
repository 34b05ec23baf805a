#pragma once

#include "core/dialog/common_msg_dialog.h"
#include "engine/task/task.h"

namespace racer::core {

// A message box that stands as long as its trouble lasts: it comes back when all dialogs are closed
// or the scene changes, and goes when the trouble is over. Its buttons end it, too. The owner of
// the trouble keeps it as a member.
class TroubleBox : public engine::Tracked {
 public:
  // Takes the place of an earlier one.
  void Begin(CommonMsgDialogCtx ctx, std::function<bool()> lasts);
  void End();
  bool IsUnderWay() const { return isUnderWay; }

 private:
  engine::Task<> Stand(CommonMsgDialogCtx ctx, std::function<bool()> lasts);
  std::function<void()> EndWith(std::function<void()> action);

  engine::Ref<Dialog<>> box;
  std::uint32_t troubles = 0;
  bool isUnderWay = false;
};

}  // namespace racer::core
