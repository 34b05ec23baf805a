/*
 * Supplies what is specific to time trials in the shared activity dialogs and the ranking row. The
 * main and selection dialogs get their manager through GetTrials and lead to each other: OnConfirm
 * opens the selection, and ClickClose there returns to the main dialog. Values are times, so they
 * are formatted as such, and the row finds the athlete in a JSON text within the user's data.
 */
#include "modes/timing_race/timing_race_dialogs.h"

#include "core/kits/game_utils.h"
#include "core/services/context.h"
#include "engine/data/json.h"
#include "engine/data/localisation.h"
#include "modes/selection/athlete_select_panel.h"
#include "modes/selection/open_preparation.h"
#include "modes/shared/best_record_entry.h"
#include "modes/timing_race/timing_race_manager.h"
#include "modes/timing_race/timing_race_screens.h"
#include "net/analytics/page_open_report.h"
#include "net/push/ws_client_events.h"
#include "progression/guide/guide_util.h"
#include "social/profile/avatar_util.h"

namespace racer::modes {

using core::GameUtils;

RACER_COMPONENT(TimingRaceRankItem);
RACER_COMPONENT(TimingRaceMainDialog);
RACER_COMPONENT(TimingRaceSelectDialog);
RACER_COMPONENT(TimingRaceCompleteDialog);

namespace {

TimingRaceManager& GetTrials() { return core::Context::Services<TimingRaceManager>(); }

// Additional data about a player in a ranking.
struct TimingRaceGameExUserInfo {
  std::int32_t TimeRaceModelId = 0;  // the athlete that ran the time
};
BOOST_DESCRIBE_STRUCT(TimingRaceGameExUserInfo, (), (TimeRaceModelId))

// Returns 0 if the text is empty or cannot be read.
std::int32_t ReadModelId(const std::string& ext) {
  TimingRaceGameExUserInfo info;
  std::string problem;
  // The text of the problem is dropped, because a row without a readable athlete is a normal case
  // that the caller shows without an avatar.
  const bool isRead =
      !ext.empty() &&
      engine::ReadJson(ext, engine::TypeOf<TimingRaceGameExUserInfo>(), &info, problem);
  return isRead ? info.TimeRaceModelId : 0;
}

}  // namespace

void TimingRaceRankItem::Setup(const pb::RankUserInfo& data) {
  // The base writes the score as a plain number into the same text, so it must run before the next
  // line replaces it with a time.
  PlayerRankItem::Setup(data);
  scoreText->SetText(data.score() < 1 ? "--" : GameUtils::TimeFormatToSeconds(data.score()));
  const std::int32_t model = ReadModelId(data.userinfo().ext());
  // Visibility and width are set in both cases, so a row that is filled again for another player
  // keeps neither from the last one. The frame is 314 wide with an avatar and 266 without.
  usedAnimal->GetObject().SetActive(model > 0);
  scoreBg->SetWidth(model > 0 ? hadHeadLength : noHeadLength);
  if (model > 0) usedAnimal->SetIcon(social::AvatarUtil::GetAthleteAvatarPath(model));
}

TimingRaceMainDialog::TimingRaceMainDialog()
    : ActivityMainDialog({net::WsClientEvents::TimingRaceRank, net::PageOpenEvent::EventTimingRace,
                          "TimingRaceMain", net::GuidePipelineType::IntroductionTimeRace}) {}

ActivityRaceManager& TimingRaceMainDialog::GetManager() const { return GetTrials(); }

std::string TimingRaceMainDialog::GetValueText(std::int32_t reqValue) const {
  return GameUtils::TimeFormatToMin(reqValue);
}

void TimingRaceMainDialog::OnConfirm() { OpenPreparation<TimingRaceSelectDialog>(CloseForNext()); }

void TimingRaceMainDialog::CLickIntro() {
  progression::GameIntroductionTool::ShowTimeRaceIntroduction();
}

ActivityRaceManager& TimingRaceSelectDialog::GetManager() const { return GetTrials(); }

void TimingRaceSelectDialog::FillContext(const ActivityRaceData&, AthleteSelectCtx& ctx) const {
  ctx.Title = engine::Localise("label_event_title_time");
}

void TimingRaceSelectDialog::ClickClose() { core::OpenOnce<TimingRaceMainDialog>(Leave()); }

void TimingRaceCompleteDialog::Show() {
  ActivityCompleteDialog::Show();
  bestRecord->Setup(dialogContext.FinishResult->BestRecord);
  // Hidden until the callbacks from OnStarAnim show them one by one.
  for (const auto& block : exAnimObjs) block->GetObject().SetActive(false);
}

void TimingRaceCompleteDialog::OnStarAnim(engine::Tween& anim) {
  constexpr float Interval = 0.1f, Seconds = 0.25f;
  // Leaves one interval for each medal before the first block. With 3 medals, the blocks start at
  // 0.3, 0.4 and 0.5 seconds; as each slides for 0.25 seconds, their movements overlap.
  float start = Interval * static_cast<float>(CountMedals());
  for (const auto& block : exAnimObjs) {
    // The callback runs after this method has returned, so it holds its own copies of the block
    // and the offset and does not use the dialog.
    anim.InsertCallback(start, [block, from = exAnimContentSize] {
      // The block is moved to its starting offset before it becomes visible; otherwise it could
      // appear at its old position first.
      block->SetAnchoredX(from);
      block->GetObject().SetActive(true);
      engine::Tween::AnchoredMoveX(*block, 0, Seconds).SetEase(engine::Ease::OutBack);
    });
    start += Interval;
  }
}

}  // namespace racer::modes
