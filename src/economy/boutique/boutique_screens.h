#pragma once

#include "core/dialog/open.h"

namespace racer::economy {

class BoutiqueDialog;  // the machine that draws clothes
struct BoutiqueCtx : core::DialogContext {};
class BoutiqueRateDialog;  // its chances; open it with OpenOnce

}  // namespace racer::economy
