#pragma once

#include "modes/shared/finish_board_dialog.h"

namespace racer::modes {

// The finished athletes with their times.
class PvpResultDialog : public FinishBoardDialog {
 protected:
  std::string GetExtraText(const response::SingleFinishState& finish) const override;

 private:
  BOOST_DESCRIBE_CLASS(PvpResultDialog, (FinishBoardDialog), (), (), ())
};

}  // namespace racer::modes
