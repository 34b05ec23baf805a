#pragma once

#include "core/dialog/open.h"

namespace racer::athletes {

class BoutiqueDialog;  // the machine that draws clothes
struct BoutiqueCtx : core::DialogContext {};
class BoutiqueRateDialog;  // its chances; open it with OpenOnce

}  // namespace racer::athletes
