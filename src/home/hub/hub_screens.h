#pragma once

#include "core/dialog/open.h"

namespace racer::home {

class LayoutAthListDialog;  // who lives in the player's home

}  // namespace racer::home
