/*
 * Plays through lobby, dialogs, visits, mini games and races, and checks what has to survive the
 * step from one to the next: the message box of a lost connection, the lobby's visibility, queued
 * dialogs, the athlete on the stage, scroll positions and music. The fixture's helpers start a
 * race, a visit or a link, and pushes are fed in as if the server had sent them. Many tests call
 * RunFor between steps to give dialogs time to open, close or follow each other.
 */
#include <boost/json.hpp>
#include <set>

#include "app/played_game.h"
#include "athletes/capture/capture_screens.h"
#include "athletes/roster/athlete_screens.h"
#include "core/audio/audio_controller.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/samples.h"
#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "core/platform/desktop_native.h"
#include "core/settings/player_prefs.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/res_anim_handler.h"
#include "economy/resources/resources_screens.h"
#include "economy/shop/goods_manager.h"
#include "economy/shop/shop_handler.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/input/input.h"
#include "engine/text/text_input.h"
#include "engine/widgets/scroll_view.h"
#include "home/games/hub_game_base_panel.h"
#include "home/hub/hub_manager.h"
#include "home/room/sub_scene_home_hub.h"
#include "home/visits/visits_screens.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/pvp/pvp_screens.h"
#include "modes/selection/athlete_select_panel.h"
#include "modes/timing_race/timing_race_manager.h"
#include "modes/timing_race/timing_race_screens.h"
#include "net/push/receive_push.h"
#include "progression/career_road/career_road_screens.h"
#include "progression/guide/guide_screens.h"
#include "progression/player/player_screens.h"
#include "progression/tasks/tasks_screens.h"
#include "proto/message_json.h"
#include "race/flow/game_flow_manager.h"
#include "race/units/animals_run_manager.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/sample_roster.h"
#include "roster/model/sub_scene_athlete.h"
#include "server/items.h"
#include "server/route.h"
#include "server/server_data.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/chat_field.h"
#include "social/chat/chat_screens.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_role_dialog.h"
#include "social/clan/clan_screens.h"
#include "social/groups/group_db.h"
#include "ui/home/home_ui.h"
#include "ui/redirect/redirect_manager.h"

