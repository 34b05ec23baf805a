#pragma once

#include "core/dialog/dialog.h"
#include "modes/pvp/pvp_screens.h"

namespace racer::athletes {
class AthleteSelectPanel;
}
namespace racer::race {
struct EventMatchCancel;
}

namespace racer::modes {

class StageDisplayItem;

// Stays open below the race that it leads to: whoever gives up the search for rivals is back here.
class PvpSelectDialog : public core::Dialog<PvpSelectDialogCtx> {
 public:
  void Show() override;
  void ActiveDialog() override;
  void InactiveDialog() override;

  void OnCreated() override;

 private:
  void InitView();
  void StarGame();
  void OnMatchCancel(const race::EventMatchCancel&) { InitView(); }

  engine::Ref<athletes::AthleteSelectPanel> selectPanel;
  engine::Ref<StageDisplayItem> stageItem;

  BOOST_DESCRIBE_CLASS(PvpSelectDialog, (Dialog<PvpSelectDialogCtx>), (), (),
                       (selectPanel, stageItem))
};

}  // namespace racer::modes
