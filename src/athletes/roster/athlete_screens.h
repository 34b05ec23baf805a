#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/dialog/open.h"

// How to open the screens about athletes that the player has.
namespace racer::roster {
struct AthleteInfo;
}  // namespace racer::roster
namespace racer::athletes {

enum class AthDetailTabType { None = 0, AthAttr = 1, AthCareer = 2, AthSkin = 3 };
BOOST_DESCRIBE_ENUM(AthDetailTabType, None, AthAttr, AthCareer, AthSkin)

class AthleteDetailDialog;
struct AthleteDetailDialogCtx : core::DialogContext {
  std::int32_t AthleteId = 0;
  // Those through which the player steps. The opener's own list: athletes that go leave it.
  std::shared_ptr<std::vector<std::shared_ptr<roster::AthleteInfo>>> AthleteList;
  AthDetailTabType TabType = AthDetailTabType::AthAttr;
};

// Gives an athlete another name; open it with OpenOnce.
class AthleteRenameDialog;
struct AthleteRenameDialogContext : core::DialogContext {
  std::int32_t AthleteId = 0;
};

}  // namespace racer::athletes
