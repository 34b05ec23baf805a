/*
 * Runs a task for each problem that checks every frame whether the problem lasts, and opens the
 * box again if it has gone. The task's ticket is tied to the counter that Begin and End raise.
 */
#include "core/dialog/problem_box.h"

#include "engine/task/load_ticket.h"
#include "engine/task/waits.h"
#include "engine/ui/pointer_events.h"

namespace racer::core {

void ProblemBox::Begin(CommonMsgDialogCtx ctx, std::function<bool()> lasts) {
  End();
  isUnderWay = true;
  ctx.PositiveAction = EndWith(std::move(ctx.PositiveAction));
  ctx.NegativeAction = EndWith(std::move(ctx.NegativeAction));
  engine::StartTask(KeepOpen(std::move(ctx), std::move(lasts)));
}

void ProblemBox::End() {
  ++problems;
  isUnderWay = false;
  if (box) box->Close();
}

engine::Task<> ProblemBox::KeepOpen(CommonMsgDialogCtx ctx, std::function<bool()> lasts) {
  const engine::LoadTicket ticket(*this, problems);
  while (ticket && lasts()) {
    // Passes a copy, because ctx is needed again if the box has to reopen.
    if (!box) box = Open<CommonMsgDialog>(ctx);
    engine::SetIsInterfaceInputOn(true);  // a view may have disabled it until an answer arrives
    co_await engine::NextFrame();
  }
  // A task whose ticket has lapsed must not call End, which would close the box of a newer
  // problem.
  if (ticket) End();
}

std::function<void()> ProblemBox::EndWith(std::function<void()> action) {
  return [self = engine::Ref(this), action = std::move(action)] {
    // Ends the problem before the action runs, so an action that calls Begin keeps its new
    // problem.
    if (self) self->End();
    if (action) action();
  };
}

}  // namespace racer::core
