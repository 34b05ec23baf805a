/*
 * The arena screens are driven here by taps and direct calls, while a server in the same test
 * program answers their requests. Two copies of the arena state matter: the server's, reached
 * through GetServerPlayer(), and the game's, held by ArenaManager. A test usually changes the
 * server's copy, sends it with PushArena or ReceivePush, lets time pass with Play, and then reads
 * labels or open dialogs. Tests that need exact control over an answer set ignoresRequests and
 * send the answer themselves.
 */
#include "athletes/widgets/select_athlete_item.h"
#include "core/dialog/samples.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/events/race_events.h"
#include "core/screen/sub_scene.h"
#include "core/screen/ui_camera.h"
#include "economy/resources/box_reward_item.h"
#include "economy/resources/resources_screens.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/widgets/list_view.h"
#include "launch/flow/app_instance.h"
#include "modes/arena/arena_battle_report_dialog.h"
#include "modes/arena/arena_complete_dialog.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_match_selection_dialog.h"
#include "modes/arena/arena_pipeline.h"
#include "modes/arena/arena_rank_dialog.h"
#include "modes/arena/arena_rank_panel.h"
#include "modes/arena/arena_result_dialog.h"
#include "modes/arena/arena_select_dialogs.h"
#include "net/config/boot_config_manager.h"
#include "race/preview/map_preview.h"
#include "roster/athletes/athlete.h"
#include "server/arena/arena.h"
#include "server/athletes.h"
#include "server/battle/battles.h"
#include "server/items.h"
#include "support/served_player_test.h"
#include "ui/widgets/tab_button_hub.h"

namespace racer::modes {
namespace {

using core::Context;

// This is an item id, so Give can grant it and, with a negative count, take it away again.
constexpr int Experience = 501;

// Prepares what the arena dialogs need: the app, the scene managers, a UI camera, a few athletes
// and a player whose level unlocks the arena.
class ArenaScreensTest : public test::ServedPlayerTest {
 protected:
  ArenaScreensTest() {
    engine::SceneObject::Create("app").AddComponent<launch::AppInstance>();
    engine::SceneObject::Create("subScenes").AddComponent<core::SubSceneManager>();
    engine::SceneObject& eye = engine::SceneObject::Create("uicam");
    eye.AddComponent<core::UICamera>().UiCam = &eye.AddComponent<engine::Camera>();
    eye.GetComponent<engine::Camera>()->isOrthographic = true;
    // Three athletes are exactly enough for a full lineup, which is why the first opening can fill
    // a defense of three.
    for (const int model : {202, 1302, 2202}) server::AddAthlete(GetServerPlayer(), model);
    Give(Experience, 541);  // enough for the level that unlocks the arena
    // Gives the grants above time to reach the game before a test opens a screen.
    Play(0.1);
  }
  // The dialogs and the race flow are reached through static calls, so anything left open or
  // running here would carry over into the next test.
  ~ArenaScreensTest() override {
    core::Dialog<>::CloseAllDialogs();
    race::GameFlowManager::Instance().Dispose();
  }

