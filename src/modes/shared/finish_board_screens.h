#pragma once

#include <functional>

#include "core/dialog/open.h"

namespace racer::modes {

// For dialogs that list the finished athletes.
struct FinishBoardCtx : core::DialogContext {
  std::function<void()> OnClose;  // continues to the result
};

}  // namespace racer::modes
