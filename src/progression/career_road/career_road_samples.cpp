/*
 * Opens the career road dialog with its default context, or with progress that grows from 40
 * trophies below the current count after half a second.
 */
#include "core/dialog/samples.h"
#include "economy/resources/currency_manager.h"
#include "progression/career_road/career_road_screens.h"

namespace racer::progression {

RACER_SAMPLE(CareerRoadDialog) { core::Open<CareerRoadDialog>(CareerRoadDialogContext()); }
RACER_SAMPLE(CareerRoadDialog, Growth) {
  const std::int32_t now = economy::ResHandler::GetResCnt(core::ResType::Trophy);
  core::Open<CareerRoadDialog>(CareerRoadDialogContext{{}, now - 40, 0.5f});
}

}  // namespace racer::progression