  static ArenaManager& GetArena() { return Context::Services<ArenaManager>(); }
  // Neither the object nor its text is checked for null, so a misspelled name crashes the test
  // instead of failing an expectation.
  static std::string Read(const engine::Component& at, std::string_view name) {
    return at.GetObject().Find(name)->GetComponent<engine::Text>()->GetText();
  }
  // Changes the balance on the server only. The game learns of it later, so tests call Play or
  // PlayUntil before they rely on it. A negative count takes items away.
  void Give(server::ItemId itemId, int count) {
    server::Rewards rewards;
    server::AddReward(rewards, itemId, count);
    server::ChangeBalances(GetServerPlayer(), rewards);
  }
};

// Opening the dialog is enough to have a defense of three chosen and saved, without any tap or
// confirmation. The server's lineup is empty before and is awaited after.
TEST_F(ArenaScreensTest, FirstOpeningFillsAndSavesDefense) {
  EXPECT_TRUE(server::GetArenaDefence(GetServerPlayer()).empty());
  core::Open<ArenaSelectDefenseDialog>();
  auto* dialog = core::FindOpen<ArenaSelectDefenseDialog>();
  ASSERT_TRUE(dialog);
  EXPECT_TRUE(PlayUntil([&] { return server::GetArenaDefence(GetServerPlayer()).size() == 3; }));
  const int power = server::GetPower(server::GetArenaDefence(GetServerPlayer()));
  Play(0.5);
  // The label shows the server's power divided by 100 with the remainder dropped, so 9050 would
  // read "90".
  EXPECT_EQ(Read(*dialog, "powerNum"), std::to_string(power / 100));
  dialog->OnBack();
  EXPECT_TRUE(core::IsOpen<ArenaRankDialog>());
}

// Covers both ways a save can fail: an answer that arrives after the success tip is already shown,
// and a refusal by the server's own rules. After either one, the next confirmation must send the
// lineup again.
TEST_F(ArenaScreensTest, DefenseShowsSavedUntilServerRefuses) {
  // False when no tip is open, and also when the open tip has another text, so it can serve as the
  // condition of PlayUntil.
  const auto says = [](const char* term) {
    const auto* const tip = core::FindOpen<core::TipsDialog>();
    return tip && Read(*tip, "label") == engine::Localise(term);
  };
  auto& dialog = static_cast<ArenaSelectDefenseDialog&>(*core::Open<ArenaSelectDefenseDialog>());
  Play(0.5);
  const auto getLine = [&] { return server::GetArena(GetServerPlayer()).defence; };
  // A copy of the lineup before any edit. The test compares with it twice: first to see that the
  // edit was saved, and at the end to see that the original is back.
  const std::vector<int> line = getLine();
  const auto cells = dialog.GetComponentsInChildren<athletes::SelectAthleteItem>();
  Tap(GetCenter(cells.front()->GetObject()));
  Play(0.5);
  Tap(GetCenter(cells.back()->GetObject()));
  // Keeps the request unanswered, so the next check sees what the dialog says before it knows the
  // outcome.
  ignoresRequests = true;
  dialog.OnConfirm();
  // The success tip does not wait for the server. No time passes between the confirmation and this
  // check.
  EXPECT_TRUE(says("tip_arena_team_edit_saved"));
  RefuseIgnoredRequest(server::Events::ArenaSaveLayout);
  EXPECT_TRUE(says("unknown_error"));
  // Nothing was edited since the refusal. The dialog must still treat the lineup as unsaved, or
  // this confirmation would send nothing.
  dialog.OnConfirm();
  EXPECT_TRUE(PlayUntil([&] { return getLine() != line; }))
      << "must save the defense at the second attempt";

  EXPECT_TRUE(PlayUntil([&] { return says("tip_arena_team_edit_saved"); }));

  core::Close<core::TipsDialog>();
  Play(0.5);
  // Tapping the same two cells in the opposite order undoes the first edit, so the lineup to be
  // saved equals the original one.
  Tap(GetCenter(cells.back()->GetObject()));
  Play(0.5);
  Tap(GetCenter(cells.front()->GetObject()));
  // Without this experience the player falls below the level that unlocks the arena, so the server
  // itself refuses the save.
  Give(Experience, -541);
  dialog.OnConfirm();
  EXPECT_TRUE(PlayUntil([&] { return says("unknown_error"); })) << "must report the refusal";
  Give(Experience, 541);
  dialog.OnConfirm();
  EXPECT_TRUE(PlayUntil([&] { return getLine() == line; }))
      << "must save the defense after a refusal";
}

// A dialog that is merely open must not overwrite a newer defense. If it kept the lineup it was
// opened with, confirming would send that one and undo the change made elsewhere.
TEST_F(ArenaScreensTest, UneditedDefenseFollowsOtherDevice) {
  auto& dialog = static_cast<ArenaSelectDefenseDialog&>(*core::Open<ArenaSelectDefenseDialog>());
  Play(0.5);
  std::vector<int> line = server::GetArena(GetServerPlayer()).defence;
  // Reversing keeps the same athletes and changes only their order, so the lineup remains valid
  // but differs from the one on screen.
  std::ranges::reverse(line);
  server::GetArena(GetServerPlayer()).defence = line;
  server::PushArena(GetServerPlayer());
  Play(0.5);
  core::Bus().Publish(core::EventStateReceived{});
  // Confirmed without a single tap, so the server must still have the reversed lineup afterwards.
  dialog.OnConfirm();
  Play(0.5);
  EXPECT_EQ(server::GetArena(GetServerPlayer()).defence, line);
}

// A lineup screen previews the track of the coming race. The preview has to follow changes for the
// player's own defense, for a chosen rival, and while another dialog covers the screen.
TEST_F(ArenaScreensTest, OpenLineupsFollowTrack) {
  // Returns "none" when no preview exists, so a missing preview fails the comparison with a
  // readable value.
  const auto getTrack = [] {
    const auto preview = core::FindView<race::MapPreview>();
    return preview ? preview->MapData.MapId : "none";
  };
  core::Open<ArenaSelectDefenseDialog>();
  Play(0.5);
  net::ReceivePush("game.arena.def.change", R"({"matchMapId": 201})");
  EXPECT_EQ(getTrack(), "201");
  core::Close<ArenaSelectDefenseDialog>();

  // A reference into the manager's list, so the assignments below change the data that the open
  // dialog is told about by the event.
  ArenaMatchOpponent& rival = GetArena().ArenaMatchData.OpponentList.at(1);
  core::Open<ArenaSelectAttackDialog>(ArenaSelectAttackCtx{{}, rival});
  rival.DefenseMapID = 301;
  core::Bus().Publish(EventArenaMatchList{});
  EXPECT_EQ(getTrack(), "301");

  // The next change is published while this dialog lies on top. The lineup screen must show the
  // new track once it is uncovered.
  core::Open<economy::ResDetailDialog>(economy::ResDetailCtx{{}, {3420, 1}});
  rival.DefenseMapID = 201;
  core::Bus().Publish(EventArenaMatchList{});
  core::Close<economy::ResDetailDialog>();
  EXPECT_EQ(getTrack(), "201");
}

// News about a promotion or a season's end appears the next time the ranking opens, and only that
// once. The second stage begins at 100 points, so going from 90 to 110 is a promotion.
TEST_F(ArenaScreensTest, PromotionAndSeasonEndAreShownOnce) {
  const auto sync = [&](int score, int state = 0) {
    net::ReceivePush("game.arena.sync",
                     fmt::format(R"({{"score": {}, "state": {}}})", score, state));
  };
  // From here on the test plays the server, so no real answer can change the score between its
  // pushes.
  ignoresRequests = true;
  sync(90);
  core::Open<ArenaRankDialog>();
  Play(1);
  // The first known score is only a starting point and must not count as a promotion.
  EXPECT_FALSE(core::IsOpen<ArenaStagePromotionDialog>());
  GetArena().GameStartReq("200007", {}, {});
  race::GameFlowManager::Instance().Dispose();  // the race's result is never seen
  sync(110);
  // The first opening must show the news and the second must not, although the score is still 110.
  for (const bool isNews : {true, false}) {
    core::Dialog<>::CloseAllDialogs();
    core::Open<ArenaRankDialog>();
    Play(1);
    EXPECT_EQ(core::IsOpen<ArenaStagePromotionDialog>(), isNews);
  }

  // The season ends while the screen is open, but the answer arrives after the player has left it.
  sync(77, 2);
  Play(0.1);
  // Leaves the ranking before the answer below arrives, so the season's end must not pop up over
  // the next screen.
  core::FindOpen<ArenaRankDialog>()->OnGotoSelectEnemyClick();
  net::ReceivePush("game.arena.period.finish", R"({"oldScore": 110, "newScore": 77})");
  Play(1);
  EXPECT_FALSE(core::IsOpen<ArenaSeasonEndDialog>());
  // The result that arrived too late for the earlier screen is kept for the next opening, then
  // dropped.
  for (const bool isNews : {true, false}) {
    core::Dialog<>::CloseAllDialogs();
    core::Open<ArenaRankDialog>();
    Play(1);
    EXPECT_EQ(core::IsOpen<ArenaSeasonEndDialog>(), isNews);
  }
}

// Follows one attack from the list of rivals to the race, including the ways it can stop: no
// athletes, a rival who is gone, a canceled search, and no tickets.
TEST_F(ArenaScreensTest, RivalCanBeSelectedAndRaced) {
  core::Open<ArenaMatchSelectionDialog>();
  auto* rivals = core::FindOpen<ArenaMatchSelectionDialog>();
  ASSERT_EQ(rivals->GetComponentsInChildren<ArenaMatchCompetitorItem>().size(), 4u);
  // Copied, because refreshing replaces the list that holds this id.
  const std::string first = GetArena().ArenaMatchData.OpponentList[0].UserInfo.UserID;
  TapOn(*rivals, "refreshBtn");
  EXPECT_EQ(Read(*rivals, "refreshCountText"), "9");
  EXPECT_TRUE(PlayUntil(
      [&] { return GetArena().ArenaMatchData.OpponentList[0].UserInfo.UserID != first; }));

  rivals->GetComponentsInChildren<ArenaMatchCompetitorItem>()[0]->OnClick();
  EXPECT_FALSE(core::IsOpen<ArenaMatchSelectionDialog>());
  auto* attack = core::FindOpen<ArenaSelectAttackDialog>();
  ASSERT_TRUE(attack);
  auto& flow = race::GameFlowManager::Instance();
  attack->OnConfirm();  // no athlete is selected
  EXPECT_FALSE(flow.GetGameData());

  // The rival was replaced during matchmaking, so the server has refused the race.
  auto& rivalsOnOffer = GetArena().ArenaMatchData.OpponentList;
  // Removes the rival from the game's own list. The cancellation then has to close the dialog,
  // since there is nobody left to attack. Further down, where the rival is still on offer, the
  // same event brings the dialog back.
  rivalsOnOffer.erase(rivalsOnOffer.begin());
  core::Bus().Publish(core::EventMatchCancel{});
  EXPECT_FALSE(core::IsOpen<ArenaSelectAttackDialog>());

  // The dialog starts with the lineup of the last attack.
  const auto athletes = Context::Services<roster::Athlete>().AthleteInfoDict;
  std::vector<int>& line = server::GetArena(GetServerPlayer()).attack;
  line.clear();
  for (const auto& [id, athlete] : athletes) {
    // Stops adding at three but lets the loop run out, so the lineup is never longer than its
    // slots.
    if (line.size() < 3) line.push_back(id);
  }
  server::PushArena(GetServerPlayer());
  Play(0.1);
  core::Open<ArenaSelectAttackDialog>(
      ArenaSelectAttackCtx{{}, GetArena().ArenaMatchData.OpponentList[1]});
  attack = core::FindOpen<ArenaSelectAttackDialog>();
  attack->OnConfirm();
  ASSERT_TRUE(flow.GetGameData());
  // The dialog is hidden, not closed, during matchmaking, so this pointer stays usable and the
  // dialog can return after a cancellation.
  EXPECT_FALSE(attack->GetObject().IsActive());
  EXPECT_TRUE(PlayUntil([] { return GetArena().ArenaData.TicketData.LeftCount == 4; }));
  core::Bus().Publish(core::EventMatchCancel{});
  EXPECT_TRUE(attack->GetObject().IsActive());

  // Without tickets, the shop's offer opens instead of a race.
  flow.Dispose();
  // Four tickets were left after the race above, so this brings the count to zero.
  Give(server::ResType::ArenaTicket, -4);
  Play(0.1);
  attack->OnConfirm();
  EXPECT_FALSE(flow.GetGameData());
  // Clears any tip from the first attempt, so the last check can only be met by a new one.
  core::Close<core::TipsDialog>();
  net::ReceivePush("game.goods.change", R"({"goodsId": 4401})");
  attack->OnConfirm();
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>()) << "must say why there is no offer";
}

// A price may consist of several items, and each of them needs its own count on the button.
TEST_F(ArenaScreensTest, AttackShowsItsWholePrice) {
  auto& table = net::BootConfigManager::Arena;
  const auto earlier = table.GetValue();
  // Changes a copy, so the earlier configuration stays intact and can be put back.
  auto costly = std::make_shared<net::ArenaCfgBundle>(*earlier);
  costly->BattleCost = {{1201, 1}, {201, 350}};  // a ticket and coins
  table.SetValue(costly);
  core::Open<ArenaSelectAttackDialog>(ArenaSelectAttackCtx());
  std::string price;
  // Joins the counts in the order in which they are found, each followed by a space. The expected
  // text therefore ends with one.
  for (const auto* text :
       core::FindOpen<ArenaSelectAttackDialog>()->GetComponentsInChildren<engine::Text>()) {
    if (text->GetObject().GetName() == "rewardCount") price += text->GetText() + " ";
  }
  EXPECT_EQ(price, "1 350 ");
  // The table is static, so other tests would otherwise pay this price too. A failed expectation
  // above does not return, so this line is still reached.
  table.SetValue(earlier);
}

// Takes a race from a restored room to its result and back to the ranking. A finish message that
// arrives before any race must do no harm.
TEST_F(ArenaScreensTest, ResultReturnsToArena) {
  net::ReceivePush("game.arena.finish", R"({"pvpFinish": {}})");  // no race is running
  net::ReceivePush("game.arena.battle.sync",
                   R"({"BattleUrl": "ws://127.0.0.1:1", "RoomId": "r7", "BattleType": 11})");
  auto& flow = race::GameFlowManager::Instance();
  flow.Restore.DoRestore();
  EXPECT_EQ(flow.GetGameData()->RoomDetail->RoomId, "r7");
  flow.GamePipeline->RoomInitialized = true;  // the player has joined
  // The score rises from 90 to 104, a change of 14 that crosses the 100 points of the second
  // stage, so a promotion has to appear along with the result.
  net::ReceivePush("game.arena.finish", R"({"winState": 1, "beforeScore": 90, "afterScore": 104,
      "scoreChange": 14, "pvpFinish": {"changes": [{"itemId": 201, "itemCnt": 5},
                                                   {"itemId": 1001, "itemCnt": 5}]}})");
  ASSERT_TRUE(PlayUntil([] { return core::IsOpen<ArenaCompleteDialog>(); }));
  auto* result = core::FindOpen<ArenaCompleteDialog>();
  // Lets the result finish its animation before the final values are read.
  Play(2.5);
  EXPECT_EQ(Read(*result, "score"), "+14");
  // Looked up inside the slider. The text is the new score over the score at which the current
  // stage ends.
  EXPECT_EQ(result->GetObject()
                .Find("wrappedSlider")
                ->Find("label")
                ->GetComponent<engine::Text>()
                ->GetText(),
            "104/200");
  EXPECT_TRUE(Read(*result, "stageName").ends_with("II"));
  // Two changes were received, but only one of them appears as a reward box.
  EXPECT_EQ(result->GetComponentsInChildren<economy::BoxRewardItem>().size(), 1u);
  EXPECT_TRUE(core::IsOpen<ArenaStagePromotionDialog>());  // the second stage begins at 100 points
  result->ClickClose();
  EXPECT_FALSE(flow.GetGameData());
  EXPECT_TRUE(core::IsOpen<ArenaRankDialog>());
}

// Opens the result directly, without a race. The score falls from 104 to 92, below the 100 points
// of the second stage.
TEST_F(ArenaScreensTest, LossDemotesToLowerStage) {
  auto result = std::make_shared<ArenaFinishResult>();
  result->BeforeScore = 104;
  result->AfterScore = 92;
  result->ScoreChange = -12;
  core::Open<ArenaCompleteDialog>(
      ArenaCompleteCtx{{}, std::make_shared<race::RoomDetail>(), std::move(result)});
  const auto& dialog = *core::FindOpen<ArenaCompleteDialog>();
  // Read at once, while the dialog still shows the stage from before the race. The new name
  // appears only as the animation runs.
  const std::string before = Read(dialog, "stageName");
  Play(2.5);
  // The lower stage has one "I" less, so adding it must give the earlier name, as in "I" and "II".
  EXPECT_EQ(Read(dialog, "stageName") + "I", before);
}

// The ranking arrives in pages of 20 and has separate tabs. The player's own row must fit the open
// tab, and a new state from the server must reload the list without changing the tab.
TEST_F(ArenaScreensTest, RankingsLoadByPageAndFollowSeason) {
  Give(server::ResType::ArenaScore, 600);
  server::PushArena(GetServerPlayer());
  Play(0.1);
  core::Open<ArenaRankDialog>();
  auto* dialog = core::FindOpen<ArenaRankDialog>();
  const auto& panel = *dialog->GetComponentInChildren<ArenaWorldRankPanel>();
  const auto getRows = [&] { return panel.GetComponentInChildren<engine::ListView>()->GetCount(); };
  EXPECT_EQ(getRows(), 0);
  dialog->SelectTab(1);
  EXPECT_TRUE(PlayUntil([&] { return getRows() == 20; }));
  // Asks for the next page, as scrolling past the end of the list would. The new rows are added,
  // so 20 become 40.
  const_cast<ArenaWorldRankPanel&>(panel).RefreshSign(-1);
  EXPECT_TRUE(PlayUntil([&] { return getRows() == 40; }));
  const auto& own = *dialog->GetObject().Find("selfContent");
  EXPECT_EQ(own.Find("scoreText")->GetComponent<engine::Text>()->GetText(), "600");

  const auto getOwnRank = [&] {
    return own.Find("rankText")->GetComponent<engine::Text>()->GetText();
  };
  const std::string rankInWorld = getOwnRank();
  // Requests one more page and switches the tab at once, so the answer arrives when another tab is
  // already open.
  const_cast<ArenaWorldRankPanel&>(panel).RefreshSign(-1);
  dialog->SelectTab(0);
  EXPECT_TRUE(PlayUntil([&] { return getRows() == 60; }));
  EXPECT_NE(getOwnRank(), rankInWorld) << "must show the rank of the open tab";
  dialog->SelectTab(1);

  // Another player's attack changes the score.
  net::ReceivePush("game.arena.def.change", R"({"score": 588})");
  EXPECT_EQ(own.Find("scoreText")->GetComponent<engine::Text>()->GetText(), "588");

  // The new state starts the list over from its first page.
  server::PushArena(GetServerPlayer());
  EXPECT_TRUE(PlayUntil([&] { return getRows() == 20; }));  // reloaded, on the same tab
  EXPECT_EQ(dialog->GetComponentInChildren<ui::TabButtonHub>()->GetSelectedIndex(), 1);
}

}  // namespace
}  // namespace racer::modes
