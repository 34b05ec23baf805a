/*
 * Declares the dialog that ends a run. It takes its data from the dialog context and combines an
 * event handler with an awaited answer to decide when the player may leave.
 */
#pragma once

#include "core/dialog/dialog.h"
#include "home/beat_run/beat_run_manager.h"
#include "home/beat_run/beat_run_screens.h"
#include "net/push/awaited_answer.h"

namespace racer::engine {
class Image;
class Text;
}  // namespace racer::engine

namespace racer::home {

class BeatRunGrade;

// The result of a run. The player can continue once the server has received it.
class GameOverDialog : public core::Dialog<GameOverDialogCtx> {
 public:
  void Show() override;
  bool HandleBackEvent() override;
  void TapToContinueClick();

 private:
  void ShowScore();
  void ShowCombo();
  void OnGameOver(const EventGameOver&);
  void AllowContinue() { tapToContinue->SetActive(true); }

  engine::Ref<engine::Text> musicName, scoreNum, scoreTips, comboNum, comboTips;
  engine::Ref<BeatRunGrade> grade;
  // Whether tapToContinue is active also decides if the back key may close the dialog.
  engine::Ref<engine::SceneObject> tapToContinue, newRecord;
  engine::Ref<engine::Image> headIcon;
  // Begun in Show and ended by OnGameOver.
  net::AwaitedAnswer result;

  BOOST_DESCRIBE_CLASS(GameOverDialog, (Dialog<GameOverDialogCtx>), (TapToContinueClick), (),
                       (musicName, scoreNum, scoreTips, comboNum, comboTips, grade, tapToContinue,
                        newRecord, headIcon))
};

}  // namespace racer::home
