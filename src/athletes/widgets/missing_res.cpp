#include "athletes/widgets/missing_res.h"

#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"

namespace racer::athletes {

void OfferMissingRes(const core::RewardData&) {
  core::TipsDialog::ShowDialog(engine::Localise("label_coming_soon"));
}

}  // namespace racer::athletes
