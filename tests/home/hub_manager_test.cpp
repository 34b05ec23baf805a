/*
 * Checks that the player's home agrees in memory, in the stored preferences and on the server. The
 * tests push messages in the server's place, change the home through HubManager and compare the
 * requests that the game sends. Dispose followed by Init acts as a restart, after which the home
 * has to come from the preferences. Further tests cover game results, a visited home and the list
 * of homes to visit.
 */
#include "home/hub/hub_manager.h"

#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/settings/player_prefs.h"
#include "engine/widgets/list_view.h"
#include "home/hub/hub_scene_data.h"
#include "home/visits/visit_home_list_dialog.h"
#include "support/player_test.h"

namespace racer::home {
namespace {

using core::CPlayerPrefs;
using core::PlayerKey;

constexpr const char* Layout = "game.home.self.layout.sync";

class HubManagerTest : public test::PlayerTest {
 protected:
  HubManagerTest() {
    // The tests count these events to see whether the game has noticed a difference between two
    // homes.
    core::Bus().Subscribe<EventHubReload>(engine::Bind<&HubManagerTest::OnReload>(this));
  }
  // The preferences outlive a HubManager that is disposed, so they are cleared here to give the
  // next test an empty start.
  ~HubManagerTest() override { CPlayerPrefs::DeleteAll(); }
  void OnReload(const EventHubReload&) { ++reloads; }
  static HubManager& Get() { return core::Context::Services<HubManager>(); }

  int reloads = 0;
};

TEST_F(HubManagerTest, AppliesHomeOfServerIfItDiffers) {
  // The server counts positions in hundredths: z -150 becomes -1.5 in the game.
  Push(Layout, R"({"athleteLayout": {"3": 1, "5": 1},
                   "athletePlayMap": {"5": {"interactId": 334, "playIndex": 1}},
                   "InteractUnitMap": {"434": {"id": 434, "pos": {"x": 123, "z": -150}}},
                   "InteractUnitStateMap": {"734": {"id": 734, "state": 1}}})");
  EXPECT_EQ(reloads, 1);
  const HubData& home = *Get().HubData;
  EXPECT_EQ(home.AthletePlayDict.at(5).GetElementType(), HubElementType::Bench);
  EXPECT_NEAR(home.InteractPosDict.at(434).z, -1.5f, 0.001f);
  // Only the position of one piece of furniture differs.
  Push(Layout, R"({"athleteLayout": {"5": 1, "3": 1},
                   "athletePlayMap": {"5": {"interactId": 334, "playIndex": 1}},
                   "InteractUnitMap": {"434": {"id": 434, "pos": {"x": 1}}},
                   "InteractUnitStateMap": {"734": {"id": 734, "state": 1}}})");
  // The athletes only come in another order and the entry of athlete 5 is equal, so the new
  // position must have caused this reload.
  EXPECT_EQ(reloads, 2);

  // The next start shows the same home before the server has sent it.
  Get().Dispose();
  Get().Init();
  // This reference was taken before the restart, so the check also relies on Init filling the same
  // HubData object instead of making a new one.
  EXPECT_EQ(home.AthletePlayDict.at(5).PlayIndex, 1);
  EXPECT_EQ(home.InteractStateDict.at(734), 1);
  EXPECT_NEAR(home.InteractPosDict.at(434).x, 0.01f, 0.001f);

  // Athlete 5 is missing from the new list, so its place at the furniture has to go, too.
  Get().SaveAthlete({3});
  EXPECT_TRUE(home.AthletePlayDict.empty());
  Get().ResetHub();
  EXPECT_EQ(TakeRequests(2), (Requests{R"(home.athlete.layout.save {"AthleteLayoutList":[3]})",
                                       "home.reset.layout"}));
  // The two pushes caused two of these reloads, and the steps since then the other two.
  EXPECT_EQ(reloads, 4);
  EXPECT_EQ(home.AthleteLayout.size(), 1u);
  // The stored athletes must be gone as well, or the next start would bring back the home from
  // before the reset.
  EXPECT_FALSE(CPlayerPrefs::HasKey(PlayerKey{"hub_ath_layout"}));
}

