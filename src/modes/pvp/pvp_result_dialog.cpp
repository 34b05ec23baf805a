/*
 * Adds each athlete's time to the finish board with two decimals: 52.7 becomes "52.70s".
 */
#include "modes/pvp/pvp_result_dialog.h"

namespace racer::modes {

RACER_COMPONENT(PvpResultDialog);

std::string PvpResultDialog::GetExtraText(const response::SingleFinishState& finish) const {
  return fmt::format("{:.2f}s", finish.allspeedtime());
}

}  // namespace racer::modes
