#pragma once

#include "core/dialog/open.h"

namespace racer::economy {

class OfflineResDialog;  // the gift boxes that filled while the player was away

}  // namespace racer::economy