TEST_F(HubManagerTest, HomeOfOlderVersionIsUploadedOnce) {
  // The older preferences have another form: an element type instead of an id, the name of the
  // furniture instead of its number, and a separate key for the dark mode.
  CPlayerPrefs::SetString(PlayerKey{"hub_playing_athlete_dic"},
                          R"({"7": {"AthleteId": 7, "PlayIndex": 0, "ElementType": 16}})");
  CPlayerPrefs::SetString(PlayerKey{"hub_element_pos_dic"},
                          R"({"Fridge": {"x": 1.5, "y": 0, "z": 2}})");
  CPlayerPrefs::SetInt(PlayerKey{"hub_dark_mode"}, 1);
  Get().Dispose();
  Get().Init();
  // The element type 16 has turned into the id 1634.
  EXPECT_EQ(Get().HubData->AthletePlayDict.at(7).InteractId, 1634);
  Push(Layout, R"({"athleteLayout": {"3": 1}})");
  // The server's home differs, but the game uploads its own instead of giving way. Fridge has
  // become 434 with x 150 instead of 1.5, the dark mode has become state 1 of 734, and the zeros
  // are left out.
  EXPECT_EQ(TakeRequests(1)[0],
            R"(home.save.all.layout {"AthleteLayoutList":[7],"stateMap":{"7":{"interactId":1634}},)"
            R"("InteractStateList":[{"id":734,"state":1}],)"
            R"("InteractUnitList":[{"id":434,"pos":{"x":150,"z":200}}]})");
  EXPECT_FALSE(CPlayerPrefs::HasKey(PlayerKey{"hub_dark_mode"}));
  // The same push is accepted this time, because the older home has already been uploaded.
  Push(Layout, R"({"athleteLayout": {"3": 1}})");
  EXPECT_TRUE(Get().HubData->AthleteLayout.contains(3));
}

constexpr const char* Furnished = R"({"athleteLayout": {"3": 1, "5": 1},
                                      "athletePlayMap": {"5": {"interactId": 334}},
                                      "InteractUnitStateMap": {"734": {"id": 734, "state": 1}}})";

// A server may keep the entry of an athlete that has left its furniture, or even the home.
TEST_F(HubManagerTest, KeepsHomeIfServerListsAthleteWithoutFurniture) {
  // The function changes the home in the game. The text is what the server sends afterwards, still
  // with an entry for athlete 5.
  const struct {
    std::function<void()> leave;
    const char* home;
  } cases[] = {{[] {
                  Get().HubData->AthletePlayDict.erase(5);
                  Get().SaveAthletePlay({.AthleteId = 5});
                },
                R"({"athleteLayout": {"3": 1, "5": 1}, "athletePlayMap": {"5": {}},
                    "InteractUnitStateMap": {"734": {"id": 734, "state": 1}}})"},
               {[] { Get().SaveAthlete({3}); },
                R"({"athleteLayout": {"3": 1}, "athletePlayMap": {"5": {"interactId": 334}},
                    "InteractUnitStateMap": {"734": {"id": 734, "state": 1}}})"}};
  for (const auto& [leave, home] : cases) {
    Push(Layout, Furnished);
    leave();
    // Only the reloads caused by the outdated entry matter, not those from preparing the case.
    reloads = 0;
    // The second push shows that the first one has not made the game's home differ from the
    // server's.
    for (int push = 0; push < 2; ++push) Push(Layout, home);
    EXPECT_EQ(reloads, 0) << home;
    EXPECT_TRUE(Get().HubData->AthletePlayDict.empty()) << home;
  }
}

TEST_F(HubManagerTest, RefusedChangesAreRolledBack) {
  Push(Layout, Furnished);
  const HubData& home = *Get().HubData;
  // Looks at three parts of the home, so that a rollback which restores only the athletes is
  // noticed.
  const auto isFurnished = [&] {
    return home.AthleteLayout.size() == 2 && home.AthletePlayDict.contains(5) &&
           home.InteractStateDict.contains(734);
  };
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"home.athlete.layout.save", [] { Get().SaveAthlete({3}); }},
      {"home.reset.layout", [] { Get().ResetHub(); }}};
  for (const auto& [event, change] : changes) {
    change();
    // A change takes effect at once, before the server has answered.
    EXPECT_FALSE(isFurnished()) << event;
    reloads = 0;
    // The refusal must bring back the whole former home with a single reload. The second case then
    // starts from this restored home.
    Refuse(event);
    EXPECT_TRUE(isFurnished()) << event;
    EXPECT_EQ(reloads, 1);
  }
}

