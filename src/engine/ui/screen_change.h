#pragma once

#include "engine/base/delegate.h"

namespace racer::engine {

// Raised when the size of the window has changed and all canvases have been fitted to it. What
// handlers change is shown in the same frame.
//
//   ScreenChange() += Bind<&NavBar::Fit>(this);
Event<>& ScreenChange();

}  // namespace racer::engine
