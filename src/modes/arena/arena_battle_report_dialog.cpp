/*
 * Lists the player's arena races and keeps the list current while the dialog is open. ShowReports
 * copies the manager's reports and sets the row count, and the list view then calls ShowReport to
 * fill a row by its index. Each new report event repeats this.
 */
#include "modes/arena/arena_battle_report_dialog.h"

#include "core/kits/time_kit.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "engine/widgets/list_view.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_power_level.h"
#include "modes/arena/arena_stage_item.h"
#include "social/chat/chat_handler.h"
#include "social/profile/user_head_frame.h"

namespace racer::modes {

using core::TimeKit;
using engine::Bind;
using engine::Localise;

RACER_COMPONENT(ReportOneItem);
RACER_COMPONENT(ArenaBattleReportDialog);

namespace {

ArenaManager& GetArena() { return core::Context::Services<ArenaManager>(); }

}  // namespace

void ReportOneItem::Setup(const ArenaReportPlayerData& report) {
  // Index 0 is attack or victory, and index 1 is defense or defeat. The lookups with at() throw if
  // a list has fewer than two entries.
  const std::size_t type = report.IsAttack ? 0 : 1, result = report.IsVictory ? 0 : 1;
  playerName->SetText(report.UserInfo.GetDisplayName());
  playerIcon->Setup(report.UserInfo);
  isAttackIcon->SetIcon(typeIcons.at(type));
  // A negative number brings its own sign: 12 gives "+12", -8 gives "-8" and 0 gives "0".
  scoreChange->SetText(fmt::format("{}{}", report.ScoreChange > 0 ? "+" : "", report.ScoreChange));
  powerLevel->Setup(report.Power);
  stageItem->UpdateInfo(report.Score);
  stageItem->SetProgressText(std::to_string(report.Score));
  // Passes the elapsed time, not a time stamp: a race 90 seconds ago gives 90.
  timeText->SetText(social::ChatHandler::GetIntervalByStamp(
      TimeKit::GetServerTime() - static_cast<std::int32_t>(report.Time)));
  victoryText->SetText(Localise(report.IsVictory ? "label_arena_victory" : "label_arena_failure"));
  victoryText->SetColor(victoryColors.at(result));
  scoreChange->SetColor(victoryColors.at(result));
  victoryBg->SetFill(victoryFills.at(result));
}

void ArenaBattleReportDialog::Show() {
  Dialog::Show();
  // Bound before ShowReports, because the rows are filled through it.
  scrollRect->bind = Bind<&ArenaBattleReportDialog::ShowReport>(this);
  ShowReports();
  refresh.Follow<EventArenaBattleReport>(*this, [this] { ShowReports(); });
}

void ArenaBattleReportDialog::ShowReports() {
  GetArena().DisableRedDot();
  // The copy keeps row indices valid if the manager's list changes before the next refresh. It
  // must be replaced before SetCount.
  reports = GetArena().ArenaBattleReportData.PlayerDataList;
  noMember->SetActive(reports.empty());
  scrollRect->SetCount(static_cast<int>(reports.size()), true);
}

void ArenaBattleReportDialog::ShowReport(engine::SceneObject& row, int index) {
  row.Require<ReportOneItem>().Setup(reports.at(index));
}

}  // namespace racer::modes
