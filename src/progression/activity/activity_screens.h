#pragma once

#include "core/dialog/open.h"

namespace racer::progression {

// All timed activities and the arena, a tab of the home.
class ActivityCenterDialog;

}  // namespace racer::progression
