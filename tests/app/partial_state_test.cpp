/*
 * Tests reconnects after which the server sends only part of its state, or none. Two login steps
 * take the player's session away at the start of a login and give it back at the end, and then
 * pushInstead decides what the game receives. Several tests lose the answer to a request with
 * StopResponding, call Reconnect, and then check what the game shows and sends. The game must not
 * drop athletes because of a partial state; a relaunch or a whole state brings the true roster.
 */
#include "app/played_game.h"
#include "athletes/capture/capture_screens.h"
#include "athletes/dress_up/athlete_dress_up.h"
#include "athletes/roster/athlete_screens.h"
#include "athletes/training/training_screens.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "home/hub/hub_manager.h"
#include "roster/athletes/athlete.h"
#include "server/athletes.h"
#include "server/game_session.h"
#include "server/items.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/world.h"

namespace racer::app {
namespace {

using core::Context;
using server::Events;

constexpr int TrainingCoin = 401, CapsuleToken = 1301, Hat = 3320, Lamp = 734;

void MakeTrainer(server::Player& player) {
  MakeSamplePlayer(player);
  server::Rewards gifts;
  server::AddReward(gifts, TrainingCoin, 1000);
  server::AddReward(gifts, CapsuleToken, 100);
  server::AddReward(gifts, Hat, 1);
  server::ChangeBalances(player, gifts);
  // The tests need several athletes: athleteinfo(1) reads the second, and
  // AthleteRemovedElsewhereDisappearsAfterRelaunch removes one in each of two rounds and still
  // reads before[1], so it must start with three or more.
  server::AddAthlete(player, 202);
}

// If set, the server calls this after a reconnect instead of sending its state.
std::atomic<void (*)(server::Player&)> pushInstead = nullptr;
server::GameSession* partialSession = nullptr;
// While the session is detached, the steps between begin and end cannot send the player their
// state. The very low and very high numbers must keep these two steps outside all others that send
// something.
const server::LoginStep begin(
    -1'000'000, +[](server::Player& player) {
      if (pushInstead) partialSession = std::exchange(player.session, nullptr);
    });
const server::LoginStep end(
    1'000'000, +[](server::Player& player) {
      // A login that begin left alone is left alone here too. Otherwise pushInstead must still be
      // set, so it may not be cleared during a login.
      if (!partialSession) return;
      player.session = std::exchange(partialSession, nullptr);
      player.session->SkipLaunchEnd();
      pushInstead.load()(player);
    });
void PushNothing(server::Player&) {}
void PushOneAthlete(server::Player& player) {
  pb::AthleteInfoResp one;
  *one.add_athleteinfo() = server::GetPush(player, Events::AthSync).athleteinfo(1);
  player.Push(Events::AthSync, one);
}
// Looks like the whole state, but lacks athletes.
void PushBalancesAndOneAthlete(server::Player& player) {
  player.Push(Events::BaseSync, server::GetPush(player, Events::BaseSync));
  PushOneAthlete(player);
}

class PartialStateTest : public PlayedGameTest {
 protected:
  PartialStateTest() : PlayedGameTest(&MakeTrainer) {}
  // A failed ASSERT_TRUE leaves Reconnect before it clears pushInstead, which would then affect
  // the logins of the next test.
  ~PartialStateTest() override { pushInstead = nullptr; }

  // Reconnects and calls `act`. Returns when the game has stopped waiting for the rest of the
  // server's state.
  void Reconnect(
      void (*push)(server::Player&), bool isKicked = false,
      const std::function<void()>& act = [] {}) {
    // Must be set before the connection ends, because begin reads it in the login that follows.
    // With null the server sends its whole state as usual.
    pushInstead = push;
    isKicked ? server->Kick() : server->Disconnect(0);
    ASSERT_TRUE(Await([] { return core::IsOpen<core::CommonMsgDialog>(); }));
    RunFor(1);
    Tap("CommonMsgDialog/positiveBtn");
    ASSERT_TRUE(Await(&IsConnected));
    act();
    RunFor(22);
    pushInstead = nullptr;
  }
  static roster::Athlete& GetRoster() { return Context::Services<roster::Athlete>(); }
  // The ids come in the order of AthleteInfoDict. Tests use the positions, so that order must
  // match the server's list, from which they erase the first or last athlete.
  static std::vector<int> GetTeam() {
    std::vector<int> ids;
    for (const auto& [id, athlete] : GetRoster().AthleteInfoDict) ids.push_back(id);
    return ids;
  }
  void Relaunch() {
    Tap("CommonMsgDialog/positiveBtn");
    ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome() && IsConnected(); }));
    RunFor(1);
  }
  static int GetLevel() { return GetRoster().Find(GetRoster().MainAthleteId)->Lv; }
  void OpenTraining() {
    athletes::AthleteDetailDialogCtx context;
    context.AthleteId = GetRoster().MainAthleteId;
    context.TabType = athletes::AthDetailTabType::AthAttr;
    core::Open<athletes::AthleteDetailDialog>(std::move(context));
    RunFor(3);
  }
};