namespace racer::app {
namespace {

using core::CommonMsgDialog;
using core::Context;
using ui::RedirectType;

// Moves through the whole game from screen to screen. Tests what must hold regardless of the screen
// that was open before.
class BetweenScreensTest : public PlayedGameTest {
 protected:
  static void Follow(RedirectType type) {
    Context::Services<ui::RedirectManager>().DoRedirect(type, std::string());
  }
  // Races with the main athlete alone. The player must have a ticket at this point, since the
  // result of GetTicket is dereferenced.
  void StartTrophyRace() {
    roster::AthleteSelected::MainSelectAthletes = {
        Context::Services<roster::Athlete>().MainAthleteId};
    auto& pvp = Context::Services<modes::PvPManager>();
    pvp.StartGameReq(*pvp.GetTicket(), {});
  }
  // Needs both the manager of the race's units and the game data of the flow, so it can still be
  // false during matchmaking and loading.
  static bool IsRunning() {
    return race::AnimalsRunManager::Instance() && race::GameFlowManager::Instance().GetGameData();
  }
  static bool IsLobbySeen() { return ui::HomeUI::InsHome()->OnShowing(); }
  static bool IsOwnRoom() {
    return home::SubSceneHomeHub::Instance()->GetDataFetcher().HubData->ModeType ==
           home::HubModeType::UserMode;
  }
  // Checks that the visit has really begun, so that later checks of a return mean something. A
  // failed ASSERT_TRUE leaves only this helper, not the test that called it.
  void Visit() {
    Context::Services<home::HubManager>().LoadOtherLayout("200008");
    ASSERT_TRUE(Await([] { return core::IsOpen<home::VisitorHomeInfoDialog>(); }));
    RunFor(1.5);
    EXPECT_FALSE(IsOwnRoom());
    EXPECT_FALSE(IsLobbySeen());
  }
  static void Invite() {
    pb::BeInvitedToGroupTips invitation;
    invitation.mutable_group()->set_groupid("700001");
    invitation.mutable_group()->set_grouptype(1);
    invitation.mutable_fromuser()->set_userid("200008");
    pb::TipsComm tips;
    tips.set_tipstype(social::Constant::GroupBeInvitedNotification);
    // The invitation is packed twice: its serialised bytes become the detail of the tips message,
    // which then goes out as JSON.
    tips.set_detail(invitation.SerializeAsString());
    net::ReceivePush("group.notification", ToJson(tips));
  }
};

// Covers three ways out of the error box: a tap on retry, a reconnect without a tap when the app
// resumes, and a retry after the scene was loaded again with a purchase still pending.
TEST_F(BetweenScreensTest, ConnectionErrorStaysOpenUntilReconnected) {
  server->Disconnect(0);
  Context::Services<home::HubManager>().LoadOtherLayout("200008");
  RunFor(3);
  ASSERT_TRUE(core::IsOpen<CommonMsgDialog>()) << "after a failed visit";
  Follow(RedirectType::Boutique);
  RunFor(0.5);
  ASSERT_TRUE(core::IsOpen<CommonMsgDialog>()) << "after a link that closes all dialogs";
  Tap("CommonMsgDialog/positiveBtn");
  EXPECT_TRUE(Await(&IsConnected));
  RunFor(0.5);
  EXPECT_FALSE(core::IsOpen<CommonMsgDialog>());

  server->Disconnect(0);
  ASSERT_TRUE(Await([] { return core::IsOpen<CommonMsgDialog>(); }));
  running->Pause();
  engine::Time::AdvanceManualClock(5);
  running->Resume();
  EXPECT_TRUE(Await(&IsConnected));
  RunFor(0.5);
  EXPECT_FALSE(core::IsOpen<CommonMsgDialog>()) << "must close after an automatic reconnect";

  economy::ShopHandler::OnPurchaseClick(
      Context::Services<economy::GoodsManager>().GetGoodsViewModel(2101));
  server->Disconnect(0);
  ASSERT_TRUE(Await([] { return core::IsOpen<CommonMsgDialog>(); }));
  engine::Scene::Instance().Load("Main");
  RunFor(1);
  Tap("CommonMsgDialog/positiveBtn");
  EXPECT_TRUE(Await(&IsConnected)) << "the retry button must work during a purchase";
}

// Returns the positions of everything that is drawn, except the message box that reports a lost
// connection.
std::vector<std::array<float, 3>> ListPlaces() {
  std::vector<std::array<float, 3>> places;
  for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
    // The box would otherwise count as a change when it closes.
    if (root->GetName().starts_with("CommonMsgDialog")) continue;
    for (const auto* drawn : root->GetComponentsInChildren<engine::Transform>()) {
      const engine::Vector3 place = drawn->GetPosition();
      places.push_back({place.x, place.y, place.z});
    }
  }
  return places;
}

// Takes a snapshot of the positions after the connection is lost, and another 3 s later. They must
// be equal while the box is open, and differ once the connection is back.
TEST_F(BetweenScreensTest, MiniGamesPauseUntilReconnected) {
  constexpr const char* games[] = {"GameBoxingDialog",     "GameBasketballDialog",
                                   "GameTreadmillDialog",  "GamePickBoardDialog",
                                   "GameWeightLiftDialog", "BeatRunDialog"};
  for (const char* game : games) {
    SCOPED_TRACE(game);
    OpenSample(game);
    RunFor(2);
    // Compared as a string_view, since two const char pointers would be compared by address.
    // BeatRunDialog is not started by this button.
    if (game != std::string_view("BeatRunDialog")) Tap("panel/startBtn");
    // The player touches the mini game, and lifts the finger when the message box appears.
    const engine::Vector2 finger =
        FindTouchPoint("longClickButton").value_or(engine::Vector2{540, 900});
    // The finger stays down for 0.6 s before the connection drops. Games without a longClickButton
    // are touched at (540, 900).
    engine::Input::FeedTouch(0, engine::TouchPhase::Began, finger);
    RunFor(0.6);
    server->Disconnect(0);
    ASSERT_TRUE(Await([] { return core::IsOpen<CommonMsgDialog>(); }));
    engine::Input::FeedTouch(0, engine::TouchPhase::Ended, finger);
    RunFor(0.5);
    if (const auto* const panel =
            core::FindOpenNamed(game)->GetComponentInChildren<home::HubGameBasePanel>()) {
      EXPECT_TRUE(panel->GameStartFlag) << "must not end the mini game";
    }
    const auto places = ListPlaces();
    RunFor(3);
    // EXPECT_TRUE on the comparison keeps a failure from printing long lists of positions, as
    // EXPECT_EQ would.
    EXPECT_TRUE(ListPlaces() == places) << "must pause the mini game";
    Tap("CommonMsgDialog/positiveBtn");
    EXPECT_TRUE(Await(&IsConnected));
    RunFor(0.5);
    EXPECT_FALSE(ListPlaces() == places) << "must continue the mini game";
    core::Dialog<>::CloseAllDialogs();
    RunFor(0.5);
  }
}

// Opens BeatRunDialog with its question and then drops the connection, so that the time scale is
// 0. Whichever way the game gets back home, the scale has to be 1 again, or the lobby would stand
// still.
TEST_F(BetweenScreensTest, TimeResumesAfterMessageBoxes) {
  constexpr const char* TryAgain = "CommonMsgDialog/positiveBtn";
  const struct {
    const char* name;
    std::function<void()> end;
  } ends[] = {{"a refused login",
               [&] {
                 server->Refuse(401);
                 Tap(TryAgain);
                 // The refusal is lifted before the second tap, so that the second login can
                 // succeed.
                 server->Refuse(0);
                 RunFor(0.5);
                 Tap(TryAgain);
               }},
              {"a relaunch after a long pause",
               [&] {
                 running->Pause();
                 engine::Time::AdvanceManualClock(300);
                 running->Resume();
               }},
              {"a restart", [&] { Restart(0); }}};
  for (const auto& [name, end] : ends) {
    SCOPED_TRACE(name);
    OpenSample("BeatRunDialog");
    RunFor(1);
    core::Dialog<>::ProcessEscapeRequest();  // asks whether to give up
    server->Disconnect(0);
    EXPECT_TRUE(Await([] { return !IsConnected(); }));
    RunFor(0.5);
    EXPECT_EQ(engine::Time::GetScale(), 0);
    end();
    EXPECT_TRUE(Await([] { return IsConnected() && IsHome() && ui::HomeUI::InsHome(); }));
    RunFor(0.5);
    EXPECT_EQ(engine::Time::GetScale(), 1);
  }
}

// Drops the connection as soon as IsEnterGame turns true, when the lobby may not be complete yet.
// After the retry the lobby must be there and visible.
TEST_F(BetweenScreensTest, ReconnectsAfterDropAtEndOfLaunch) {
  Restart(0);
  ASSERT_TRUE(Await([] { return launch::AppFlowManager::Instance().IsEnterGame(); }));
  server->Disconnect(0);
  ASSERT_TRUE(Await([] { return core::IsOpen<CommonMsgDialog>(); }));
  RunFor(3);
  Tap("CommonMsgDialog/positiveBtn");
  EXPECT_TRUE(Await([] { return IsConnected() && IsHome(); }));
  RunFor(0.5);
  EXPECT_TRUE(IsLobbySeen());
}

TEST_F(BetweenScreensTest, UnsavedClanRolesDoNotBlockRelaunch) {
  OpenSample("ClanRoleDialog");
  RunFor(1);
  const auto* const roles = core::FindOpenNamed("ClanRoleDialog");
  ASSERT_TRUE(roles);
  // The unsaved change must not keep the dialog open when the app resumes after 121 s. The count
  // is read straight after Resume, without running frames in between.
  roles->GetComponentsInChildren<social::ClanRolePermEditorItem>().front()->OnToggleClick();
  running->Pause();
  engine::Time::AdvanceManualClock(121);
  running->Resume();
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 0);
}

TEST_F(BetweenScreensTest, OfferOpensAboveItsScreen) {
  OpenSample("AthleteBadgeListDialog");
  RunFor(1);
  // Sets the balances to 0 first, so that the refresh cannot be paid and the shop's offer opens.
  net::ReceivePush("game.item.sync", R"({"currencyBalance": {"1301": 0, "901": 0, "101": 0}})");
  Tap("AthleteBadgeListDialog/refreshBtn");
  EXPECT_FALSE(FindTouchPoint("AthleteBadgeListDialog/refreshBtn"));
  EXPECT_TRUE(FindTouchPoint("ShopConfirmDialog/confirmBtn"));
}

