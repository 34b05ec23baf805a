#pragma once

#include <functional>
#include <string>

#include "core/dialog/open.h"
#include "engine/base/ordered_map.h"
#include "engine/base/singleton.h"

namespace racer::modes {

// Warns that the rivals are stronger than the selected athlete, and suggests what helps. Open it
// with core::OpenOnce<SelectHardDialog>(SelectHardCtx{…}).
class SelectHardDialog;
struct SelectHardCtx : core::DialogContext {
  std::int32_t Power = 0;         // as shown to players
  std::int32_t PowerLv = 0;       // the grade of Power
  std::function<void()> Confirm;  // called if the player races anyway
  std::string Stronger;           // the name of a stronger athlete; empty: none
};

// Limits the warning to once per map until the game is closed.
struct SelectHardCheck : engine::Singleton<SelectHardCheck> {
  engine::OrderedSet<std::int32_t> HadShowMapId;

  // Whether the player was warned about this map before. Records the map as well, so call this only
  // if the warning is otherwise due.
  bool HadThisMapId(std::int32_t mapId) { return !HadShowMapId.insert(mapId); }
};

}  // namespace racer::modes
