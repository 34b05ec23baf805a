#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "core/dialog/open.h"

// Screens about the player's athletes.
namespace racer::roster {
struct AthleteInfo;
}  // namespace racer::roster
namespace racer::athletes {

enum class AthDetailTabType { None = 0, AthAttr = 1, AthCareer = 2, AthSkin = 3 };
BOOST_DESCRIBE_ENUM(AthDetailTabType, None, AthAttr, AthCareer, AthSkin)

class AthleteDetailDialog;
struct AthleteDetailDialogCtx : core::DialogContext {
  std::int32_t AthleteId = 0;
  // The athletes that the player can step through. Shared with the caller. Athletes that have left
  // are removed from it.
  std::shared_ptr<std::vector<std::shared_ptr<roster::AthleteInfo>>> AthleteList;
  AthDetailTabType TabType = AthDetailTabType::AthAttr;
};

// Renames an athlete. Open it with OpenOnce.
class AthleteRenameDialog;
struct AthleteRenameDialogContext : core::DialogContext {
  std::int32_t AthleteId = 0;
};

}  // namespace racer::athletes
