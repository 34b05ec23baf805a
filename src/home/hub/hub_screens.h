#pragma once

#include "core/dialog/open.h"

namespace racer::home {

class LayoutAthListDialog;  // chooses who lives in the player's home

}  // namespace racer::home