TEST_F(BetweenScreensTest, LinksToLobbyShowItIfHidden) {
  auto& trials = Context::Services<modes::TimingRaceManager>();
  core::Open<modes::TimingRaceSelectDialog>(
      modes::ActivityRaceCtx{{}, trials.DataDict.begin()->first});
  RunFor(1);
  Tap("column/fashionBtn");
  EXPECT_FALSE(IsLobbySeen());
  Follow(RedirectType::Shop);
  RunFor(0.5);
  EXPECT_TRUE(IsLobbySeen()) << "after a link from the wardrobe before a race";
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 0);

  Visit();
  // The gacha dialog lies above the visit, so the link has to get past it and end the visit as
  // well to reach the player's own room.
  core::Open<athletes::CaptureGachaDialog>(athletes::CaptureGachaCtx{});
  RunFor(0.5);
  Follow(RedirectType::ActivityCenter);
  RunFor(1);
  EXPECT_TRUE(IsLobbySeen()) << "after a link during a visit";
  EXPECT_TRUE(IsOwnRoom());

  Visit();
  Tap("VisitorHomeInfoDialog/backBtn");
  RunFor(1.5);
  EXPECT_TRUE(IsLobbySeen()) << "after the back button of a visit";
  EXPECT_TRUE(IsOwnRoom());
}

TEST_F(BetweenScreensTest, LobbyStaysHiddenBetweenFullScreens) {
  // The task stands at 99 of 100, so it is unfinished and its entry still has a button that leads
  // on, here to the gacha dialog.
  net::ReceivePush("event.task.change",
                   R"({"details": [{"opType": 1, "details": {"taskGroupId": 1, "taskId": 131,
                       "jumpType": 3, "prog": 100, "curProg": 99}}]})");
  core::Open<progression::TaskTabListDialog>();
  RunFor(1);
  Tap("TaskTabListDialog/go");
  // Checked right after the tap: one full screen replaces the other, and the lobby must not come
  // back between them.
  EXPECT_TRUE(core::IsOpen<athletes::CaptureGachaDialog>());
  EXPECT_FALSE(core::IsOpen<progression::TaskTabListDialog>());
  EXPECT_FALSE(IsLobbySeen());
}

TEST_F(BetweenScreensTest, FriendListIsStillOpenAfterChat) {
  Tap("social/content");
  // The friends tab is chosen before the chat covers the lobby, and its list has to be there when
  // the chat closes.
  Tap("tabButtonHub/friendsTab");
  OpenSample("ChatDialog");
  RunFor(1);
  EXPECT_FALSE(IsLobbySeen());
  core::Dialog<>::ProcessEscapeRequest();
  RunFor(1);
  EXPECT_TRUE(FindTouchPoint("friendListPanel/listTitle"));
}

// Three promotions are pushed with priorities 1, 2 and 3. Type 11 opens PvpLeagueRankDialog and
// type 7 BattlePassDialog. The link interrupts the first one, and the other two have to appear in
// order, each when the lobby is uncovered again.
TEST_F(BetweenScreensTest, PromotionsWaitForVisibleLobby) {
  net::ReceivePush("game.advertisement.sync", R"({"adPosList": [{"adPosId": 1, "adList": [
      {"adId": 1, "RdType": 11, "Priority": 1}, {"adId": 2, "RdType": 7, "Priority": 2},
      {"adId": 3, "RdType": 11, "Priority": 3}]}]})");
  RunFor(0.5);
  EXPECT_TRUE(core::FindOpenNamed("PvpLeagueRankDialog"));
  Follow(RedirectType::Boutique);
  RunFor(0.5);
  core::Dialog<>::CloseAllDialogs();
  RunFor(0.5);
  EXPECT_TRUE(core::FindOpenNamed("BattlePassDialog")) << "must not skip the second promotion";
  core::Dialog<>::ProcessEscapeRequest();
  RunFor(0.5);
  EXPECT_TRUE(core::FindOpenNamed("PvpLeagueRankDialog"));
}

TEST_F(BetweenScreensTest, NewLeagueIsShownOnceInUncoveredLobby) {
  const auto isShown = [] { return core::FindOpenNamed("PvpLeagueRankDialog") != nullptr; };
  Follow(RedirectType::Boutique);
  RunFor(0.5);
  modes::PvpLeagueData& league = Context::Services<modes::PvPManager>().League.Data;
  // The postfix increment hands over the old number: with an Id of 5, SettlementId becomes 5 and
  // Id becomes 6.
  league.SettlementId = league.Id++;  // the last league's prize is still unclaimed
  // The tasks open right after the races tab is shown, without a frame in between, so the league
  // page has to wait until they close.
  ui::HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::Pvp);
  core::Open<progression::TaskTabListDialog>();
  RunFor(0.5);
  EXPECT_FALSE(isShown()) << "must not open below the tasks";
  core::Dialog<>::ProcessEscapeRequest();
  RunFor(0.5);
  EXPECT_TRUE(isShown());
  core::Dialog<>::ProcessEscapeRequest();
  RunFor(0.5);
  EXPECT_FALSE(isShown());
}

// Sends a reward during matchmaking, then two equal invitations and another reward during the
// race. None of them may open before the player is home, where the reward details come first and
// the invitation follows when they are closed.
TEST_F(BetweenScreensTest, InvitationsAndRewardsWaitForEndOfRace) {
  StartTrophyRace();
  ASSERT_TRUE(AwaitRace([] { return core::Dialog<>::CheckDialogShowingCount() > 0; }));
  economy::ResAnimHandler::ShowAnim({{102, 1}}, pb::ResourceAnimationNone);
  EXPECT_FALSE(core::IsOpen<economy::ResDetailDialog>()) << "during matchmaking";
  ASSERT_TRUE(AwaitRace(&IsRunning));
  // A condition that stays false uses up the whole limit, so this just lets the race go on for a
  // while.
  AwaitRace([] { return false; }, 30);
  Invite();
  Invite();  // repeated, as if it had not been answered
  economy::ResAnimHandler::ShowAnim({{103, 1}}, pb::ResourceAnimationNone);
  AwaitRace([] { return false; }, 10);
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 0);
  race::GameFlowManager::Instance().QuitToHome();
  ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
  ASSERT_TRUE(Await([] { return core::IsOpen<economy::ResDetailDialog>(); }, 5));
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1) << "must open one dialog at a time";
  core::Close<economy::ResDetailDialog>();
  EXPECT_TRUE(Await([] { return core::IsOpen<CommonMsgDialog>(); }, 5));
  RunFor(0.5);
  Tap("CommonMsgDialog/negativeBtn");
  EXPECT_FALSE(core::IsOpen<CommonMsgDialog>()) << "must show the invitation only once";
}

