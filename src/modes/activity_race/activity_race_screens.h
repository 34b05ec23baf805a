#pragma once

#include <memory>
#include <vector>

#include "core/dialog/open.h"

namespace racer::race {
struct RoomDetail;
struct SettlementCnd;
}  // namespace racer::race

namespace racer::modes {

struct ActivityFinishResult;

// The context of an activity's screens.
struct ActivityRaceCtx : core::DialogContext {
  std::int32_t ActivityId = 0;
  bool IsWayBack = false;  // whether the player returns from the selection or the race
};

// The context of the result dialogs.
struct ActivityCompleteCtx : core::DialogContext {
  std::vector<race::SettlementCnd> SettlementCond;  // conditions for the medals
  std::shared_ptr<const race::RoomDetail> RoomDetail;
  std::shared_ptr<const ActivityFinishResult> FinishResult;
};

}  // namespace racer::modes