TEST_F(PartialStateTest, RelaunchShowsOutcomeOfLostTraining) {
  constexpr const char* Train = "AthleteDetailDialog/attrBottom";
  const struct {
    bool isReceived;
    void (*push)(server::Player&);
  } cases[] = {{false, &PushNothing}, {true, &PushNothing}, {true, &PushBalancesAndOneAthlete}};
  for (const auto& [isReceived, push] : cases) {
    SCOPED_TRACE(fmt::format("{} {}", isReceived, push == &PushNothing));
    // At level 5, a training that the server did not receive leaves 5 after the relaunch, and one
    // whose answer was lost gives 6. Each round ends with a training that succeeds, so the level
    // is read anew.
    const int level = GetLevel();
    OpenTraining();
    server->StopResponding(!isReceived);
    Tap(Train);
    Reconnect(push);
    EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());
    // Empties the log, so that the count covers only the next tap. That tap must open the dialog
    // that Relaunch confirms, and send no second training.
    server->TakeRequestLog();
    Tap(Train);
    EXPECT_EQ(std::ranges::count(server->TakeRequestLog(), Events::AthUpAttrReq.name), 0);
    Relaunch();
    EXPECT_EQ(GetLevel(), level + isReceived);
    OpenTraining();
    Tap(Train);
    EXPECT_TRUE(Await([&] { return GetLevel() == level + isReceived + 1; }, 5));
    RunFor(3);
    core::Dialog<>::CloseAllDialogs();
  }
}

TEST_F(PartialStateTest, RelaunchShowsDrawnAthletes) {
  constexpr const char* Draw = "CaptureGachaDialog/many";
  core::Open<athletes::CaptureGachaDialog>(athletes::CaptureGachaCtx{});
  RunFor(3);
  // The server carries out the draw but its answer is lost, so only the relaunch can show the
  // athletes.
  server->StopResponding(false);
  Tap(Draw);
  Reconnect(&PushNothing);
  Tap(Draw);
  Tap("CommonMsgDialog/positiveBtn");
  EXPECT_TRUE(Await([] { return core::FindOpenNamed("RewardListDialog"); }, 60));
}

TEST_F(PartialStateTest, RelaunchShowsStarUpResult) {
  core::Open<athletes::AthleteUpgradeDialog>(
      athletes::AthUpgradeCtx{{}, GetRoster().MainAthleteId});
  RunFor(3);
  Tap("autoToggle");
  Tap("AthleteUpgradeDialog/upgradeBtn");
  const std::vector<int> before = GetTeam();
  server->StopResponding(false);
  Tap("AthleteUpgradeTipDialog/continueBtn");
  Reconnect(&PushBalancesAndOneAthlete);
  // The game does not know the outcome yet, so no athlete may vanish before the relaunch.
  EXPECT_EQ(GetTeam(), before);
  server->TakeRequestLog();
  Tap("AthleteUpgradeDialog/upgradeBtn");
  EXPECT_EQ(std::ranges::count(server->TakeRequestLog(), Events::AthUpStarReq.name), 0);
  Relaunch();
  EXPECT_TRUE(Await([] { return core::FindOpenNamed("AthleteUpgradeResDialog"); }, 60));
  EXPECT_LT(GetTeam().size(), before.size());
}

