/*
 * Plays a week of the game through its own services against a test server, with one player signed
 * in at a time, and compares what the game knows with what the server sends and stores. The
 * helpers stack up: Await runs frames while connections drop, AwaitStableConnection waits for
 * calm, and Do repeats an action until its effect shows. The day steps, such as Buy or Race, build
 * on these. A step starts from the home screen, so sign-ins and restarts go through Enter. EndDay
 * closes a day by comparing the facts from before and after a restart.
 */
#include "app/connection_watcher.h"
#include "app/facts.h"
#include "app/logged_errors.h"
#include "app/monkey.h"
#include "app/sample_player.h"
#include "athletes/capture/athlete_capture.h"
#include "athletes/dress_up/athlete_dress_up.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/loading/transitions.h"
#include "core/platform/reg.h"
#include "economy/gifts/offline_res.h"
#include "economy/shop/goods_manager.h"
#include "economy/shop/shop_handler.h"
#include "engine/data/encoding.h"
#include "home/beat_run/beat_run_manager.h"
#include "home/hub/hub_manager.h"
#include "home/visits/visitor_home_info_dialog.h"
#include "launch/account/account_flow.h"
#include "modes/pvp/pvp_complete_dialog.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/pvp/pvp_select_dialog.h"
#include "modes/pvp/pvp_statistical_dialog.h"
#include "modes/selection/athlete_select_panel.h"
#include "net/ws/ws_client.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "progression/career_road/career_road_mgr.h"
#include "progression/tasks/task_manager.h"
#include "race/flow/game_flow_manager.h"
#include "race/units/animals_run_manager.h"
#include "roster/athletes/athlete.h"
#include "server/player_data.h"
#include "server/route.h"
#include "server/world.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/clan/clan_handler.h"
#include "social/friends/friend.h"
#include "social/groups/group_db.h"
#include "social/mail/mail_manager.h"
#include "social/user/user_db.h"
#include "support/game_test.h"

namespace racer::app {
namespace {

using core::Context;
using social::ChatConst;
using social::Constant;

void ExpectSame(const Facts& game, const Facts& server) {
  for (const std::string& difference : FindDifferences(game, server)) ADD_FAILURE() << difference;
}

constexpr int DailyMilk = 1304;  // id of goods

// Two players take turns on one device. The game is closed between their days, and their
// connections drop again and again. The server varies what it sends as far as the protocol allows.
class WeekTest : public test::GameTest {
 protected:
  // The seed comes from a setting, with 1 as the default, so a certain variation can be repeated.
  // The server is varied before the first scene loads, so that the first session already gets
  // varied messages.
  WeekTest() : GameTest(&MakeSamplePlayer) {
    variationSeed = static_cast<std::uint64_t>(ReadSetting("RACER_MONKEY_SEED", 1));
    server->VaryProtocol(variationSeed);
    server->StepRaces();
    engine::Scene::Instance().Load("First");
    Enter();
  }

