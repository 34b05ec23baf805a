#pragma once

#include <functional>

#include "core/dialog/open.h"

namespace racer::economy {

class BoutiqueDialog;  // the machine that draws clothes
struct BoutiqueCtx : core::DialogContext {
  std::function<void(bool hide)> ParentHide;  // hides what stands below, or shows it again
};
class BoutiqueRateDialog;  // its chances; open it with OpenOnce

}  // namespace racer::economy
