#pragma once

#include <functional>

#include "core/dialog/open.h"

namespace racer::modes {

// For the dialogs that show who has crossed the line.
struct FinishBoardCtx : core::DialogContext {
  std::function<void()> OnClose;  // goes on to the result
};

}  // namespace racer::modes
