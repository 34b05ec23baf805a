#pragma once

#include "core/dialog/open.h"

namespace racer::athletes {

class BoutiqueDialog;  // the machine from which clothes are drawn
struct BoutiqueCtx : core::DialogContext {};
class BoutiqueRateDialog;  // its drop rates; open it with OpenOnce

}  // namespace racer::athletes
