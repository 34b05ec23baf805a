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

// For the screens of an activity that is raced.
struct ActivityRaceCtx : core::DialogContext {
  std::int32_t ActivityId = 0;
  bool IsWayBack = false;  // from the choice of the athlete, or from the race
};

// For the results of such races.
struct ActivityCompleteCtx : core::DialogContext {
  std::vector<race::SettlementCnd> SettlementCond;  // what earns the medals
  std::shared_ptr<const race::RoomDetail> RoomDetail;
  std::shared_ptr<const ActivityFinishResult> FinishResult;
};

}  // namespace racer::modes
