#pragma once

#include "modes/shared/race_complete_dialog.h"

namespace racer::modes {

struct NoviceCompleteCtx : core::DialogContext {
  std::shared_ptr<const race::RoomDetail> RoomDetail;
  std::shared_ptr<const race::FinishResult> FinishResult;
};

// The result of a player's first race, where the guide continues.
class NoviceCompleteDialog : public RaceCompleteDialog<NoviceCompleteCtx> {
 public:
  NoviceCompleteDialog() : RaceCompleteDialog(net::CompetitionType::Novice) {}
  void Show() override;

 private:
  BOOST_DESCRIBE_CLASS(NoviceCompleteDialog, (RaceCompleteDialog<NoviceCompleteCtx>), (), (), ())
};

}  // namespace racer::modes
