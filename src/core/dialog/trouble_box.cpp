/*
 * Keeps a message box open from a task that checks once per frame. Begin starts the task, and End
 * invalidates its ticket by counting up troubles. The buttons, a later Begin and the end of the
 * trouble all go through End.
 */
#include "core/dialog/trouble_box.h"

#include "engine/task/load_ticket.h"
#include "engine/task/waits.h"
#include "engine/ui/pointer_events.h"

namespace racer::core {

void TroubleBox::Begin(CommonMsgDialogCtx ctx, std::function<bool()> lasts) {
  End();
  isUnderWay = true;
  ctx.PositiveAction = EndWith(std::move(ctx.PositiveAction));
  ctx.NegativeAction = EndWith(std::move(ctx.NegativeAction));
  engine::StartTask(Stand(std::move(ctx), std::move(lasts)));
}

void TroubleBox::End() {
  ++troubles;
  isUnderWay = false;
  if (box) box->Close();
}

engine::Task<> TroubleBox::Stand(CommonMsgDialogCtx ctx, std::function<bool()> lasts) {
  const engine::LoadTicket ticket(*this, troubles);
  while (ticket && lasts()) {
    // The Ref is empty once the box is gone, so the next frame opens a new one from the same
    // context.
    if (!box) box = Open<CommonMsgDialog>(ctx);
    engine::SetIsInterfaceInputOn(true);  // a view may have disabled it for a lost answer
    co_await engine::NextFrame();
  }
  if (ticket) End();
}

std::function<void()> TroubleBox::EndWith(std::function<void()> action) {
  return [self = engine::Ref(this), action = std::move(action)] {
    // Ends first, so that an action that calls Begin doesn't have its new trouble ended here.
    if (self) self->End();
    if (action) action();
  };
}

}  // namespace racer::core
