#pragma once

#include <functional>
#include <string>

#include "core/dialog/open.h"
#include "engine/base/ordered_map.h"
#include "engine/base/singleton.h"

namespace racer::modes {

// The rivals of a race are stronger than the chosen athlete: warns, and tells what helps. Open it
// once: core::OpenOnce<SelectHardDialog>(SelectHardCtx{…}).
class SelectHardDialog;
struct SelectHardCtx : core::DialogContext {
  std::int32_t Power = 0;         // as players see it
  std::int32_t PowerLv = 0;       // its grade
  std::function<void()> Confirm;  // races anyway
  std::string Stronger;           // of the team; empty: nobody
};

// The player is warned once for each map while the game runs.
struct SelectHardCheck : engine::Singleton<SelectHardCheck> {
  engine::OrderedSet<std::int32_t> HadShowMapId;

  // Whether the map was asked about before. It counts as known from now on, so ask last.
  bool HadThisMapId(std::int32_t mapId) { return !HadShowMapId.insert(mapId); }
};

}  // namespace racer::modes
