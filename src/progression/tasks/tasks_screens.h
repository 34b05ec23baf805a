#pragma once

#include "core/dialog/open.h"

namespace racer::progression {

// The player's tasks, with a tab for each group.
class TaskTabListDialog;

}  // namespace racer::progression