// The server may have missed the last change, so the game repeats the change twice before it
// accepts the server's home.
TEST_F(HubManagerTest, HomeOfServerWinsAfterTwoRetries) {
  Push(Layout, Furnished);
  Get().SaveAthlete({3});
  // Both pushes still list two athletes, but the game keeps its single one and sends its home
  // again.
  for (int i = 0; i < 2; ++i) {
    Push(Layout, Furnished);
    EXPECT_EQ(Get().HubData->AthleteLayout.size(), 1u);
  }
  Push(Layout, Furnished);
  EXPECT_EQ(Get().HubData->AthleteLayout.size(), 2u);
  // A retry contains the whole home, not just the last change. It has no stateMap, because the
  // only athlete at a piece of furniture has left.
  const std::string again = R"(home.save.all.layout {"AthleteLayoutList":[3],)"
                            R"("InteractStateList":[{"id":734,"state":1}]})";
  EXPECT_EQ(TakeRequests(3),
            (Requests{R"(home.athlete.layout.save {"AthleteLayoutList":[3]})", again, again}));
}

// The game keeps every result until the server has received it. This includes results that are not
// records, because tasks count them, too.
TEST_F(HubManagerTest, ResultPersistsUntilServerHasIt) {
  const auto pushRecord = [](int score) {
    Push("game.home.game.sync", fmt::format(R"({{"gameRecord": {{"1": {}}}}})", score));
  };
  pushRecord(50);
  // The record is 50, so 20 is an ordinary result and 80 a new record. Both must be reported.
  for (const int score : {20, 80}) Get().RecordMiniGame(GameModel(1), score, score, true);
  EXPECT_EQ(Get().GetBestScore(GameModel(1)), 80);  // before the server has sent it
  const Requests reports = TakeRequests(2);
  Get().Dispose();
  Get().Init();
  pushRecord(80);  // the server has received this result
  core::Bus().Publish(core::EventStateReceived{});
  Get().RecordMiniGame(GameModel(1), 5, 5, true);
  const Requests later = TakeRequests(2);
  // The server's record of 80 has settled that result, so only the 20 is still open. It is sent
  // again unchanged, and the new result of 5 follows instead of the 80.
  EXPECT_EQ(later[0], reports[0]);
  EXPECT_NE(later[1], reports[1]);
}

TEST_F(HubManagerTest, DamagedPreferencesAreIgnored) {
  CPlayerPrefs::SetString(PlayerKey{"hub_ath_layout"}, "[3]");
  // This text stops in the middle of an object and cannot be parsed, but the start must still
  // succeed.
  CPlayerPrefs::SetString(PlayerKey{"hub_ath_play_dict"}, "{\"3\": ");
  Get().Dispose();
  Get().Init();
  EXPECT_EQ(Get().HubData->AthleteLayout.size(), 1u);
  EXPECT_TRUE(Get().HubData->AthletePlayDict.empty());
}

TEST_F(HubManagerTest, VisitedHomeIsNotSentToServer) {
  auto guest = std::make_shared<HubDataGuest>();
  guest->ModeType = HubModeType::GuestMode;
  guest->UnlockedInteract = {334, 934};
  guest->AthleteLayout = {4};
  guest->AthletePlayDict[4] = {4, 0, 334};
  HubSceneDataFetcherGuest visited(guest);
  EXPECT_TRUE(visited.InteractUnlocked(334));
  EXPECT_FALSE(visited.InteractUnlocked(934));  // the host's gifts
  visited.ClearInvalidData();                   // the athlete is unknown
  EXPECT_TRUE(guest->AthleteLayout.empty() && guest->AthletePlayDict.empty());

  HubSceneDataWriterUser(Get().HubData).RecordAthletePlayState(4);
  HubSceneDataWriterUser(Get().HubData).RecordInteractPos(334);  // has not moved
  // In the player's own home, athlete 4 uses nothing, so its entry is empty. The place 334 from
  // the visited home must not appear, and the furniture that has not moved causes no request.
  EXPECT_EQ(TakeRequests(1), Requests{R"(home.update.athlete.state {"stateMap":{"4":{}}})"});
}

TEST_F(HubManagerTest, LastOfTwoQuickRefreshesIsShown) {
  core::Open<VisitHomeListDialog>();
  auto& dialog = *core::FindOpen<VisitHomeListDialog>();
  dialog.ShowTab(1);
  dialog.OnRefresh();
  dialog.OnRefresh();
  Push("game.home.stranger.list", R"({"userList": [{"userID": "1"}, {"userID": "2"}]})");
  Push("game.home.stranger.list", R"({"userList": [{"userID": "3"}]})");
  // The second answer replaces the first instead of adding to it, so there is one entry and not
  // three.
  EXPECT_EQ(dialog.GetObject().GetComponentInChildren<engine::ListView>(true)->GetCount(), 1);
  core::Dialog<>::CloseAllDialogs();
}

}  // namespace
}  // namespace racer::home