// The reward arrives while the other home is loading.
TEST_F(BetweenScreensTest, RewardsWaitForEndOfVisit) {
  Context::Services<home::HubManager>().LoadOtherLayout("200008");
  economy::ResAnimHandler::ShowAnim({{102, 1}}, pb::ResourceAnimationNone);
  ASSERT_TRUE(Await([] { return core::IsOpen<home::VisitorHomeInfoDialog>(); }));
  RunFor(1.5);
  Tap("VisitorHomeInfoDialog/backBtn");
  EXPECT_TRUE(Await([] { return core::IsOpen<economy::ResDetailDialog>(); }, 5));
}

TEST_F(BetweenScreensTest, PendingInvitationEndsWithPlayerChange) {
  OpenSample("ChatDialog");
  RunFor(1);
  // The open chat keeps the invitation waiting. SignUp then changes the player, so the invitation
  // no longer concerns the one who is playing.
  Invite();
  SignUp();
  ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
  // Uses up the full limit of 5 if all is well. Each call closes other dialogs, because they could
  // hold back a leftover invitation and so hide it from the test.
  EXPECT_FALSE(Await(
      [] {
        // Closes the dialogs that greet a new player.
        if (!core::IsOpen<CommonMsgDialog>()) core::Dialog<>::ProcessEscapeRequest();
        return core::IsOpen<CommonMsgDialog>();
      },
      5));
}

TEST_F(BetweenScreensTest, PlayerCanChangeWhileShopLoads) {
  const std::optional<engine::Vector2> place = FindTouchPoint("shop/content");
  ASSERT_TRUE(place);
  // Feeds the touch by hand instead of with Tap to control the frames: one between press and
  // release, and two after it. The player then changes while the shop is still loading.
  engine::Input::FeedTouch(0, engine::TouchPhase::Began, *place);
  RunFrames(1);
  engine::Input::FeedTouch(0, engine::TouchPhase::Ended, *place);
  RunFrames(2);
  SignUp();
  EXPECT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
}

TEST_F(BetweenScreensTest, UpdateWaitsForEndOfRace) {
  StartTrophyRace();
  ASSERT_TRUE(AwaitRace(&IsRunning));
  server->AnnounceAsset("test/notes.txt", "new notes");
  AwaitRace([] { return false; }, 60);
  EXPECT_TRUE(IsRunning());
  const auto isThere = [] {
    return engine::FindAsset<engine::TextAsset>("test/notes.txt") != nullptr;
  };
  EXPECT_FALSE(isThere());
  race::GameFlowManager::Instance().QuitToHome();
  const auto isIn = [] { return launch::AppFlowManager::Instance().IsEnterGame(); };
  // Waits first for the game to leave, then for it to enter again. IsEnterGame can still be true
  // right after the race, so waiting for isIn alone could succeed at once.
  EXPECT_TRUE(Await([&] { return !isIn(); })) << "the update must relaunch the game";
  EXPECT_TRUE(Await(isIn));
  EXPECT_TRUE(isThere());
  engine::SetAssetFile("test/notes.txt", {});
}

