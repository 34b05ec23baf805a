/*
 * Declares a finish board that names athletes, shows the points of each finish and totals them for
 * both sides.
 */
#pragma once

#include "modes/shared/finish_board_dialog.h"

namespace racer::engine {
class Text;
}

namespace racer::modes {

// The finished athletes, and the points that both sides have earned.
class ArenaResultDialog : public FinishBoardDialog {
 public:
  void Show() override;

 protected:
  std::string GetName(const response::AthleteInfo& athlete) const override;
  std::string GetExtraText(const response::SingleFinishState& finish) const override;
  void OnAdded(const response::SingleFinishState& finish) override;

 private:
  engine::Ref<engine::Text> selfScoreText, competitorScoreText, selfName, competitorName;
  // OnAdded only ever adds to these totals, so one dialog object counts one race.
  std::int32_t selfScore = 0, competitorScore = 0;

  BOOST_DESCRIBE_CLASS(ArenaResultDialog, (FinishBoardDialog), (), (),
                       (selfScoreText, competitorScoreText, selfName, competitorName))
};

}  // namespace racer::modes
