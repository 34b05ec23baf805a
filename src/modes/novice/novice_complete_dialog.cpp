/*
 * Shows the shared race result, fills its panel, and then triggers a guide step if a guide manager
 * is available.
 */
#include "modes/novice/novice_complete_dialog.h"

#include "core/services/context.h"
#include "progression/guide/guide_manager.h"

namespace racer::modes {

RACER_COMPONENT(NoviceCompleteDialog);

void NoviceCompleteDialog::Show() {
  RaceCompleteDialog::Show();
  SetPanel();
  if (auto* const guide = core::Context::FindService<progression::GuideManager>())
    guide->Trigger(net::GuidePipelineType::FirstTimeOperate, 2);
}

}  // namespace racer::modes