// Makes a new stage and a new level due at the same time. The career road has to come first, and
// the level dialog must still be absent after 4 s with the road open.
TEST_F(BetweenScreensTest, NewStageAndLevelAreCelebratedInTurn) {
  auto& currency = Context::Services<economy::CurrencyManager>();
  currency.SyncData(core::RewardData{501, 500'000}, true);
  currency.SyncData(core::RewardData{601, 1900}, true);
  net::ReceivePush("game.pvp.finish",
                   R"({"pvpFinish": {"changes": [{"itemId": 601, "itemCnt": 900}]}})");
  ui::SceneMag::Instance().LoadScene(ui::Scenes::c_Camp);
  ASSERT_TRUE(Await([] { return core::IsOpen<progression::CareerRoadDialog>(); }, 5));
  RunFor(4);
  EXPECT_FALSE(core::IsOpen<progression::PlayerLevelUpgradeDialog>());
  // Presses back every 0.3 s until the dialog is gone, since one press may not close it.
  for (; core::IsOpen<progression::CareerRoadDialog>(); RunFor(0.3)) {
    core::Dialog<>::ProcessEscapeRequest();
  }
  EXPECT_TRUE(Await([] { return core::IsOpen<progression::PlayerLevelUpgradeDialog>(); }, 5));
  EXPECT_TRUE(IsLobbySeen());
}

TEST_F(BetweenScreensTest, LevelUpIsCelebratedBeforeNewLeague) {
  const auto isLeagueShown = [] { return core::FindOpenNamed("PvpLeagueRankDialog") != nullptr; };
  const auto isLevelUpShown = [] { return core::IsOpen<progression::PlayerLevelUpgradeDialog>(); };
  Context::Services<modes::PvPManager>().League.Data.Id++;
  Context::Services<economy::CurrencyManager>().SyncData(core::RewardData{501, 500'000}, true);
  net::ReceivePush("game.pvp.finish",
                   R"({"pvpFinish": {"changes": [{"itemId": 501, "itemCnt": 400000}]}})");
  ui::SceneMag::Instance().LoadScene(ui::Scenes::c_Camp);
  // Waits for whichever dialog comes first. Waiting for the level alone would also pass if the
  // league had been shown before it.
  ASSERT_TRUE(Await([&] { return isLevelUpShown() || isLeagueShown(); }, 8));
  EXPECT_TRUE(isLevelUpShown());
  core::Dialog<>::CloseAllDialogs();
  EXPECT_TRUE(Await(isLeagueShown, 8));
}

// Gives the player experience while the game is closed.
constexpr SocketEvent<Empty, No> EarnExperience{"test.earn_experience"};
// The route answers the event that the next test sends. It is built at namespace scope, before the
// tests run, and the unary plus turns the lambda into a plain function pointer for the
// constructor.
const server::Route earn(
    EarnExperience, +[](server::Player& player) {
      server::Rewards gains;
      server::AddReward(gains, core::ResType::PlayerExp, 500'000);
      server::ChangeBalances(player, gains);
    });

TEST_F(BetweenScreensTest, LevelUpWhileGameWasClosedIsCelebrated) {
  // The server falls silent before the event, so the gain does not reach the running game. It has
  // to be noticed after the relaunch.
  server->StopResponding(false);
  net::WsClient::Instance().SendEvent(EarnExperience);
  RunFor(0.5);
  core::Bus().Publish(core::EventReLaunch{});
  EXPECT_TRUE(Await([] { return core::IsOpen<progression::PlayerLevelUpgradeDialog>(); }));
}

TEST_F(BetweenScreensTest, AllLinksInTablesOpenAScreen) {
  std::set<std::pair<std::int64_t, std::string>> links;
  // Walks the JSON recursively. A lambda has no name for itself inside its body, so it gets itself
  // as the first argument. The set drops links that occur more than once.
  const auto collect = [&](auto&& self, const boost::json::value& value) -> void {
    if (const auto* list = value.if_array()) {
      for (const auto& entry : *list) self(self, entry);
    }
    const auto* const object = value.if_object();
    if (!object) return;
    if (const auto* task = object->if_contains("jumpType")) links.emplace(task->as_int64(), "");
    if (const auto* source = object->if_contains("redirectData")) {
      // An object with redirectData must have a redirectType too, since at() throws without it.
      links.emplace(object->at("redirectType").as_int64(), source->as_string());
    }
    for (const auto& [key, entry] : *object) self(self, entry);
  };
  for (const char* table : {"tasks.json", "sources.json"}) {
    collect(collect, server::GetServerData(table));
  }
  // Entries with a jumpType of 0 are left out. The next check ensures that links remain, because
  // the loop would pass with none.
  links.erase({0, ""});
  EXPECT_GT(links.size(), 5u);
  for (const auto& [type, data] : links) {
    core::Open<progression::TaskTabListDialog>();
    RunFor(0.1);
    Context::Services<ui::RedirectManager>().DoRedirect(static_cast<RedirectType>(type), data);
    RunFor(0.1);
    // A working link either closes the task list or opens a dialog above it. If it did nothing,
    // the list would be open with a count of 1, and the check would fail.
    EXPECT_TRUE(!core::IsOpen<progression::TaskTabListDialog>() ||
                core::Dialog<>::CheckDialogShowingCount() > 1)
        << type << " " << data;
    core::Dialog<>::CloseAllDialogs();
  }
}

TEST_F(BetweenScreensTest, LinkToHomeLeavesOtherTabs) {
  Tap("navBar/shop");
  ASSERT_FALSE(ui::HomeUI::InsHome()->IsAt(net::ModuleType::Pvp));
  Follow(RedirectType::Home);
  EXPECT_TRUE(ui::HomeUI::InsHome()->IsAt(net::ModuleType::Pvp));
}

TEST_F(BetweenScreensTest, EscapeEndsTypingThenClosesDialogThenTab) {
  constexpr const char* CreateDialog = "ClanCreateDialog";
  Tap("navBar/shop");
  core::OpenNamed(CreateDialog);
  // The reference is used up to the first escape, which must leave the dialog open. The second
  // closes the dialog that owns the field.
  auto& field = *core::FindOpenNamed(CreateDialog)->GetComponentInChildren<engine::TextInput>();
  field.Select();
  const auto escape = [&] {
    engine::Input::FeedKey({engine::Key::Back});
    RunFor(0.5);
  };
  escape();
  ASSERT_TRUE(core::FindOpenNamed(CreateDialog));
  EXPECT_FALSE(field.IsSelected());
  escape();
  EXPECT_FALSE(core::FindOpenNamed(CreateDialog));
  EXPECT_FALSE(ui::HomeUI::InsHome()->IsAt(net::ModuleType::Pvp));
  escape();
  EXPECT_TRUE(ui::HomeUI::InsHome()->IsAt(net::ModuleType::Pvp));
}

TEST_F(BetweenScreensTest, LobbyMenuOpensRankingAndTabs) {
  const auto choose = [&](std::string_view entry) {
    Tap("funcMenu/menuBtn");
    Tap(entry);
  };
  choose("menu/rankBtn");
  EXPECT_TRUE(core::IsOpen<modes::PvpRankListDialog>());
  core::Dialog<>::CloseAllDialogs();
  choose("menu/funcBtn");
  EXPECT_TRUE(ui::HomeUI::InsHome()->IsAt(net::ModuleType::Activity));
  Tap("navBar/race");
  choose("menu/friendsBtn");
  EXPECT_TRUE(ui::HomeUI::InsHome()->IsAt(net::ModuleType::WholeSocial));
  // The module alone does not tell which of its tabs is open, so the friends' content is checked
  // as well.
  EXPECT_TRUE(engine::Scene::Instance().Find("socialFriendsContent")->IsActiveInHierarchy());
}

TEST_F(BetweenScreensTest, OpeningEventClearsItsRedDot) {
  const auto isLit = [] {
    return engine::Scene::Instance().Find("HomeItemTimingRace(Clone)")->Find("redDot")->IsActive();
  };
  EXPECT_TRUE(isLit());
  Tap("navBar/events");
  Tap("CenterItemTimingRace/item");
  EXPECT_TRUE(core::IsOpen<modes::TimingRaceMainDialog>());
  EXPECT_FALSE(isLit());
}

TEST_F(BetweenScreensTest, RosterKeepsScrollPositionAfterDetails) {
  roster::FillSampleRoster(3, 23, 100);
  ui::HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::AthleteList);
  RunFor(0.5);
  auto& list = *engine::Scene::Instance()
                    .Find("AthleteListDialog(Clone)")
                    ->GetComponentInChildren<engine::ScrollView>();
  // Scrolls to the middle, so that a reset to either end would fail the last check, which allows
  // 0.05.
  list.SetVerticalPosition(0.5f);
  RunFor(0.5);
  Tap("AthleteListDialog/list_cell");
  ASSERT_TRUE(core::IsOpen<athletes::AthleteDetailDialog>());
  Tap("AthleteDetailDialog/closeBtn");
  RunFor(0.5);
  EXPECT_NEAR(list.GetVerticalPosition(), 0.5f, 0.05f);
}

// The wardrobe leads to races in which clothes can be won. Their preparation uses the same stage.
TEST_F(BetweenScreensTest, AthleteIsStillThereAfterLookIntoRaces) {
  core::Open<athletes::AthleteDetailDialog>(
      athletes::AthleteDetailDialogCtx{{}, Context::Services<roster::Athlete>().MainAthleteId});
  RunFor(1);
  Tap("AthleteDetailDialog/skinBtn");
  // This choice is checked again after each race: its selected mark must still be shown.
  Tap("AthleteDetailDialog/back");
  const auto stage = roster::SubSceneAthlete::Instance();
  for (const char* preparation : {"TimingRaceSelectDialog", "PvpSelectDialog"}) {
    if (preparation == std::string_view("PvpSelectDialog")) {
      // UseTicket leads straight to PvpSelectDialog, while the other preparation is reached over
      // its main dialog.
      Context::Services<modes::PvPManager>().UseTicket();  // as in the league
    } else {
      Follow(RedirectType::TimingRace);
      Tap("TimingRaceMainDialog/btnObj");
    }
    RunFor(1);
    ASSERT_TRUE(core::FindOpenNamed(preparation));
    EXPECT_FALSE(FindTouchPoint("AthleteDetailDialog/boutiqueBtn")) << preparation;
    // The ways back differ in length, because one has its main dialog in between. The loop goes on
    // until the athlete's page is on top.
    while (core::Dialog<>::GetTop() != core::FindOpenNamed("AthleteDetailDialog")) {
      core::Dialog<>::ProcessEscapeRequest();
      RunFor(1);
    }
    EXPECT_TRUE(stage->GetObject().IsActiveInHierarchy()) << preparation;
    // One base means that the preparation left no second athlete on the stage. The angle near 150
    // below shows that the view is turned as the chosen tab needs it.
    EXPECT_EQ(stage->RunBases.size(), 1u) << preparation;
    const auto& bags = *core::FindOpenNamed("AthleteDetailDialog")->GetObject().Find("back");
    EXPECT_TRUE(bags.Find("selected")->IsActive()) << preparation;
    EXPECT_NEAR(stage->RunBases[0]->GetTransform().GetLocalEuler().y, 150, 1) << preparation;
  }
}

// The wardrobe's athlete leaves, for example as another athlete's partner. Its model may be in use
// again, for an athlete of the same species.
TEST_F(BetweenScreensTest, StageStaysIfAthleteLeavesBelowPreparation) {
  roster::FillSampleRoster(3, 23, 100);
  const auto& roster = Context::Services<roster::Athlete>();
  const int species = roster.Find(roster.MainAthleteId)->BasicInfo.ModelId;
  const auto stage = roster::SubSceneAthlete::Instance();
  for (const bool isTwin : {false, true}) {
    // Finds another athlete, of a different species in the first round and of the same in the
    // second. The sample roster has to contain both kinds, because the result is dereferenced.
    const auto other = std::ranges::find_if(roster.AthleteInfoDict, [&](const auto& athlete) {
      return athlete.first != roster.MainAthleteId &&
             (athlete.second->BasicInfo.ModelId == species) == isTwin;
    });
    // Copied, because the push removes this athlete, and the iterator may then no longer be valid.
    const std::int32_t id = other->first;
    core::Open<athletes::AthleteDetailDialog>(athletes::AthleteDetailDialogCtx{{}, id});
    RunFor(1);
    Context::Services<modes::PvPManager>().UseTicket();
    RunFor(1);
    // Doubled braces stand for single ones in a format string: for id 7 this sends {"athleteId":
    // [7]}.
    net::ReceivePush("game.athlete.del", fmt::format(R"({{"athleteId": [{}]}})", id));
    RunFor(0.5);
    // The preparation above still uses the stage. One press closes it, and then the page of the
    // removed athlete must be gone too, with the stage off.
    EXPECT_TRUE(stage->GetObject().IsActiveInHierarchy()) << isTwin;
    EXPECT_EQ(stage->RunBases.size(), 1u) << isTwin;
    core::Dialog<>::ProcessEscapeRequest();
    RunFor(0.5);
    EXPECT_FALSE(core::IsOpen<athletes::AthleteDetailDialog>()) << isTwin;
    EXPECT_FALSE(stage->GetObject().IsActiveInHierarchy()) << isTwin;
  }
}

// The player prepares a race, and from the wardrobe another one, for which the first athlete leaves
// as a partner.
TEST_F(BetweenScreensTest, FirstPreparationIsCompleteAfterItsAthleteLeft) {
  roster::FillSampleRoster(3, 23, 100);
  auto& roster = Context::Services<roster::Athlete>();
  // A copy, since MainAthleteId may change when this athlete is removed.
  const std::int32_t first = roster.MainAthleteId;
  Context::Services<modes::PvPManager>().UseTicket();
  RunFor(1);
  Tap("PvpSelectDialog/fashionBtn");
  Follow(RedirectType::TimingRace);
  RunFor(1);
  Tap("TimingRaceMainDialog/btnObj");
  net::ReceivePush("game.athlete.del", fmt::format(R"({{"athleteId": [{}]}})", first));
  const auto stage = roster::SubSceneAthlete::Instance();
  // Goes back from the newer preparation to the older one. Each must have one athlete on the
  // active stage, although the main athlete of the start has left.
  for (const char* preparation : {"TimingRaceSelectDialog", "PvpSelectDialog"}) {
    while (core::Dialog<>::GetTop() != core::FindOpenNamed(preparation)) {
      core::Dialog<>::ProcessEscapeRequest();
      RunFor(1);
    }
    RunFor(1);
    EXPECT_TRUE(stage->GetObject().IsActiveInHierarchy()) << preparation;
    EXPECT_EQ(stage->RunBases.size(), 1u) << preparation;
  }
}

TEST_F(BetweenScreensTest, WardrobeStaysOpenAfterLookIntoEvent) {
  Tap("navBar/events");
  Tap("CenterItemTimingRace/item");
  Tap("TimingRaceMainDialog/btnObj");
  Tap("TimingRaceSelectDialog/fashionBtn");
  Follow(RedirectType::TimingRace);
  RunFor(1);
  // One press leaves the event that was opened from the wardrobe, and the wardrobe below it must
  // have survived the link.
  core::Dialog<>::ProcessEscapeRequest();
  EXPECT_TRUE(core::IsOpen<athletes::AthleteDetailDialog>());
}

// The player cancels the matchmaking of a race to which the wardrobe has led.
TEST_F(BetweenScreensTest, WardrobeStaysAloneAfterCanceledMatchmaking) {
  Context::Services<modes::PvPManager>().UseTicket();
  RunFor(1);
  // Held as a Ref because the panel is used again after the wardrobe has hidden it.
  const engine::Ref preparation = core::FindView<modes::AthleteSelectPanel>();
  preparation->FashionClick();
  core::Bus().Publish(core::EventMatchCancel{});
  // The cancel event must not bring the panel back while the wardrobe is open. That is left to the
  // wardrobe's close button.
  EXPECT_FALSE(preparation->GetObject().IsActive());
  Tap("AthleteDetailDialog/closeBtn");
  EXPECT_TRUE(preparation->GetObject().IsActive());
}

// The player may look into another race on the way.
TEST_F(BetweenScreensTest, WardrobeLeadsBackToOpenPreparation) {
  Context::Services<modes::PvPManager>().League.Data.IsJoin = true;
  const auto prepareLeague = [this] {
    Follow(RedirectType::PvpLeague);
    RunFor(1);
    Tap("PvpLeagueRankDialog/btn");
  };
  const auto prepareTrial = [this] {
    Follow(RedirectType::TimingRace);
    RunFor(1);
    Tap("TimingRaceMainDialog/btnObj");
  };
  const auto getPanel = [] {
    return core::Dialog<>::GetTop()
        ->GetObject()
        .GetComponentInChildren<modes::AthleteSelectPanel>();
  };
  // The lambdas each have their own type, and std::function gives them a common one for the array.
  // Both orders are run with and without the detour, four rounds in all.
  const std::function<void()> ways[][2] = {{prepareLeague, prepareTrial},
                                           {prepareTrial, prepareLeague}};
  for (const auto& [prepare, prepareOther] : ways) {
    for (const bool looksIntoOther : {false, true}) {
      prepare();
      const engine::Ref preparation = getPanel();
      preparation->FashionClick();
      if (looksIntoOther) {
        prepareOther();
        getPanel()->FashionClick();
      }
      prepare();
      RunFor(1);
      // The same panel has to return, not a new one, even if the detour put others above it.
      EXPECT_EQ(getPanel(), preparation.Get());
      EXPECT_TRUE(preparation->GetObject().IsActive());
      const auto stage = roster::SubSceneAthlete::Instance();
      EXPECT_TRUE(stage->GetObject().IsActiveInHierarchy());
      EXPECT_EQ(stage->RunBases.size(), 1u);
      core::Dialog<>::CloseAllDialogs();
      RunFor(0.5);
    }
  }
}

TEST_F(BetweenScreensTest, AttributePagesStopAtTheLast) {
  core::Open<athletes::AthleteDetailDialog>(
      athletes::AthleteDetailDialogCtx{{}, Context::Services<roster::Athlete>().MainAthleteId});
  RunFor(1);
  const engine::SceneObject& firstPage = *engine::Scene::Instance().Find("attrBottom");
  const std::optional<engine::Vector2> middle = FindTouchPoint("attrTab/scrollRect");
  ASSERT_TRUE(middle);
  // Places the finger relative to the middle of the page and runs one frame, so that each phase is
  // seen separately.
  const auto touch = [&](engine::TouchPhase phase, float x) {
    engine::Input::FeedTouch(0, phase, *middle + engine::Vector2(x, 0));
    RunFrames(1);
  };
  // For a way of -800 the finger starts at +400, moves from +320 to -400 in ten steps of 80 and is
  // lifted there, twelve frames in all.
  const auto swipe = [&](float way) {
    touch(engine::TouchPhase::Began, -way / 2);
    for (int step = -4; step <= 5; ++step) {
      touch(engine::TouchPhase::Moved, way / 10 * static_cast<float>(step));
    }
    touch(engine::TouchPhase::Ended, way / 2);
  };
  swipe(-800);
  RunFor(1);
  EXPECT_FALSE(firstPage.IsActive());
  // The last page is already open. If this swipe counted one page too far, the single swipe back
  // at the end would not reach the first.
  swipe(-800);
  touch(engine::TouchPhase::Began, 0);  // a finger rests on the page while it springs back
  RunFrames(20);
  touch(engine::TouchPhase::Ended, 0);
  RunFor(1);
  EXPECT_FALSE(firstPage.IsActive());
  swipe(800);
  RunFor(1);
  EXPECT_TRUE(firstPage.IsActive());
}

TEST_F(BetweenScreensTest, ScrollingWardrobeDoesNotSwitchTabs) {
  core::Open<athletes::AthleteDetailDialog>(
      athletes::AthleteDetailDialogCtx{{},
                                       Context::Services<roster::Athlete>().MainAthleteId,
                                       nullptr,
                                       athletes::AthDetailTabType::AthSkin});
  RunFor(1);
  std::optional<engine::Vector2> thing = FindTouchPoint("skinTab/dress_up_item");
  ASSERT_TRUE(thing);
  engine::Input::FeedTouch(0, engine::TouchPhase::Began, *thing);
  // Ten steps of 40 drag the finger 400 units along y and not at all along x. The item must still
  // be found afterwards, in the same tab.
  for (int step = 0; step < 10; ++step) {
    RunFrames(1);
    thing->y += 40;
    engine::Input::FeedTouch(0, engine::TouchPhase::Moved, *thing);
  }
  RunFrames(1);
  engine::Input::FeedTouch(0, engine::TouchPhase::Ended, *thing);
  RunFor(1);
  EXPECT_TRUE(FindTouchPoint("skinTab/dress_up_item"));
}

TEST_F(BetweenScreensTest, AthleteLabelKeepsPositionAfterWardrobe) {
  OpenSample("PvpSelectDialog");
  RunFor(2);
  const auto getPlace = [] {
    return core::FindOpenNamed("PvpSelectDialog")
        ->GetObject()
        .Find("athleteSelectInfo")
        ->GetTransform()
        .GetPosition();
  };
  const engine::Vector3 before = getPlace();
  Tap("PvpSelectDialog/fashionBtn");
  RunFor(1.5);
  Tap("AthleteDetailDialog/closeBtn");
  RunFor(2);
  EXPECT_LT(glm::distance(getPlace(), before), 0.01f);
}

TEST_F(BetweenScreensTest, HomeMusicResumesAfterAbortedRace) {
  StartTrophyRace();
  ASSERT_TRUE(AwaitRace(&IsRunning));
  // The same audio source is read before and after the race, so it must outlive the change of
  // scenes.
  const auto& music = *core::AudioController::Instance()
                           ->GetObject()
                           .Find("musicEffect")
                           ->GetComponent<engine::AudioSource>();
  // Waits for silence first. Otherwise the check at the end could pass with music that had not
  // stopped.
  EXPECT_TRUE(AwaitRace([&] { return music.GetVolume() == 0; }, 40));
  race::GameFlowManager::Instance().QuitToHome();
  ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
  RunFor(4);
  EXPECT_GT(music.GetVolume(), 0.5f);
}

// The career road hides the lobby. Right after it is asked to close, a link opens the boutique
// without a frame in between, so the request must not use the short moment at the lobby. It opens
// once the other dialogs are closed.
TEST_F(BetweenScreensTest, RatingRequestWaitsForReturnToLobby) {
  const core::FakePhone phone;  // a desktop has no store to rate the game in
  core::CPlayerPrefs::SetBool(core::DeviceKey{"RateUs"}, false);
  net::ReceivePush("game.guide.sync", R"({"guideState": {"8": 1, "9": 1}})");
  core::Open<progression::CareerRoadDialog>(progression::CareerRoadDialogContext{});
  RunFor(1);
  EXPECT_FALSE(IsLobbySeen());
  core::Dialog<>::ProcessEscapeRequest();
  Follow(RedirectType::Boutique);
  RunFor(0.5);
  EXPECT_FALSE(core::IsOpen<progression::RateUsDialog>());
  core::Dialog<>::CloseAllDialogs();
  RunFor(0.5);
  EXPECT_TRUE(core::IsOpen<progression::RateUsDialog>());
}

TEST_F(BetweenScreensTest, LostChatMessageCanBeResent) {
  Context::Services<social::SocialController>().group.JoinGroup("800103");
  ASSERT_TRUE(Await(&social::ClanHandler::IsInClan, 5));
  core::Open<social::ChatDialog>(
      social::ChatDialogCtx{{}, "", "", "800103", social::ChatConst::ClanChatType});
  RunFor(1);
  const core::Dialog<>& chat = *core::FindOpenNamed("ChatDialog");
  chat.GetComponentInChildren<engine::TextInput>()->SetText("Ready?");
  // Dropped before sending, so the message is stored but gets no answer.
  server->Disconnect(0);
  chat.GetComponentInChildren<social::ChatField>()->OnSendMessage();
  // Reads the status from the stored messages, or gives 0 if there are none.
  const auto getStatus = [] {
    const auto last =
        social::ChatDbUtil::GetMessageList("800103", social::ChatConst::ClanChatType, 1, 0);
    return last.empty() ? 0 : last[0].Status;
  };
  EXPECT_EQ(getStatus(), social::ChatConst::MsgStatusSending);
  ASSERT_TRUE(Await([] { return core::IsOpen<CommonMsgDialog>(); }));
  RunFor(0.5);
  Tap("CommonMsgDialog/positiveBtn");
  ASSERT_TRUE(Await(&IsConnected));
  // The reconnect itself must turn the pending message into a failed one, so that the chat offers
  // to send it again.
  EXPECT_EQ(getStatus(), social::ChatConst::MsgStatusSendFailed);
  RunFor(1);
  Tap("ChatDialog/resendBtn");
  EXPECT_TRUE(Await([&] { return getStatus() == social::ChatConst::MsgStatusSendSuccess; }, 5));
  RunFor(0.5);
  EXPECT_FALSE(FindTouchPoint("ChatDialog/resendBtn"));
}

TEST_F(BetweenScreensTest, RaceReconnectsWhenNetworkReturns) {
  StartTrophyRace();
  ASSERT_TRUE(AwaitRace(&IsRunning));
  // The refusal comes first, so that attempts to reconnect fail after the drop and the box stays
  // open. Both the game's and the race's connections are cut.
  server->Refuse(503);
  server->Disconnect(0);
  server->DisconnectRaces(0);
  AwaitRace([] { return false; }, 100);
  EXPECT_TRUE(core::IsOpen<CommonMsgDialog>());
  server->Refuse(0);
  // No button is tapped: the box has to close by itself when the server accepts connections again.
  EXPECT_TRUE(AwaitRace([] { return !core::IsOpen<CommonMsgDialog>(); }));
  EXPECT_TRUE(IsRunning());
}

TEST_F(BetweenScreensTest, LoadingRaceReconnectsAutomatically) {
  StartTrophyRace();
  // The drop has to hit the loading phase, after the room is initialised and before the race runs.
  ASSERT_TRUE(AwaitRace([] {
    const auto& pipeline = race::GameFlowManager::Instance().GamePipeline;
    return pipeline && pipeline->RoomInitialized;
  }));
  server->DisconnectRaces(0);
  ASSERT_TRUE(AwaitRace(&IsRunning, 600));
  EXPECT_TRUE(AwaitRace([] { return !core::IsOpen<CommonMsgDialog>(); }));
  // Watches a little longer, so that a box that opens late is noticed too.
  AwaitRace([] { return false; }, 20);
  EXPECT_FALSE(core::IsOpen<CommonMsgDialog>());
}

}  // namespace
}  // namespace racer::app
