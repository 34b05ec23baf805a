#pragma once

#include "engine/base/delegate.h"

namespace racer::engine {

// The window has another size, and all canvases fill it. Who has measured something once does it
// again: what changes now shows in the same frame.
//
//   ScreenChange() += Bind<&NavBar::Fit>(this);
Event<>& ScreenChange();

}  // namespace racer::engine
