/*
 * Checks the ranking dialogs and the promotion dialog with a player whose data lives on a test
 * server. The tests change trophies or league stars with server functions, let the client catch up
 * with Play, and then read the rows and labels of the open dialog. League tests also move the
 * manual clock, since a reward exists only once the week in which the stars were won has ended.
 * Claims go through the dialog's button, and the league data of PvPManager tells whether a reward
 * is left.
 */
#include "core/kits/time_kit.h"
#include "engine/data/templates.h"
#include "engine/text/text.h"
#include "engine/widgets/list_view.h"
#include "engine/widgets/scroll_view.h"
#include "modes/pvp/pvp_league_views.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/pvp/pvp_rank_dialogs.h"
#include "progression/stages/stage_promotion_dialog.h"
#include "server/items.h"
#include "server/races/league.h"
#include "support/served_player_test.h"

namespace racer::modes {
namespace {

// The dialogs are opened directly with core::Open, without going through the home screen.
class RankingsTest : public test::ServedPlayerTest {
 protected:
  static std::string GetText(const engine::Component& dialog, std::string_view name) {
    return dialog.GetObject().Find(name)->GetComponent<engine::Text>()->GetText();
  }
};

TEST_F(RankingsTest, PullingTheListLoadsTheNextPage) {
  server::Rewards trophies;
  server::AddReward(trophies, 601, 100);
  server::ChangeBalances(GetServerPlayer(), trophies);
  core::Open<PvpRankTabsDialog>();
  Play(1.5);
  auto& dialog = *core::FindOpen<PvpRankTabsDialog>();
  auto& panel = *dialog.GetComponentInChildren<PlayerRankListPanel>();
  auto& list = *panel.GetComponentInChildren<engine::ListView>();
  EXPECT_EQ(list.GetCount(), 20);
  // Rows count from 0 and ranks from 1, so row 3 has rank 4.
  EXPECT_EQ(GetText(*list.FindRow(3)->GetComponent<PlayerRankItem>(), "rankText"), "4");
  // The trophies added above must have given the player a rank; without one, the text would be two
  // dashes.
  EXPECT_NE(
      GetText(*panel.GetObject().Find("selfItem")->GetComponent<PlayerRankItem>(), "rankText"),
      "--");
  // A rank of six digits is shown in full.
  auto& place = *panel.GetObject().Find("selfItem")->GetComponentInChildren<RankPlace>();
  place.SetRank(234567);
  Run(0);
  const auto* const number = place.GetComponentInChildren<engine::Text>();
  EXPECT_FALSE(number->GetLayout().GetLines().front().isCut);
  panel.RefreshSign(1);  // pulled at the top, which loads nothing
  Play(0.2);
  EXPECT_EQ(list.GetCount(), 20);
  // Starting from 20 rows, each pass adds one page: 40, then 60. The second call comes while the
  // first request is still open and must not bring another 20.
  for (int rows = 40; rows <= 60; rows += 20) {
    panel.RefreshSign(-1);
    panel.RefreshSign(-1);  // repeated before the answer
    Play(0.2);
    EXPECT_EQ(list.GetCount(), rows);
  }
  // A tab requests its list when it is first shown.
  EXPECT_EQ(dialog.GetComponentsInChildren<engine::ListView>()[1]->GetCount(), 0);

  // The player reopens the rankings before the next page has arrived.
  panel.RefreshSign(-1);
  // The page requested just before belongs to the closed dialog. The new one must hold its own
  // first page alone, with 20 rows and rank 4 still in row 3.
  dialog.Close();
  core::Open<PvpRankTabsDialog>();
  Play(1.5);
  const auto& reopened =
      *core::FindOpen<PvpRankTabsDialog>()->GetComponentInChildren<engine::ListView>();
  EXPECT_EQ(reopened.GetCount(), 20);
  EXPECT_EQ(GetText(*reopened.FindRow(3)->GetComponent<PlayerRankItem>(), "rankText"), "4");
}

// Rows that scroll into view later appear without an animation.
TEST_F(RankingsTest, FirstRowsSlideInOneByOne) {
  core::Open<PvpRankListDialog>();
  auto& dialog = *core::FindOpen<PvpRankListDialog>();
  auto& list = *dialog.GetComponentInChildren<engine::ListView>();
  // Rows exist only after the list has arrived, and isSliding needs the row that it looks at.
  ASSERT_TRUE(PlayUntil([&] { return list.FindRow(1) != nullptr; }));
  // At rest, the background of a row is at x = 0. More than one unit away, on either side, counts
  // as still sliding.
  const auto isSliding = [&](int item) {
    return std::abs(list.FindRow(item)->Find("bg")->GetRect()->GetAnchoredPosition().x) > 1;
  };
  EXPECT_TRUE(isSliding(5));
  Play(0.2);
  // Row 5 has its turn after the rows above it, so it is still away from its place after 0.2
  // seconds.
  EXPECT_TRUE(isSliding(5));
  Play(1.2);
  EXPECT_FALSE(isSliding(5));
  list.JumpTo(12);
  Run(0);
  // Row 13 comes into view by the jump, when the opening animation is over, and must be in place
  // at once.
  EXPECT_FALSE(isSliding(13));
}

TEST_F(RankingsTest, EndedLeaguePaysOnce) {
  const PvpLeague& league = core::Context::Services<PvPManager>().League;
  core::Open<PvpLeagueRankDialog>();
  Play(0.5);
  auto& dialog = *core::FindOpen<PvpLeagueRankDialog>();
  const auto isShown = [&](const char* name) { return dialog.GetObject().Find(name)->IsActive(); };
  EXPECT_TRUE(isShown("unJoinTips"));
  auto& list = *dialog.GetComponentInChildren<engine::ListView>();
  list.JumpTo(9);
  // Begins the session anew, as a reconnect does, while the list is scrolled to row 9.
  GetSession().Begin(true);
  Play(0.5);
  EXPECT_EQ(list.GetFirstVisible(), 9) << "must keep its place after a reconnect";
  server::AddLeagueStars(GetServerPlayer(), 8);
  Play(0.2);
  EXPECT_TRUE(league.Data.IsJoin);
  EXPECT_TRUE(isShown("timeDown"));
  // A race that the player has left may end later.
  server::AddLeagueStars(GetServerPlayer(), 5);
  Play(0.2);
  const auto& own =
      *dialog.GetObject().Find("selfItem")->GetComponent<PvpLeagueRankPanelListItem>();
  // Stars of one week add up: 8 + 5 = 13.
  EXPECT_EQ(GetText(own, "score"), "13");

  // Once the league's time is over, races earn no stars, and the hint says so.
  const auto& hint = dialog.GetObject().Find("hint")->Require<engine::LocalisedText>();
  EXPECT_EQ(hint.GetTerm(), "ui_league_intro_1");
  // Moves the clock by exactly the time that is left, so the league is over but its week is not
  // yet rewarded.
  engine::Time::AdvanceManualClock(league.GetTimeLeft());
  Play(0.2);
  EXPECT_EQ(hint.GetTerm(), "ui_league_counted");
  EXPECT_TRUE(isShown("timeDown"));

  constexpr double Week = 604800;
  engine::Time::AdvanceManualClock(Week);
  // Adds no stars, so the reward expected below comes from those won before the league ended.
  server::AddLeagueStars(GetServerPlayer(), 0);
  Play(0.2);
  ASSERT_TRUE(league.ExistReward());
  EXPECT_TRUE(isShown("btnShiny"));
  // Both presses come before Play lets an answer arrive, so the second one meets a claim that is
  // still under way.
  dialog.BtnCLick();
  dialog.BtnCLick();
  Play(0.3);
  EXPECT_FALSE(league.ExistReward());
}

// The player has won stars in two weeks and claims both rewards in the third.
TEST_F(RankingsTest, LeagueShowsRankingOfEachUnclaimedReward) {
  const PvpLeague& league = core::Context::Services<PvPManager>().League;
  for (int week = 0; week < 2; ++week) {
    server::AddLeagueStars(GetServerPlayer(), 8);
    Play(0.2);
    // Goes on to the beginning of the next week, when nobody has many stars yet.
    engine::Time::AdvanceManualClock(
        static_cast<double>(league.Data.ActivityTime.End - core::TimeKit::GetServerTime()) + 1);
  }
  GetSession().Begin(true);
  Play(0.2);
  core::Open<PvpLeagueRankDialog>();
  Play(0.5);
  auto& dialog = *core::FindOpen<PvpLeagueRankDialog>();
  // Looks up the first row on each call, because the list changes its content after a claim. The
  // first row has the best score.
  const auto getBestScore = [&] {
    const auto& first = *dialog.GetComponentInChildren<engine::ListView>()->FindRow(0);
    return std::stoi(GetText(*first.GetComponent<PvpLeagueRankPanelListItem>(), "score"));
  };
  // While a reward is unclaimed, the list shows an ended week, whose best score is above the
  // player's 8. After the second claim it shows the current week, in which the leader still has
  // fewer than 8.
  for (int rewards = 2; rewards > 0; --rewards) {
    ASSERT_TRUE(league.ExistReward());
    EXPECT_GT(getBestScore(), 8) << rewards;
    dialog.BtnCLick();
    Play(0.5);
  }
  EXPECT_FALSE(league.ExistReward());
  EXPECT_LT(getBestScore(), 8);
}

TEST_F(RankingsTest, PromotionShowsWhatIsUnlocked) {
  bool isClosed = false;
  // The close action writes to a local variable, which must live until the dialog has closed.
  core::Open<progression::StagePromotionDialog>(
      progression::StagePromotionCtx{{.onCloseAction = [&] { isClosed = true; }}, 1480, 1512});
  auto& dialog = *core::FindOpen<progression::StagePromotionDialog>();
  // Judges a panel by its alpha, since a panel that has faded out can still be active.
  const auto isShown = [&](const char* name) {
    return dialog.GetObject().Find(name)->GetComponent<engine::CanvasGroup>()->GetAlpha() > 0.9f;
  };
  Play(1);
  Tap({540, 200});  // too early
  EXPECT_FALSE(isShown("detailPanel"));
  Play(4);
  EXPECT_EQ(GetText(dialog, "trophyText"), "1512");
  EXPECT_TRUE(isShown("detailPanel"));
  // The same tap did nothing after one second; now that the details are shown, it leads on to the
  // unlocked items, and the next one closes the dialog.
  Tap({540, 200});
  Play(1.5);
  EXPECT_TRUE(isShown("resPanel"));
  EXPECT_FALSE(isShown("detailPanel")) << "must be hidden behind the unlocked items";
  Tap({540, 200});
  Play(0.1);
  EXPECT_TRUE(isClosed);
}

}  // namespace
}  // namespace racer::modes
