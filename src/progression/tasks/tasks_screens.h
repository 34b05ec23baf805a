#pragma once

#include "core/dialog/open.h"

namespace racer::progression {

// What there is to do, one tab a group.
class TaskTabListDialog;

}  // namespace racer::progression
