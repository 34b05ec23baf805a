/*
 * Shows a run's record and holds the player until the result has been dealt with. Show fills in
 * the texts, starts the animations and begins the wait. EventGameOver or the callback given to the
 * wait then reveals the continue button, and a tap or the back key closes the dialog and runs the
 * caller's action.
 */
#include "home/beat_run/game_over_dialog.h"

#include "core/events/event_bus.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "home/beat_run/song_cell_view.h"
#include "net/push/ws_client_events.h"
#include "ui/images/image_util.h"

namespace racer::home {

RACER_COMPONENT(GameOverDialog);

using engine::Tween;

namespace {

constexpr engine::Color Golden{0.9921f, 0.6705f, 0, 1};  // for perfect results

}  // namespace

void GameOverDialog::Show() {
  Dialog::Show();
  const BeatRunBattleRecord& record = dialogContext.Record;
  musicName->SetText(record.LevelName);
  headIcon->SetSprite(&ui::ImageUtil::GetAssetIcon(record.LevelName));
  newRecord->SetActive(record.IsNewRecord);
  grade->SetGrade(record.Grade);
  // The normal size is read before the badge is tripled, so the tween can shrink it back to
  // exactly that.
  const engine::Vector3 size = grade->GetTransform().GetLocalScale();
  grade->GetTransform().SetLocalScale(size * 3.0f);
  Tween::Scale(*grade, size, 0.3f).SetEase(engine::Ease::InQuad);
  ShowScore();
  ShowCombo();
  core::Bus().Subscribe<EventGameOver>(engine::Bind<&GameOverDialog::OnGameOver>(this));
  result.Begin(*this, net::WsClientEvents::ActivityFinishReq, [this] { AllowContinue(); });
}

void GameOverDialog::ShowScore() {
  constexpr float Seconds = 0.8f;
  const std::int32_t score = dialogContext.Record.Score;
  Tween::Run(*scoreNum, 0, score, Seconds,
             [this](int value) { scoreNum->SetText(std::to_string(value)); });
  // The gold color is set at once, while the number is still counting up.
  if (score < BeatRunManager::MaxScore) return;
  for (const auto& text : {scoreNum, scoreTips}) text->SetColor(Golden);
}

void GameOverDialog::ShowCombo() {
  const BeatRunBattleRecord& record = dialogContext.Record;
  comboNum->SetText(fmt::format("{}/{}", record.MaxCombo, record.FullCombo));
  if (record.MaxCombo != record.FullCombo) return;
  comboTips->SetText("FullCombo");
  for (const auto& text : {comboNum, comboTips}) text->SetColor(Golden);
}

void GameOverDialog::OnGameOver(const EventGameOver&) {
  result.End();
  AllowContinue();
}

// Back is consumed even while the button is hidden, so it cannot skip the wait.
bool GameOverDialog::HandleBackEvent() {
  if (tapToContinue->IsActive()) TapToContinueClick();
  return true;
}

void GameOverDialog::TapToContinueClick() {
  // Copied first, so the action does not depend on the dialog's context after Close.
  const auto goOn = dialogContext.TapToContinueAction;
  Close();
  if (goOn) goOn();
}

}  // namespace racer::home
