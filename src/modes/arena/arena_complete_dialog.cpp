/*
 * Presents the outcome of an arena race as one timed sequence, with a bubble that breaks down the
 * score change. Show passes the result to SetComplete, which fills the reward panel, looks up the
 * stages before and after, and adds the title, the score change and the counting score to the
 * shared tween. The counting calls SetStage for the shown values, and that is where a promotion is
 * noticed.
 */
#include "modes/arena/arena_complete_dialog.h"

#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/text/text.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_pipeline.h"
#include "modes/arena/arena_stage_item.h"
#include "modes/arena/arena_util.h"
#include "progression/stages/stage_handler.h"
#include "race/flow/game_report.h"
#include "race/results/complete_panel.h"
#include "ui/bubbles/tips_bubble.h"
#include "ui/widgets/animated_button.h"

namespace racer::modes {

using core::ResType;
using engine::Ease;
using engine::Tween;
using net::CompetitionType;
using race::GameReport;
using race::GameReportEvents;

RACER_COMPONENT(ArenaScoreDescItem);
RACER_COMPONENT(ArenaScoreDescTip);
RACER_COMPONENT(ArenaCompleteDialog);

void ArenaScoreDescItem::Setup(const economy::ResAcqDistribution& source, bool isFirst) {
  desc->SetText(source.ChannelName);
  // The first source is shown as the base amount, without a sign. Amounts of 20, 5 and -3 become
  // "20", "+5" and "-3".
  const bool isBonus = !isFirst && source.ChannelAcqCnt > 0;
  score->SetText(fmt::format("{}{}", isBonus ? "+" : "", source.ChannelAcqCnt));
}

void ArenaScoreDescTip::ShowTip(const Sources& sources, engine::Transform& at) {
  SetDistribution(sources);
  tipsBubble->ShowTips(at);
}

void ArenaScoreDescTip::SetDistribution(const Sources& sources) {
  // The pool is created on first use and kept, so opening the bubble again reuses the rows that
  // HideAll has hidden.
  if (!itemPool) itemPool.emplace(itemPrefab->GetComponent<ArenaScoreDescItem>());
  itemPool->HideAll();
  for (const economy::ResAcqDistribution& source : sources) {
    // Sources that contributed nothing get no row. The address comparison finds the first source
    // of the list, so if that one is zero, the next still counts as a bonus.
    if (source.ChannelAcqCnt != 0)
      itemPool->InstantiateOne(*itemRoot).Setup(source, &source == &sources.front());
  }
}

void ArenaCompleteDialog::Show() {
  ShowBase();
  GameReport::BattleReport(GameReportEvents::BattleResult, CompetitionType::Arena);
  SetComplete(dialogContext.FinishResult->IsWin);
}

void ArenaCompleteDialog::SetComplete(bool isWin) {
  const ArenaFinishResult& result = *dialogContext.FinishResult;
  SetPanel();
  beforeStageConfig = ArenaUtil::GetStageByScore(result.BeforeScore);
  afterStageConfig = ArenaUtil::GetStageByScore(result.AfterScore);
  // Shows the old score at once, because the counting starts only after half a second.
  ShowScore(result.BeforeScore);
  score->SetText(fmt::format("{}{}", isWin ? "+" : "", result.ScoreChange));
  // Must exist before SetTitle and ScoreAnim, which insert their own tweens. OnDestroyed kills it,
  // as its callback uses this dialog.
  anim = engine::Sequence(*this);
  // Counts from 0.5 to 1.7 seconds.
  anim.Insert(0.5f, Tween::Run(*this, result.BeforeScore, result.AfterScore, 1.2f,
                               [this](std::int32_t shown) { SetStage(shown); }));
  SetTitle(isWin);
  bubblePos->GetObject().SetActive(result.ScoreChange != 0);
  bubblePos->Require<ui::AnimatedButton>().onClick +=
      engine::Bind<&ArenaCompleteDialog::ShowBubble>(this);
  // Without a change, the score text stays where it is and fully visible.
  if (result.ScoreChange != 0) ScoreAnim(isWin);
}

void ArenaCompleteDialog::SetPanel() {
  const ArenaFinishResult& result = *dialogContext.FinishResult;
  race::CompletePanelVm vm{.RoomDetail = dialogContext.RoomDetail,
                           .AllRankResult = result.AllRankResult,
                           .MultiplierState = result.MultiplierState,
                           .AcqDistribution = result.AcqDistribution,
                           .ShowRank = false};
  // Stars are left out of the rewards shown.
  std::ranges::copy_if(
      result.Changes, std::back_inserter(vm.Rewards),
      [](const core::RewardData& change) { return change.GetResType() != ResType::Star; });
  completePanel->SetUp(std::move(vm));
}

// Shows the title. The title for a victory shrinks into place like a stamp. The title for a defeat
// drops in from above.
void ArenaCompleteDialog::SetTitle(bool isWin) {
  topDesc->GetObject().SetActive(isWin);
  topDescFail->GetObject().SetActive(!isWin);
  if (isWin) {
    topDesc->SetLocalScale(2.43f);
    anim.Insert(0.2f, Tween::Scale(*topDesc, 1, 0.1f).SetEase(Ease::OutBack));
    return;
  }
  score->SetColor(failColor);
  // The resting place must be read before the title is moved 400 units above it, as the tween ends
  // there.
  const float rest = topDescFail->GetAnchoredPosition().y;
  topDescFail->SetAnchoredY(rest + 400);
  anim.Insert(0.2f, Tween::AnchoredMoveY(*topDescFail, rest, 0.2f).SetEase(Ease::OutBack));
}

void ArenaCompleteDialog::ScoreAnim(bool isWin) {
  // The text starts invisible and 60 units off its place, below it for a victory and above it for
  // a defeat. It therefore rises or falls into place between 0.7 and 0.9 seconds.
  constexpr float Way = 60, Start = 0.7f, Seconds = 0.2f;
  engine::RectTransform& place = score->GetRect();
  const float rest = place.GetAnchoredPosition().y;
  score->SetAlpha(0);
  place.SetAnchoredY(rest + (isWin ? -Way : Way));
  anim.Insert(Start, Tween::Fade(*score, 1, Seconds));
  anim.Insert(Start, Tween::AnchoredMoveY(place, rest, Seconds).SetEase(Ease::OutBack));
}

void ArenaCompleteDialog::ShowScore(std::int32_t shownScore) {
  stageItem->UpdateInfo(shownScore);
  const net::ArenaStageCfg* const stage = ArenaUtil::GetStageByScore(shownScore);
  // If no stage matches the score, the previous name stays.
  if (stage) stageName->SetText(progression::StageDisplayHandler::GetStageName(*stage));
}

void ArenaCompleteDialog::SetStage(std::int32_t shownScore) {
  ShowScore(shownScore);
  // Runs repeatedly during the counting, so the flag limits the celebration to one. A score
  // without a stage on either side has none.
  if (showStageUpgrade || !beforeStageConfig || !afterStageConfig) return;
  // Waits until the count reaches the new stage, and skips an unchanged or lower stage. If the
  // stages start at 1000 and 1200 and the score goes from 1180 to 1230, this passes at the first
  // shown value of 1200 or more.
  if (shownScore < afterStageConfig->Start || beforeStageConfig->Start >= afterStageConfig->Start)
    return;
  showStageUpgrade = true;
  const ArenaFinishResult& result = *dialogContext.FinishResult;
  // This is the manager's ShowScore, which gets the real scores and not the one being counted.
  core::Context::Services<ArenaManager>().ShowScore(result.BeforeScore, result.AfterScore);
}

void ArenaCompleteDialog::ShowBubble() {
  const auto& sources = dialogContext.FinishResult->AcqDistribution;
  // The result is null if no source changed the arena score, and then a tap shows no bubble.
  const auto* const ofScore =
      engine::FindValue(sources, static_cast<std::int32_t>(ResType::ArenaScore));
  if (ofScore) descTip->ShowTip(*ofScore, *bubblePos);
}

void ArenaCompleteDialog::ClickClose() {
  GameReport::BattleReport(GameReportEvents::BattleContinue, CompetitionType::Arena);
  race::GameFlowManager::Instance().QuitToHome();
  Close();  // QuitToHome does not close this dialog if it opened in the lobby
}

bool ArenaCompleteDialog::HandleBackEvent() {
  // The back key takes the same way out as the button, so the report is sent and the race is left
  // in both cases.
  ClickClose();
  return true;
}

}  // namespace racer::modes
