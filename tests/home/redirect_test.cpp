/*
 * Checks links to game screens for a player held by a test server. DoRedirect must open the target
 * or, if it is locked, show a tip, while HasContent tells beforehand whether a target is worth
 * promoting. Both tests call RedirectIntegrated::OnInit before they resolve the RedirectManager.
 * They then raise the player through the server's balances and let time pass before they check the
 * unlocked targets.
 */
#include "athletes/boutique/boutique_screens.h"
#include "athletes/capture/capture_screens.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "home/redirect/redirect_integrated.h"
#include "modes/pvp/pvp_screens.h"
#include "modes/timing_race/timing_race_manager.h"
#include "net/push/receive_push.h"
#include "progression/battle_pass/battle_pass_screens.h"
#include "server/items.h"
#include "support/served_player_test.h"
#include "ui/redirect/redirect_manager.h"

namespace racer::home {
namespace {

using ui::RedirectType;

struct RedirectTest : test::ServedPlayerTest {};

TEST_F(RedirectTest, LinksOpenTheirScreenUnlessLocked) {
  core::ServiceContainer& services = core::Context::GetPlayerCtx()->GetContainer();
  RedirectIntegrated::OnInit(services);
  // Begins each link with exactly one message open. If the message is gone afterwards, the link
  // has left the screen it was followed from.
  const auto go = [&](RedirectType type) {
    core::Dialog<>::CloseAllDialogs();
    core::Open<core::CommonMsgDialog>(core::CommonMsgDialogCtx());
    services.Resolve<ui::RedirectManager>()->DoRedirect(type, std::string());
    Play(0.1);
  };
  const auto isLeft = [] { return !core::IsOpen<core::CommonMsgDialog>(); };

  for (const RedirectType locked :
       {RedirectType::AthleteCapture, RedirectType::Shop, RedirectType::BattlePass,
        RedirectType::ActivityCenter, RedirectType::PvpLeague, RedirectType::Boutique}) {
    go(locked);
    EXPECT_FALSE(isLeft()) << static_cast<int>(locked);
    EXPECT_TRUE(core::IsOpen<core::TipsDialog>()) << static_cast<int>(locked);
  }
  go(RedirectType::PvpModeSelect);
  // A locked link leaves two dialogs open, the message and the tip. Here there must be just one.
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);

  server::Rewards experience;
  // The amount is large enough to unlock the targets below, four of which gave a tip above.
  server::AddReward(experience, 501, 100'000);
  server::ChangeBalances(GetServerPlayer(), experience);
  Play(0.1);
  go(RedirectType::AthleteCapture);
  EXPECT_TRUE(isLeft() && core::IsOpen<athletes::CaptureGachaDialog>());
  go(RedirectType::Boutique);
  EXPECT_TRUE(isLeft() && core::IsOpen<athletes::BoutiqueDialog>());
  go(RedirectType::PvpLeague);
  EXPECT_TRUE(core::IsOpen<modes::PvpLeagueRankDialog>());
  go(RedirectType::BattlePass);
  EXPECT_TRUE(core::IsOpen<progression::BattlePassDialog>());
  // Home has no dialog to look for, so the closed message is the sign of success.
  go(RedirectType::Home);
  EXPECT_TRUE(isLeft());
}

// Promotions that open by themselves wait until their target is available.
TEST_F(RedirectTest, LockedOrEndedTargetsAreNotPromoted) {
  core::ServiceContainer& services = core::Context::GetPlayerCtx()->GetContainer();
  RedirectIntegrated::OnInit(services);
  const auto& links = *services.Resolve<ui::RedirectManager>();
  const std::pair<RedirectType, std::string> places[] = {
      {RedirectType::TimingRace, ""},
      {RedirectType::BattlePass, ""},
      {RedirectType::DiscountGift, R"({"WindowId": 106})"}};
  // Gives one sign per place, in the order of the array: "--+" means that the discount gift alone
  // has content.
  const auto list = [&] {
    std::string invitations;
    for (const auto& [type, data] : places) invitations += links.HasContent(type, data) ? '+' : '-';
    return invitations;
  };
  EXPECT_EQ(list(), "--+") << "for a beginner";
  server::Rewards experience;
  server::AddReward(experience, 501, 100'000);
  server::ChangeBalances(GetServerPlayer(), experience);
  Play(0.1);
  auto& races = core::Context::Services<modes::TimingRaceManager>().DataDict;
  // Lifts the lock directly in the client's data instead of waiting for a message from the server.
  for (auto& [id, race] : races) race.ActivityBasicData.LockState = false;
  EXPECT_EQ(list(), "+++");
  // An end time of 1 lies far in the past. The two pushes then take away the battle pass and the
  // gift.
  for (auto& [id, race] : races) race.ActivityBasicData.ActivityTime.End = 1;
  net::ReceivePush("game.battlepass.sync", R"({"sid": 9999})");
  net::ReceivePush("shop.goods.sync", "{}");
  EXPECT_EQ(list(), "---");
  // Having no races at all must give the same answer as having races that ended.
  races.clear();
  EXPECT_EQ(list(), "---");
}

}  // namespace
}  // namespace racer::home
