/*
 * Implements the relay race screens: the main screen, the selection of an athlete for each round,
 * and the results. The main dialog has two modes. Before a relay it shows the event's ranking and
 * rewards, and during one it shows the ranking of the rounds and the progress. Confirming leads to
 * the selection, and closing the selection leads back to the main dialog. The base classes hand
 * over general race data that is cast to RelayRaceData without a check, so the manager returned by
 * GetManager must supply that type.
 */
#include "modes/relay_race/relay_race_dialogs.h"

#include "core/dialog/tips_dialog.h"
#include "core/kits/collection_kit.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "modes/relay_race/relay_race_manager.h"
#include "modes/relay_race/relay_race_screens.h"
#include "modes/selection/athlete_select_panel.h"
#include "modes/selection/open_preparation.h"
#include "net/account/login_helper.h"
#include "net/analytics/page_open_report.h"
#include "net/push/ws_client_events.h"
#include "progression/guide/guide_util.h"
#include "roster/athletes/athlete.h"

namespace racer::modes {

using core::CollectionKit;
using engine::Localise;

RACER_COMPONENT(RelayRaceRankItem);
RACER_COMPONENT(RelayRaceMainDialog);
RACER_COMPONENT(RelayRaceSelectDialog);
RACER_COMPONENT(RelayRaceResultDialog);
RACER_COMPONENT(RelayRaceCompleteDialog);

namespace {

RelayRaceManager& GetRelays() { return core::Context::Services<RelayRaceManager>(); }

std::string GetPoints(std::int32_t points) { return Localise("label_event_relay_point", points); }

}  // namespace

void RelayRaceRankItem::Setup(const pb::RankUserInfo& data) {
  PlayerRankItem::Setup(data);
  // Scores below 1 are shown as "--" and not as zero points.
  scoreText->SetText(data.score() < 1 ? "--" : GetPoints(data.score()));
  // The row can also be used outside the main dialog, where screen is null. During a relay the
  // pinned row is hidden, so the player's own row in the list is highlighted instead, found by
  // user id.
  const auto* const screen = GetComponentInParent<RelayRaceMainDialog>();
  const bool standsOut =
      self || (screen && screen->PartMode() && net::LoginHelper::IsSelf(data.userinfo().userid()));
  // The flag serves as the index: 0 picks the normal look, 1 the highlighted one.
  bg->SetStyle(CollectionKit::GetElementSafe(bgSprite, standsOut));
  sourceBgIcon->SetFill(CollectionKit::GetElementSafe(sourceBgColor, standsOut));
}

RelayRaceMainDialog::RelayRaceMainDialog()
    : ActivityMainDialog({net::WsClientEvents::RelayRaceRank, net::PageOpenEvent::EventRelayRace,
                          "RelayRaceMain", net::GuidePipelineType::IntroductionRelayRace}) {}

ActivityRaceManager& RelayRaceMainDialog::GetManager() const { return GetRelays(); }

std::string RelayRaceMainDialog::GetValueText(std::int32_t reqValue) const {
  return GetPoints(reqValue);
}

void RelayRaceMainDialog::SetView() {
  const auto& relay = static_cast<const RelayRaceData&>(*Data);
  // Must be set before the layout and the rows, since SetLayout and RelayRaceRankItem both depend
  // on the mode.
  partMode = relay.IsUnderWay();
  btnText->SetText(Localise(partMode ? "label_continue" : "label_start"));
  // RaceRound counts from 0, so a relay of three rounds starts at "(1/3)".
  progressText->SetText(fmt::format("({}/{})", relay.RaceRound + 1, relay.MaxRaceRound));
  SetLayout();
  if (!partMode) return ActivityMainDialog::SetView();
  // During a relay the ranking is already part of the data, so nothing is requested. The old rows
  // are cleared first, and the list is then handed over as page 1 of 1.
  ranking.reset();
  rankList->Clear();
  rankList->HandPage(1, 1, relay.RoundRankList);
}

void RelayRaceMainDialog::SetLayout() {
  // These vectors hold one value per mode, not a point: x applies before a relay and y during one.
  const auto choose = [this](engine::Vector2 places) { return partMode ? places.y : places.x; };
  progressText->GetObject().SetActive(partMode);
  selfContent->SetActive(!partMode);
  rewardPanel->GetObject().SetActive(!partMode);
  btnText->GetRect().SetAnchoredY(choose(btnPos));
  // Only the vertical offsets change. The top distance is stored as a positive number and negated
  // here, so 200 becomes an offset of -200.
  rankListContent->SetOffsets({rankListContent->GetOffsetMin().x, choose(rankListBottomPos)},
                              {rankListContent->GetOffsetMax().x, -choose(rankListTopPos)});
}

// Refuses to start a relay if the player has too few athletes, because each round needs a different
// athlete.
void RelayRaceMainDialog::OnConfirm() {
  const int rounds = static_cast<const RelayRaceData&>(*Data).MaxRaceRound;
  const auto& athletes = core::Context::Services<roster::Athlete>().AthleteInfoDict;
  // Applies only to a new relay; one that is under way can be continued with any roster. For three
  // rounds, two athletes are refused and three are enough.
  if (!partMode && std::ssize(athletes) < rounds)
    return core::TipsDialog::ShowDialog(Localise("tip_event_relay_athletes", rounds));
  OpenPreparation<RelayRaceSelectDialog>(CloseForNext());
}

void RelayRaceMainDialog::CLickIntro() {
  progression::GameIntroductionTool::ShowRelayRaceIntroduction();
}

ActivityRaceManager& RelayRaceSelectDialog::GetManager() const { return GetRelays(); }

void RelayRaceSelectDialog::FillContext(const ActivityRaceData& data, AthleteSelectCtx& ctx) const {
  const auto& relay = static_cast<const RelayRaceData&>(data);
  ctx.Title = fmt::format("{} ({}/{})", Localise("label_event_title_relay"), relay.RaceRound + 1,
                          relay.MaxRaceRound);
  // Athletes used in earlier rounds are passed on as sleeping, which keeps to the rule of a
  // different athlete for each round.
  ctx.SleepAthlete = relay.UsedAthlete;
}

// Closing returns to the main dialog, which then shows the current state of the relay.
void RelayRaceSelectDialog::ClickClose() { core::OpenOnce<RelayRaceMainDialog>(Leave()); }

std::string RelayRaceResultDialog::GetExtraText(const response::SingleFinishState& finish) const {
  return "+" + GetPoints(finish.relayscore());
}

void RelayRaceCompleteDialog::Show() {
  // The base class has to run first, because it may hide the parent of the score text, which is
  // shown again below.
  ActivityCompleteDialog::Show();
  scoreText->SetText(GetPoints(dialogContext.FinishResult->Score));
  scoreText->GetObject().GetParent()->SetActive(true);  // the panel hides it if the time is unknown
}

}  // namespace racer::modes
