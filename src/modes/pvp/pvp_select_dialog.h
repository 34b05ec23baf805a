#pragma once

#include "core/dialog/dialog.h"
#include "modes/pvp/pvp_screens.h"

namespace racer::core {
struct EventMatchCancel;
}  // namespace racer::core
namespace racer::modes {
class AthleteSelectPanel;
struct AthleteSelectCtx;
}  // namespace racer::modes
namespace racer::progression {
class StageDisplayItem;
}  // namespace racer::progression
namespace racer::modes {

// Selects the athlete for a trophy race. Stays open during matchmaking, in case it is canceled.
class PvpSelectDialog : public core::Dialog<PvpSelectDialogCtx> {
 public:
  void Show() override;
  void ActiveDialog() override;
  void InactiveDialog() override;

  void OnCreated() override;

 private:
  void InitView();
  AthleteSelectCtx DescribeRace();
  void StarGame();
  void OnTicket();
  void OnMatchCancel(const core::EventMatchCancel&);

  engine::Ref<AthleteSelectPanel> selectPanel;
  engine::Ref<progression::StageDisplayItem> stageItem;
  bool isMatching = false;

  BOOST_DESCRIBE_CLASS(PvpSelectDialog, (Dialog<PvpSelectDialogCtx>), (), (),
                       (selectPanel, stageItem))
};

}  // namespace racer::modes
