/*
 * Plays the race modes in the running game: the tests open a dialog, tap objects by path, send
 * escape requests or pushes with JSON bodies, and let time run before they look at the result.
 * What they check is which dialogs are open, what a title says and which athletes are chosen. The
 * choice is read from the static list MainSelectAthletes, which the PvP and the relay race screens
 * share, so the test that visits both closes all dialogs in between.
 */
#include "app/played_game.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/relay_race/relay_race_screens.h"
#include "modes/timing_race/timing_race_screens.h"
#include "net/push/receive_push.h"
#include "roster/athletes/athlete.h"

namespace racer::modes {
namespace {

using core::Context;

// The screens on which the player selects athletes for a race, in the complete game.
class RaceChoiceTest : public app::PlayedGameTest {
 protected:
  // Gives an empty string if the dialog is not open, so that the comparison fails instead of the
  // test crashing. In an open dialog, the named text must exist.
  static std::string Read(std::string_view dialog, std::string_view name) {
    const auto* const screen = core::FindOpenNamed(dialog);
    return screen ? screen->GetObject().Find(name)->GetComponent<engine::Text>()->GetText() : "";
  }
};

TEST_F(RaceChoiceTest, BackKeyClosesAthleteCardFirst) {
  Context::Services<PvPManager>().UseTicket();
  RunFor(1.5);
  Tap("cells/select_cell");  // a species that the player does not own yet
  ASSERT_TRUE(app::FindTouchPoint("athletePanelMini"));
  Tap("athletePanelMini");
  EXPECT_TRUE(app::FindTouchPoint("athletePanelMini"));
  core::Dialog<>::ProcessEscapeRequest();
  RunFor(0.3);
  EXPECT_FALSE(app::FindTouchPoint("athletePanelMini"));
  EXPECT_TRUE(core::FindOpenNamed("PvpSelectDialog"));
  core::Dialog<>::ProcessEscapeRequest();
  RunFor(0.3);
  EXPECT_FALSE(core::FindOpenNamed("PvpSelectDialog"));
}

// As after a race on another device, or when the server counts a round that the player left.
TEST_F(RaceChoiceTest, OpenSelectionFollowsTicketChanges) {
  Context::Services<PvPManager>().UseTicket();
  RunFor(1);
  Tap("cells/select_cell");
  // A copy, because the push could change the static list itself.
  const auto chosen = roster::AthleteSelected::MainSelectAthletes;
  net::ReceivePush("game.pvp.session.map.sync",
                   R"({"matchInfo": [{"mapId": 201, "titleKey": "map_name_201"}]})");
  EXPECT_EQ(Read("PvpSelectDialog", "titleText"), engine::Localise("map_name_201"));
  EXPECT_EQ(roster::AthleteSelected::MainSelectAthletes, chosen);
  core::Dialog<>::CloseAllDialogs();

  core::Open<RelayRaceSelectDialog>(RelayRaceSelectCtx{{}, 1001});
  RunFor(1);
  const std::int32_t runner = roster::AthleteSelected::MainSelectAthletes.front();
  // Doubled braces are literal ones for fmt; only the pair in usedAthlete takes the runner's id.
  // The push thus marks the chosen runner as used, and another must take its place.
  net::ReceivePush("game.relay.race.new.sync",
                   fmt::format(R"({{"relayRaceMap": {{"1001": {{"relayRaceCnt": 2,
                       "relayRaceLevelCnt": 3, "usedAthlete": [{}], "matchInfo": {{"mapId": 102}},
                       "basicInfo": {{"activityId": 1001}}}}}}}})",
                               runner));
  // With 2 races counted and 3 levels, the next race is number 2 + 1 of 3.
  EXPECT_TRUE(Read("RelayRaceSelectDialog", "titleText").ends_with("(3/3)"));
  EXPECT_NE(roster::AthleteSelected::MainSelectAthletes.front(), runner);
}

TEST_F(RaceChoiceTest, LeavingEventReturnsToPreviousTab) {
  const auto home = ui::HomeUI::InsHome();
  for (const auto tab : {net::ModuleType::Pvp, net::ModuleType::Activity}) {
    home->ModuleShowImmediately(tab);
    RunFor(0.5);
    core::Open<TimingRaceMainDialog>(TimingRaceMainCtx{{}, 901});
    RunFor(0.5);
    Tap("TimingRaceMainDialog/btnObj");
    // Two requests must be enough to close everything that was opened above the home screen.
    core::Dialog<>::ProcessEscapeRequest();
    RunFor(0.5);
    core::Dialog<>::ProcessEscapeRequest();
    RunFor(0.5);
    EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 0);
    EXPECT_TRUE(home->IsAt(tab));
  }
}

}  // namespace
}  // namespace racer::modes