  template <class Condition>
  bool Await(Condition&& condition) {
    for (int i = 0; i < 20'000 && !condition(); ++i) {
      test::WaitForOtherThreads(std::chrono::microseconds(300));
      RunFrames(1);
      DropConnectionsAtRandom();
    }
    // Asks once more, so that a change made by the last frame still counts. After a success the
    // condition therefore runs twice in a row, and it must hold both times.
    return condition();
  }
  // Drops connections at random. The player always reconnects.
  void DropConnectionsAtRandom() {
    constexpr int Frames = 150;  // between two drops, on average
    if (chance.Range(0, Frames) == 0) server->Disconnect(0);
    if (chance.Range(0, Frames) == 0) server->DisconnectRaces(0);
    if (auto* const box = core::FindOpen<core::CommonMsgDialog>()) box->OnPositiveBtnClick();
  }
  // Waits until the connection is stable and the game has received what it missed.
  void AwaitStableConnection() {
    constexpr int Frames = 40;  // enough to notice a drop
    // One bad frame resets the count: 39 good frames followed by a drop are worth nothing, and 40
    // new ones are needed. The condition causes no drops itself, unlike Await, which would keep
    // breaking the streak.
    int stableFrames = 0;
    EXPECT_TRUE(WaitFor([&] {
      if (auto* const box = core::FindOpen<core::CommonMsgDialog>()) box->OnPositiveBtnClick();
      stableFrames = net::WsClient::Instance().IsConnected() && connection.isStateReceived
                         ? stableFrames + 1
                         : 0;
      return stableFrames >= Frames;
    }));
  }
  void Settle() {
    AwaitStableConnection();
    GameTest::SyncWithServer();
  }
  // Repeats the action until it has an effect, because a dropped connection may swallow it.
  template <class Action, class Condition>
  void Do(Action&& action, Condition&& isDone) {
    constexpr int Tries = 20;
    // The condition is tested before the first try, so an action whose effect is already there is
    // not performed at all. Callers must start from a state in which it is false, or measure a
    // value beforehand.
    for (int i = 0; i < Tries && !isDone(); ++i) {
      const int losses = connection.losses;
      action();
      // Ends the wait on success, or once a connection was lost and the state has come again. By
      // then the state shows whether the action reached the server: if it did, isDone ends the
      // loop, and if not, the next try repeats the action.
      Await([&] { return isDone() || (connection.losses > losses && connection.isStateReceived); });
      AwaitStableConnection();
    }
    EXPECT_TRUE(isDone());
  }
  void Enter() {
    ASSERT_TRUE(Await(&IsHome));
    Run(1);
    core::Dialog<>::CloseAllDialogs();
  }
  // Restarts the game after a night, and checks that what it knew in the evening matches what the
  // server sends in the morning.
  void EndDay() {
    // Used for the second restart, and amounts to 72'000 seconds. The facts are compared after the
    // first restart, which lets no time pass, because a new day can change what is due or left to
    // buy.
    constexpr double Night = 20 * 3600;
    Settle();
    const Facts evening = CollectFacts();
    Restart(0);
    Enter();
    Settle();
    ExpectSame(evening, CollectFacts());
    Restart(Night);
    Enter();
  }
  net::LoginUserInfo SignUp() {
    GameTest::SignUp();
    Enter();
    return *net::LoginHelper::GetLoginUserInfo();
  }
  void SignIn(const net::LoginUserInfo& player) {
    launch::AccountFlow::ApplyLinkUser(player);
    Enter();
    // Finding the ID in the decoded header shows that requests go out in the name of this player,
    // and not of the one who played before.
    const std::string header = *engine::DecodeBase64(core::Reg::PlatformAPI().GetHttpHeader());
    EXPECT_NE(header.find(std::to_string(player.userId)), std::string::npos) << header;
  }
  // Signs in as on a new device, which has no local data of the player.
  void TakeNewDevice(const net::LoginUserInfo& player) {
    core::Bus().Publish(launch::EventLogout{});
    // remove returns false if there was no such file, so this also proves that the player had
    // local data under this name.
    EXPECT_TRUE(std::filesystem::remove(engine::Device::GetDataFolder() /
                                        fmt::format("mp4{}", player.userId)));
    launch::AccountFlow::ApplyLinkUser(player);
    Enter();
  }
  template <class Condition>
  bool AwaitRace(Condition&& condition) {
    return GameTest::AwaitRace([&] {
      DropConnectionsAtRandom();
      return condition();
    });
  }
  void Race() {
    // The steps below are not repeated by Do, so a drop just before them could swallow one of
    // them.
    AwaitStableConnection();
    Context::Services<modes::PvPManager>().UseTicket();
    auto& panel = *core::FindOpen<modes::PvpSelectDialog>()
                       ->GetComponentInChildren<modes::AthleteSelectPanel>();
    panel.ContinueButtonClick();
    if (!race::GameFlowManager::Instance().GetGameData()) panel.ContinueButtonClick();
    AwaitRequest("pvp.match");
    ASSERT_TRUE(AwaitRace([] { return race::GameFlowManager::Instance().ReceivedFinishResult(); }));
    Run(3);
    // Leaves the statistics if they are open. The game skips them if the room closes after its
    // result.
    if (auto* const numbers = core::FindOpen<modes::PvpStatisticalDialog>()) numbers->OnContinue();
    ASSERT_TRUE(AwaitRace([] { return core::IsOpen<modes::PvpCompleteDialog>(); }));
    Run(3);
    core::FindOpen<modes::PvpCompleteDialog>()->ClickClose();
    Enter();
  }
  void Buy(std::int32_t goodsId) {
    const auto& shop = Context::Services<economy::GoodsManager>();
    // The purchases left serve as proof: with 1 left before, the purchase is done at 0. At least
    // one must be left, or the condition cannot come true. The view model is looked up anew each
    // time, because a new state from the server may replace it.
    const std::int32_t left = shop.GetGoodsViewModel(goodsId)->BuyLeft;
    Do([&] { economy::ShopHandler::DoPurchase(shop.GetGoodsViewModel(goodsId)); },
       [&] { return shop.GetGoodsViewModel(goodsId)->BuyLeft < left; });
  }
  void Write(const std::string& to, std::int32_t chat, const std::string& text) {
    // The message is sent once, because a repetition could put it into the chat twice. So the
    // connection has to be stable before.
    AwaitStableConnection();
    social::MsgStruct message;
    message.Content = text;
    Context::Services<social::SocialController>().Integration.SendNormalMessage(message, to, chat);
    AwaitRequest("chat.send");
  }
  static bool HasRead(const std::string& from, std::int32_t chat, const std::string& text) {
    const auto messages = social::ChatDbUtil::GetMessageList(from, chat, 9, 0);
    return std::ranges::find(messages, text, &social::MsgStruct::Content) != messages.end();
  }
  // Returns the text messages between the two players, with their senders.
  static std::string ReadChat(const std::string& with) {
    // Each text becomes one line with its sender, in the order of the database. Two players get
    // equal strings if they hold the same messages in the same order.
    std::string text;
    for (const social::MsgStruct& message :
         social::ChatDbUtil::GetMessageList(with, ChatConst::SingleChatType, 0, 0)) {
      if (message.ContentType == Constant::Text) {
        text += message.SendID + ": " + message.Content + "\n";
      }
    }
    return text;
  }
  void FoundClan(const std::string& name) {
    pb::GroupInfo clan;
    clan.set_groupname(name);
    clan.set_faceurl(social::ClanManager::GetConfig().ClanAvatar.front().Avatar);
    clan.set_grouptype(static_cast<int>(social::GroupType::Clan));
    Do([&] { Context::Services<social::SocialController>().group.CreateGroup(clan); },
       [] { return !GetClan().empty(); });
  }
  void JoinClan(const std::string& clanId) {
    Do([&] { Context::Services<social::SocialController>().group.JoinGroup(clanId); },
       [] { return !GetClan().empty(); });
  }
  void Like(const std::string& userId) {
    Do([&] { Context::Services<home::HubManager>().LoadOtherLayout(userId); },
       [] { return core::IsOpen<home::VisitorHomeInfoDialog>(); });
    auto& visit = *core::FindOpen<home::VisitorHomeInfoDialog>();
    visit.GetComponentInChildren<home::HomeInfoItem>()->OnLike();
    AwaitRequest("home.praise");
    Settle();
    visit.OnBackClick();
    Enter();
  }
  static void Train() {
    const auto& roster = Context::Services<roster::Athlete>();
    const std::int32_t athlete = roster.AthleteInfoDict.begin()->first;
    roster.UpgradeAthleteLv(athlete);
    roster.Rename(athlete, "Sprout");
    auto& wardrobe = Context::Services<athletes::AthleteDressUp>();
    wardrobe.UploadSkin(athlete, 0);
  }
  // Claims the highest reward that is due on the career road. This also claims all rewards below
  // it.
  void ClaimRoad() {
    auto& road = Context::Services<progression::CareerRoadMgr>();
    const auto& cfg = progression::CareerRoadHandler::GetCfg();
    // Starts at the highest row that may be claimed and steps down to the nearest one of the
    // claimable style. If rows 5 and 4 have another style and row 3 has it, row 3 is claimed.
    // Without such a row, at() would throw.
    std::int32_t row = road.GetAllowClaimIndex();
    while (cfg.CareerRoadCfg.at(row).StyleId != cfg.ClaimStyleId) --row;
    Do([&] { road.ClaimReq(row); }, [&] { return road.GetClaimIndex() == row; });
  }
  void ClaimPass() {
    auto& manager = Context::Services<progression::BattlePassManager>();
    const auto countDue = [&] {
      const auto& states = manager.GetNowBp()->FreeClaimState;
      return std::ranges::count_if(states, [](const auto& state) {
        return state.second == economy::RewardStatus::CanClaim;
      });
    };
    // At least one reward must be due, since the goal is one fewer, for example from 3 to 2. With
    // none due, the goal would be -1 and Do would give up.
    const auto due = countDue();
    const auto claim = [&] {
      for (const auto& [step, status] : manager.GetNowBp()->FreeClaimState) {
        if (status != economy::RewardStatus::CanClaim) continue;
        return manager.ClaimRwd(manager.GetNowBp()->Sid, step, pb::BP_REWARD_CLAIM_TYPE_NORMAL);
      }
    };
    Do(claim, [&] { return countDue() == due - 1; });
  }
  void ClaimGifts() {
    auto& gifts = Context::Services<economy::OfflineRes>();
    const std::int64_t before = gifts.LastClaimTime;
    Do([&] { gifts.ClaimResReq(); }, [&] { return gifts.LastClaimTime > before; });
  }
  static void ClaimTasks(std::int32_t group) {
    auto& tasks = Context::Services<progression::TaskManager>();
    if (tasks.IsClaimable(group)) tasks.OnClaimAllTasks(group);
  }
  void Play() {
    auto& hub = Context::Services<home::HubManager>();
    Do([&] { hub.RecordMiniGame(home::GameModel::GameBoxing, 40, 40, true); },
       [&] { return !hub.MiniGameRecord.empty(); });
    auto& songs = Context::Services<home::BeatRunManager>();
    songs.LoadLevelConfigData();
    ASSERT_TRUE(songs.OnRaceLevelResp(1));
    Do([&] { songs.BeatRunFinishReq(30'000); }, [&] { return songs.GetBestScore(1) == 30'000; });
  }
  static std::string GetClan() {
    const auto clan = social::ClanHandler::GetLocalClan();
    return clan ? clan->GroupID : "";
  }

  // These members are set up before the constructor's body runs, so errors and lost connections
  // are recorded from the first scene on.
  LoggedErrors errors;
  ConnectionWatcher connection;
  // The seed is fixed, so the draws for the drops do not depend on RACER_MONKEY_SEED.
  engine::Random chance{24};
};

// The days build on each other: Pip plays day 1, Mo day 2, Pip day 3, Mo day 4, and Pip days 5 to
// 7. A message or friend request from one day is looked for when the other player signs in.
TEST_F(WeekTest, GameAndServerAgreeAfterAWeek) {
  const net::LoginUserInfo pip = *net::LoginHelper::GetLoginUserInfo();
  const std::string pipId = std::to_string(pip.userId);
  {
    SCOPED_TRACE("Pip races and spends the rewards");
    Race();
    Buy(DailyMilk);
    ClaimTasks(progression::TaskGroupData::Career);
    social::MailBehavior::ClaimAll();
    Settle();
    Context::Services<athletes::AthleteCapture>().CaptureByRandom.Capture(
        1, *core::TransitionFade::Instance(), {});
    EndDay();
  }
  const auto getLikes = [&] { return social::UserDBCache::GetUserInfoEx(pipId).PraiseNum; };
  const auto likes = getLikes();
  const net::LoginUserInfo mo = SignUp();
  const std::string moId = std::to_string(mo.userId);
  std::string clanId;
  {
    SCOPED_TRACE("Mo adds a friend and creates a clan");
    AwaitStableConnection();
    Context::Services<social::Friend>().AddFriend(pipId);
    AwaitRequest("friend.add");
    FoundClan("Mud Larks");
    clanId = GetClan();
    Like(pipId);
    EndDay();
  }
  SignIn(pip);
  {
    SCOPED_TRACE("Pip accepts the friend and joins the clan");
    EXPECT_EQ(getLikes(), likes + 1);
    ASSERT_TRUE(Await([] { return !social::FriendDB::GetActiveApplicationList().empty(); }));
    Do(
        [&] {
          auto& friends = Context::Services<social::Friend>();
          friends.OptFriendApplication(moId, Constant::AcceptApplication);
        },
        [&] { return social::FriendDB::IsFriend(moId); });
    Write(moId, ChatConst::SingleChatType, "Race you!");
    JoinClan(clanId);
    Train();
    // The request has reached the server at this point. Its answer gets lost with the connection,
    // yet the new name must still be there at the end of the week.
    AwaitRequest("athlete.rename");
    server->Disconnect(0);  // before the game receives the answer
    EndDay();
  }
  // The old server has to be gone before a new one starts. From here on, the friends, messages and
  // clan come from what the first server stored, and StepRaces has to be called again because the
  // server is a new object.
  server.reset();
  StartServer();
  server->StepRaces();
  SignIn(mo);
  {
    SCOPED_TRACE("Mo answers, plays and writes to the clan after a restart of the server");
    EXPECT_TRUE(Await([&] { return HasRead(pipId, ChatConst::SingleChatType, "Race you!"); }));
    Write(pipId, ChatConst::SingleChatType, "You're on!");
    Write(GetClan(), ChatConst::ClanChatType, "Ahoy!");
    Play();
    ClaimGifts();
    EndDay();
  }
  SignIn(pip);
  {
    SCOPED_TRACE("Pip reads, claims and races again");
    EXPECT_TRUE(Await([&] { return HasRead(moId, ChatConst::SingleChatType, "You're on!"); }));
    EXPECT_TRUE(Await([&] { return HasRead(GetClan(), ChatConst::ClanChatType, "Ahoy!"); }));
    ClaimGifts();
    ClaimRoad();
    ClaimPass();
    Buy(DailyMilk);
    Race();
    EndDay();
  }
  EXPECT_TRUE(
      std::ranges::any_of(Context::Services<roster::Athlete>().AthleteInfoDict,
                          [](const auto& athlete) { return athlete.second->Name == "Sprout"; }));
  for (const int day : {6, 7}) {
    SCOPED_TRACE(day);
    Buy(DailyMilk);
    ClaimTasks(progression::TaskGroupData::Daily);
    EndDay();
  }

  // On new devices, both players must find everything as it was, and as the server stores it.
  std::map<std::string, Facts> known;
  std::vector<std::string> chats;
  for (const net::LoginUserInfo* player : {&pip, &mo}) {
    SignIn(*player);
    Settle();
    // Kept in the map because it is compared twice: with the new device here, and with the
    // server's stored balances below.
    Facts& game = known[std::to_string(player->userId)] = CollectFacts();
    chats.push_back(ReadChat(player == &pip ? moId : pipId));
    TakeNewDevice(*player);
    Settle();
    ExpectSame(game, CollectFacts());
  }
  EXPECT_EQ(chats[0], chats[1]);
  EXPECT_EQ(errors.Take(), std::vector<std::string>());
  // The server is closed before World opens its folder, so that the data has one user at a time.
  server.reset();
  server::World world({.dataFolder = engine::Device::GetDataFolder() / "server"});
  for (auto& [userId, game] : known) {
    SCOPED_TRACE(userId);
    server::Player& player = *world.players.Find(userId);
    for (const auto& balance : server::GetPush(player, server::Events::BaseSync).item()) {
      const std::string name = fmt::format("balance of {}", balance.key());
      // Balances that the game does not list are skipped. Asking contains first keeps operator[]
      // from adding an empty entry.
      if (game.contains(name)) EXPECT_EQ(game[name], std::to_string(balance.value())) << name;
    }
  }
}

}  // namespace
}  // namespace racer::app