TEST_F(PartialStateTest, AthleteRemovedElsewhereDisappearsAfterRelaunch) {
  for (const bool isKicked : {false, true}) {
    SCOPED_TRACE(isKicked);
    const std::vector<int> before = GetTeam();
    GetRoster().ChangeMainAthlete(before[0]);
    Reconnect(
        [](server::Player& player) {
          // Changes the server's own list, as if another device had removed the athlete. With 7, 8
          // and 9 the game keeps all three until the restart, then shows 8 and 9 with 8 as the
          // main athlete.
          auto& all = *server::GetPush(player, Events::AthSync).mutable_athleteinfo();
          all.erase(all.begin());
          player.Push(Events::AthSync, server::GetPush(player, Events::AthSync));
          player.Push(Events::BaseSync, server::GetPush(player, Events::BaseSync));
        },
        isKicked);
    EXPECT_EQ(GetTeam(), before);
    // The server refuses to train the athlete. That must have no other effect.
    OpenTraining();
    Tap("AthleteDetailDialog/attrBottom");
    EXPECT_TRUE(Await([] { return core::IsOpen<core::TipsDialog>(); }, 5));
    Restart(1);
    ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
    EXPECT_EQ(GetTeam(), std::vector<int>(before.begin() + 1, before.end()));
    EXPECT_EQ(GetRoster().MainAthleteId, before[1]);
  }
}

// The server was killed before it had stored the new athlete.
TEST_F(PartialStateTest, AthleteLostByServerDisappearsAfterReconnect) {
  std::vector<int> team = GetTeam();
  server->Do([](server::World& world) {
    world.crashCount = 1;
    for (server::Player* player : world.players.GetConnected())
      server::GetPush(*player, Events::AthSync).mutable_athleteinfo()->RemoveLast();
  });
  Reconnect(nullptr);
  team.pop_back();
  EXPECT_EQ(GetTeam(), team);
}

TEST_F(PartialStateTest, PartialRosterRemovesNoAthletes) {
  const std::vector<int> before = GetTeam();
  // The last athlete is not in the push, which holds the second of three or more. Taking the push
  // for the whole roster would lose this athlete, its place as main athlete and its badge lock.
  const int chosen = before.back();
  GetRoster().ChangeMainAthlete(chosen);
  roster::Athlete::SaveBadgeRefreshLock(chosen, {1, 0});
  for (const auto push : {&PushOneAthlete, &PushBalancesAndOneAthlete}) {
    Reconnect(push);
    EXPECT_EQ(GetTeam(), before);
    EXPECT_EQ(GetRoster().MainAthleteId, chosen);
    EXPECT_EQ(roster::Athlete::GetBadgeRefreshLock(chosen), (std::vector{1, 0}));
  }
}

TEST_F(PartialStateTest, UnacknowledgedChangesAreResentOnce) {
  auto& hub = Context::Services<home::HubManager>();
  server->StopResponding(true);
  Context::Services<athletes::AthleteDressUp>().UploadFashion(GetRoster().MainAthleteId,
                                                              roster::FashionPartType::Hat, Hat);
  hub.SaveInteractState(Lamp, hub.HubData->InteractStateDict[Lamp] = 1);
  hub.RecordMiniGame(home::GameModel::GameBoxing, 1, 1, true);
  // Drops the first attempts from the log, so that only resent events are counted. The five more
  // seconds below give a second copy time to appear.
  server->TakeRequestLog();
  Reconnect(&PushNothing);
  RunFor(5);
  const std::vector<std::string> journal = server->TakeRequestLog();
  for (const std::string_view event :
       {Events::ClothesWear.name, Events::HubSaveAll.name, Events::HubGameFinish.name}) {
    EXPECT_EQ(std::ranges::count(journal, event), 1) << event;
  }
}

TEST_F(PartialStateTest, NewerChangeWinsOverResentOne) {
  auto& clothes = Context::Services<athletes::AthleteDressUp>();
  const auto wear = [&](int hat) {
    clothes.UploadFashion(GetRoster().MainAthleteId, roster::FashionPartType::Hat, hat);
  };
  const auto isWorn = [] {
    return GetRoster().Find(GetRoster().MainAthleteId)->FashionSet.contains(Hat);
  };
  server->StopResponding(true);
  wear(Hat);
  // The hat is taken off while the first change still waits to be resent.
  Reconnect(&PushNothing, false, [&] { wear(athletes::AthleteDressUp::TakeOff); });
  EXPECT_FALSE(isWorn());
  // This time the server sends its whole state, which shows what it has stored.
  Reconnect(nullptr);
  EXPECT_FALSE(isWorn()) << "the server must not restore the hat";
}

}  // namespace
}  // namespace racer::app
