/*
 * Shows a trophy race's result in two stages. Show fills the panel with ranks and rewards, and
 * when the panel's animation ends, SetStarView fills the strip with one line for each source of
 * stars. LoopAnim then drifts the strip to the left, pass after pass, until the dialog is
 * destroyed. Both stages read the same FinishResult from the dialog's context.
 */
#include "modes/pvp/pvp_complete_dialog.h"

#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "engine/base/find_value.h"
#include "engine/text/text.h"
#include "modes/pvp/pvp_complete_star.h"
#include "progression/guide/guide_manager.h"
#include "race/flow/game_report.h"
#include "race/results/complete_panel.h"
#include "race/units/game_core_manager.h"

namespace racer::modes {

using core::ResType;
using engine::Tween;
using net::CompetitionType;
using net::GuidePipelineType;
using race::GameReport;
using race::GameReportEvents;

RACER_COMPONENT(PvpCompleteStarItemWidget);
RACER_COMPONENT(PvpCompleteDialog);

void PvpCompleteStarItemWidget::Setup(const economy::ResAcqDistribution& source) {
  starCountText->SetText(fmt::format("x{}", source.ChannelAcqCnt));
  // Kept for OnClick, which shows it as a tip.
  description = source.ChannelDesc;
}

void PvpCompleteStarItemWidget::OnClick() { core::TipsDialog::ShowDialog(description); }

void PvpCompleteDialog::Show() {
  Dialog::Show();
  GameReport::BattleReport(GameReportEvents::BattleResult, CompetitionType::SinglePvp);
  // Hidden before SetComplete, whose callback shows the strip again; hiding it afterwards could
  // undo that.
  starView->GetObject().SetActive(false);
  SetComplete();
  const auto& units = race::GameCoreManager::Instance().AthleteData;
  if (const auto player = units.GetFullData(units.TrackedUnit).Mono) player->ShowPlayerTag();
  if (auto* const guide = core::Context::FindService<progression::GuideManager>()) {
    // Both guides point at the same button. Shows the second guide only if the first is not shown.
    if (!guide->Trigger(GuidePipelineType::FirstTimeOperate, 2))
      guide->Trigger(GuidePipelineType::PvpMatch, 6);
  }
}

void PvpCompleteDialog::SetComplete() {
  // The context must hold a FinishResult, because it is dereferenced here and in SetStarView
  // without a test.
  const PvPFinishResult& result = *dialogContext.FinishResult;
  race::CompletePanelVm vm{.RoomDetail = dialogContext.RoomDetail,
                           .AllRankResult = result.AllRankResult,
                           .BattleTime = result.BattleTime,
                           .MultiplierState = result.MultiplierState,
                           .AcqDistribution = result.AcqDistribution,
                           .OnAnimComplete = [this] { SetStarView(); }};
  // Omits the stars, because the star strip shows them.
  std::ranges::copy_if(
      result.Changes, std::back_inserter(vm.Rewards),
      [](const core::RewardData& change) { return change.GetResType() != ResType::Star; });
  completePanel->SetUp(std::move(vm));
}

void PvpCompleteDialog::SetStarView() {
  const auto& sources = dialogContext.FinishResult->AcqDistribution;
  // The sources are keyed by the number of the resource type, hence the cast. The pointer is null
  // if the race brought no stars.
  const auto* const stars = engine::FindValue(sources, static_cast<std::int32_t>(ResType::Star));
  std::vector<PvpCompleteStarVm> rows;
  if (stars) {
    for (const economy::ResAcqDistribution& source : *stars) {
      rows.push_back({.StarEnable = true,
                      .DescTxt = source.ChannelName,
                      .OnSetup = [source](modes::PvpCompleteStarItem& item) {
                        // Runs inside PvpCompleteStarItem::Setup before the layout is rebuilt, so
                        // the line is measured with its count already set.
                        item.Require<PvpCompleteStarItemWidget>().Setup(source);
                      }});
    }
  }
  // Without lines the strip stays hidden and no animation starts.
  if (rows.empty()) return;
  starView->GetObject().SetActive(true);
  starView->Setup(rows);
  LoopAnim();
}

void PvpCompleteDialog::LoopAnim() {
  constexpr float Speed = 300;  // canvas units per second
  engine::RectTransform& strip = starView->GetItemContent();
  // Scatters the lines, then adds the canvas width to the end of the last one, so that the strip
  // travels beyond its own length. For example, an end at 1800 and a canvas 1200 wide give 3000
  // units, which take 10 seconds at this speed.
  const float length = starView->SetupMove() + GetCanvas().GetRect().GetWidth();
  // Stored so that OnDestroyed can kill it, because the completion callback uses this dialog and
  // its strip.
  starAnim = Tween::AnchoredMoveX(strip, -length, length / Speed)
                 .SetEase(engine::Ease::Linear)
                 .OnComplete([this, &strip] {
                   // Returns the strip to its start before the next pass, which places the lines
                   // anew.
                   strip.SetAnchoredX(10);
                   LoopAnim();
                 });
}

void PvpCompleteDialog::ClickClose() {
  GameReport::BattleReport(GameReportEvents::BattleContinue, CompetitionType::SinglePvp);
  race::GameFlowManager::Instance().QuitToHome();
  Close();  // QuitToHome does not close this dialog if it opened in the lobby
}

bool PvpCompleteDialog::HandleBackEvent() {
  // Leaves by the same path as the close button, so the report is sent and the player returns
  // home.
  ClickClose();
  return true;
}

}  // namespace racer::modes
