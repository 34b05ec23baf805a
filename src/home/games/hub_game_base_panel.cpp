/*
 * Takes a game from its start to its summary. Setup must come first, because it stores the
 * callbacks, settings and old best score that the other methods use. StartClick opens play,
 * AddScore counts hits and reports each new stage, and rewards arrive separately as events.
 * OnQuite then closes the game, reports the final score and passes the collected rewards to the
 * summary.
 */
#include "home/games/hub_game_base_panel.h"

#include "core/audio/audio_controller.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "home/games/game_result.h"
#include "home/games/games_screens.h"
#include "home/hub/hub_manager.h"
#include "net/analytics/page_open_report.h"
#include "ui/items/reward_data_ext.h"

namespace racer::home {

RACER_COMPONENT(HubGameBasePanel);

namespace {

void Hop(engine::Text& text, float height) {
  // Quick hits would otherwise punch from a scale that the previous punch left halfway.
  engine::Tween::KillAll(text, true);
  text.GetTransform().SetLocalScale(1);
  engine::Tween::PunchScale(text, engine::Vector3(height), 0.4f, 6);
}

}  // namespace

using core::AudioConstant;
using core::AudioController;
using core::Context;
using engine::Localise;
using engine::Tween;
using net::PageOpenEvent;
using net::PageOpenReport;

void HubGameBasePanel::Setup(std::int32_t athleteId, std::function<void()> close,
                             std::function<void()> start) {
  athId = athleteId;
  onClose = std::move(close);
  onStart = std::move(start);
  HubManager& hub = Context::Services<HubManager>();
  const int game = static_cast<int>(gameModel);
  // Settings are keyed by the game's number as text. Without an entry, Cfg keeps its defaults.
  if (const auto* const cfg = engine::FindValue(hub.HubCfg->GameCfg, std::to_string(game)))
    Cfg = *cfg;
  // Read before play, so that OnQuite compares with the best score from before this game.
  LastMaxScore = hub.GetBestScore(gameModel);
  core::Bus().Subscribe<GameStageReward>(engine::Bind<&HubGameBasePanel::OnStageReward>(this));
}

void HubGameBasePanel::StartClick() {
  PageOpenReport::Report(PageOpenEvent::MiniGameStart, static_cast<int>(gameModel));
  background->SetActive(false);
  // Ready may be called without a start function, which leaves this empty.
  if (onStart) onStart();
  // GameStartFlag goes off and on during play, while played stays true and tells OnClickBack that
  // there is a game to lose.
  GameStartFlag = played = true;
  scoreObj->SetActive(true);
  scoreObj->GetTransform().SetLocalScale({0, 1, 1});
  Tween::ScaleX(*scoreObj, 1, 0.25f);
}

void HubGameBasePanel::AddScore(bool perfect) {
  Score += perfect ? Cfg.PerfectScore : Cfg.GoodScore;
  scoreText->SetText(std::to_string(Score));
  Hop(*scoreText, 0.2f);
  result->ResultAnim(perfect);
  ReportStage();
}

void HubGameBasePanel::ReportStage() {
  const std::int32_t stage = Cfg.StageScore;
  // Integer division finds a new stage. With a StageScore of 100 and 100 already reported, 190 is
  // still in stage 1, but 210 reaches stage 2 and is reported. The first test also prevents
  // division by zero.
  if (stage <= 0 || Score / stage <= lastSyncScore / stage) return;
  HubManager& hub = Context::Services<HubManager>();
  // On failure lastSyncScore stays unchanged, so the next hit tries again.
  if (!hub.RecordMiniGame(gameModel, Score - lastSyncScore, Score, false)) return;
  lastSyncScore = Score / stage * stage;
}

void HubGameBasePanel::SetTurnNum(int num) {
  turnNumText->GetObject().SetActive(true);
  turnNumText->SetText(fmt::format("{}x", num));
  Hop(*turnNumText, 0.35f);
}

void HubGameBasePanel::OnClickBack() {
  // Stops play while the question is open. Cancelling turns it on again.
  GameStartFlag = false;
  if (!played) return onClose();
  AudioController::PlayShotWithLoad(AudioConstant::SfxBack);
  core::CommonMsgDialogCtx question;
  question.Msg = Localise("label_minigame_quit");
  question.BtnTxtPositive = Localise("label_confirm");
  question.BtnTxtNegative = Localise("label_cancel");
  // The panel may be gone by the time the player answers, so both actions test the reference.
  question.PositiveAction = [panel = engine::Ref(this)] {
    if (panel) panel->OnQuite();
  };
  question.NegativeAction = [panel = engine::Ref(this)] {
    if (panel) panel->GameStartFlag = true;
  };
  core::Open<core::CommonMsgDialog>(std::move(question));
}

void HubGameBasePanel::OnQuite() {
  onClose();
  Context::Services<HubManager>().RecordMiniGame(gameModel, Score, Score, true);
  PageOpenReport::Report(PageOpenEvent::MiniGameEnd, static_cast<int>(gameModel), Score);
  HubGameCompleteDialogCtx summary;
  summary.AthId = athId;
  summary.Score = Score;
  // Equalling the old best score is not a new best.
  summary.NewBest = LastMaxScore < Score;
  summary.MaxScore = std::max(LastMaxScore, Score);
  for (const auto& [itemId, count] : rewards) summary.RewardDates.push_back({itemId, count});
  core::OpenOnce<HubGameCompleteDialog>(std::move(summary));
}

void HubGameBasePanel::OnStageReward(const GameStageReward& event) {
  const auto gains = ui::RewardDataExt::ToRewardData(event.StageReward.changes());
  // Several stages can give the same item, so counts add up: 5 and then 3 become one entry of 8.
  for (const core::RewardData& gain : gains) rewards[gain.ItemId] += gain.ItemCnt;
}

}  // namespace racer::home
