#pragma once

#include "core/dialog/open.h"

namespace racer::athletes {

class BoutiqueDialog;  // the machine from which clothes are drawn
struct BoutiqueCtx : core::DialogContext {};
class BoutiqueRateDialog;  // the machine's drop rates; open it with OpenOnce

}  // namespace racer::athletes
