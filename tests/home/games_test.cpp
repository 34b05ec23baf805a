/*
 * Plays five small games by touch and checks their scores, rewards and saved records. Most tests
 * start with Begin, which opens a game's dialog, taps the start button and keeps the dialog and
 * its score panel for the later steps. They then watch the moving objects frame by frame, predict
 * where these will be, and tap at the right moment. Finish leaves the running game and compares
 * its score with the result dialog and with the record in HubManager.
 */
#include <cmath>

#include "core/dialog/common_msg_dialog.h"
#include "economy/resources/box_reward_item.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/resources_screens.h"
#include "engine/physics/rigid_body.h"
#include "engine/text/text.h"
#include "home/games/game_basketball_dialog.h"
#include "home/games/game_boxing_dialog.h"
#include "home/games/game_pick_board_dialog.h"
#include "home/games/game_treadmill_dialog.h"
#include "home/games/game_weight_lift_dialog.h"
#include "home/games/hub_game_base_panel.h"
#include "home/games/hub_game_complete_dialog.h"
#include "home/hub/hub_manager.h"
#include "net/push/receive_push.h"
#include "roster/model/soldier_run_base.h"
#include "support/served_player_test.h"

namespace racer::home {
namespace {

using core::FindOpen;
using engine::Vector3;

constexpr engine::Vector2 Middle{540, 900};

// Plays the games at home by touch, with the rules of the server.
class GamesTest : public test::ServedPlayerTest {
 protected:
  // Lets the opened dialog run for 1.2 seconds before it taps the start button. It sets dialog and
  // panel, so it has to run before panel is used. The returned reference is the same object as
  // dialog, which is gone after Finish.
  template <class TDialog>
  TDialog& Begin() {
    constexpr int FirstAthlete = 103;
    core::Open<TDialog>(GameAthlete{{}, FirstAthlete});
    dialog = FindOpen<TDialog>();
    panel = dialog->template GetComponentInChildren<HubGameBasePanel>();
    Play(1.2);
    TapOn(*dialog, "startBtn");
    EXPECT_TRUE(panel->GameStartFlag);
    return static_cast<TDialog&>(*dialog);
  }
  // Returns the local position of the first object of that name in the scene.
  static Vector3 GetPlace(std::string_view name) {
    // The name must exist in the scene, because the result of the search is used directly. The
    // position is relative to the object's parent.
    return engine::Scene::Instance().Find(name)->GetTransform().GetLocalPosition();
  }
  // Predicts the position of something that moves back and forth between -reach and reach.
  static float PredictPosition(float x, float speed, float reach, float seconds) {
    // Moves in a straight line first, then folds the part beyond an edge back inside. With x 1.1,
    // speed 0.5, 0.8 seconds and reach 1.2, the result 1.5 is too far and becomes 2.4 - 1.5 = 0.9.
    // The loop covers several turns. The reach must be above zero, or the sign of x would flip
    // forever.
    x += speed * seconds;
    while (std::abs(x) > reach) x = std::copysign(2 * reach, x) - x;
    return x;
  }
  std::string GetText(std::string_view name) const {
    return core::Dialog<>::FindNamed("HubGameCompleteDialog")
        ->GetObject()
        .Find(name)
        ->GetComponent<engine::Text>()
        ->GetText();
  }
  // Leaves the game, confirms that, and returns to the lobby from the result.
  void Finish(GameModel game, std::size_t kindsOfRewards) {
    Play(0.5);
    // Copied now, because confirming closes the dialog that contains the panel.
    const std::int32_t score = panel->GetScore();
    EXPECT_TRUE(core::Dialog<>::IsHomeCovered());
    TapOn(*dialog, "backBtn");
    TapOn(*FindOpen<core::CommonMsgDialog>(), "positiveBtn");
    ASSERT_TRUE(core::IsOpen<HubGameCompleteDialog>());
    // Nothing here resets this reference. It tests false because the dialog itself is gone.
    EXPECT_FALSE(dialog);
    // Holds only if the player has no higher record in this game from before.
    EXPECT_EQ(GetText("bestRecord"), std::to_string(score));
    Play(3);
    auto& result = *FindOpen<HubGameCompleteDialog>();
    EXPECT_EQ(result.GetComponentsInChildren<economy::BoxRewardItem>().size(), kindsOfRewards);
    TapOn(result, "continueBtn");
    EXPECT_FALSE(core::Dialog<>::IsHomeCovered());
    EXPECT_FALSE(core::IsOpen<HubGameCompleteDialog>());
    const HubManager& hub = core::Context::Services<HubManager>();
    EXPECT_EQ(hub.MiniGameRecord.at(static_cast<int>(game)), score);
  }

  // Begin sets both. A test that opens its dialog without Begin sets only this one and can use
  // neither panel nor Finish.
  engine::Ref<core::Dialog<>> dialog;
  engine::Ref<HubGameBasePanel> panel;
};

TEST_F(GamesTest, TreadmillCountsTapsInItsZones) {
  const std::int64_t milk = economy::ResHandler::GetResCnt(core::ResType::Milk);
  Begin<GameTreadmillDialog>();
  const auto find = [&](const char* name) { return dialog->GetObject().Find(name)->GetRect(); };
  const auto *const arrow = find("arrow"), *const green = find("greenBg");
  // The arrow has to be within 30 units of the zone's position on either side. Both positions are
  // read anew each time, because the zone moves, too.
  const auto isOnGreen = [&] {
    return std::abs(arrow->GetLocalPosition().x - green->GetLocalPosition().x) < 30;
  };
  for (int hit = 1; hit <= 6; ++hit) {
    ASSERT_TRUE(PlayUntil(isOnGreen));
    const float before = green->GetLocalPosition().x;
    // Odd hits tap the arrow itself and even hits the middle of the screen, so both places have to
    // count.
    Tap(hit % 2 == 0 ? Middle : GetCenter(arrow->GetObject()));
    EXPECT_EQ(panel->GetScore(), 20 * hit);
    // The zone jumps away after a hit, so the next wait lasts until the arrow has reached the new
    // place.
    EXPECT_GT(std::abs(green->GetLocalPosition().x - before), 200);
  }
  // A tap this far out must not add points, so the score stays at 6 * 20 = 120.
  ASSERT_TRUE(PlayUntil([&] { return std::abs(arrow->GetLocalPosition().x) > 440; }));
  Tap(Middle);
  Play(1.1);
  EXPECT_EQ(panel->GetScore(), 120);
  // The server has rewarded the first 100 points.
  EXPECT_EQ(economy::ResHandler::GetResCnt(core::ResType::Milk), milk + 8);
  Finish(GameModel::GameTreadmill, 1);
  // A reward that arrives after the game is still shown.
  net::ReceivePush("game.item.change",
                   R"({"changes": [{"itemId": 102, "itemCnt": 1}], "rewardType": 25})");
  EXPECT_TRUE(core::IsOpen<economy::ResDetailDialog>());
}

TEST_F(GamesTest, AthleteTakesBarbellAlthoughRewardHidesGame) {
  // Begin is not used, because the game need not be started here. The dialog is hidden only 0.1
  // seconds after it has opened and is shown again a second later.
  core::Open<GameWeightLiftDialog>(GameAthlete{{}, 103});
  dialog = FindOpen<GameWeightLiftDialog>();
  Play(0.1);
  dialog->InactiveDialog();
  Play(1);
  dialog->ActiveDialog();
  Play(1);
  const engine::Ref athlete = engine::Scene::Instance()
                                  .Find("animalContent")
                                  ->GetComponentInChildren<roster::SoldierRunBase>();
  const auto& held = athlete->barbell->GetChildren();
  EXPECT_TRUE(!held.empty() && held.back()->IsActive());
}

TEST_F(GamesTest, BarbellIsLiftedWhileButtonIsHeld) {
  Begin<GameWeightLiftDialog>();
  const auto* const arrow = dialog->GetObject().Find("arrow")->GetRect();
  const engine::Vector2 button = GetCenter(*dialog->GetObject().Find("longClickButton"));
  // Holds the button until the arrow has reached the height, then lets go. The checks expect 30
  // points for a release at 0, 15 more at 80, and none at 200.
  const auto lift = [&](float height) {
    Play(1.2);
    Press(button);
    EXPECT_TRUE(PlayUntil([&] { return arrow->GetLocalPosition().y >= height; }));
    Release(button);
  };
  lift(0);
  EXPECT_EQ(panel->GetScore(), 30);
  lift(80);
  EXPECT_EQ(panel->GetScore(), 45);
  lift(200);
  EXPECT_EQ(panel->GetScore(), 45);
  // The button is also released if the finger is lifted while the game asks whether to leave.
  Play(1.2);
  Press(button);
  Play(0.6);
  core::Dialog<>::ProcessEscapeRequest();
  Release(button);
  Play(0.5);
  TapOn(*FindOpen<core::CommonMsgDialog>(), "negativeBtn");
  Play(1);
  // If the game still took the button for held, the arrow would go on moving. Equal heights 0.3
  // seconds apart show that it rests.
  const float rest = arrow->GetLocalPosition().y;
  Play(0.3);
  EXPECT_EQ(arrow->GetLocalPosition().y, rest);
  Finish(GameModel::GameWeightLift, 0);
}

TEST_F(GamesTest, EachHitMakesBasketballFaster) {
  Begin<GameBasketballDialog>();
  constexpr float FlightTime = 0.81f, Edge = 1.2f;
  float speed = 0;
  std::vector<float> speeds;
  // Plays one frame and takes the speed from the distance: 0.0125 in 1/60 second is a speed of
  // 0.75. Then it asks whether the object will be within 0.03 of the center after FlightTime. The
  // speed stays available for the checks below.
  const auto isAhead = [&] {
    const float before = GetPlace("basketball").x;
    Play(0.01);
    const float x = GetPlace("basketball").x;
    speed = (x - before) * 60;
    return std::abs(PredictPosition(x, speed, Edge, FlightTime)) < 0.03f;
  };
  for (int basket = 1; basket <= 5; ++basket) {
    ASSERT_TRUE(PlayUntil(isAhead));
    // Rounded to two decimals, because the list below is compared exactly.
    speeds.push_back(std::round(std::abs(speed) * 100) / 100);
    Tap(Middle);
    Tap(Middle);  // there is no second ball yet
    Play(1.6);
    EXPECT_GE(panel->GetScore(), 20 * basket);
  }
  EXPECT_EQ(speeds, (std::vector<float>{0.5f, 0.75f, 1, 1.25f, 1.5f}));
  // After a shot that misses the hoop, the basketball is slow again.
  const std::int32_t score = panel->GetScore();
  // The center is the wrong place for a tap. Even at a speed of 1.5, the object moves on by 1.5 *
  // 0.81 = 1.215 during the flight and ends up near its edge.
  ASSERT_TRUE(PlayUntil([&] { return std::abs(GetPlace("basketball").x) < 0.1f; }));
  Tap(Middle);
  Play(2.2);
  EXPECT_EQ(panel->GetScore(), score);
  // Called only to measure the speed again, so its answer is ignored.
  isAhead();
  EXPECT_NEAR(std::abs(speed), 0.5f, 0.01f);
  Finish(GameModel::GameBasketball, 1);
}

TEST_F(GamesTest, SandbagSwingsBackAndHitsIdleAthlete) {
  Begin<GameBoxingDialog>();
  const auto getX = [] { return GetPlace("sandBag").x; };
  // Returns the points gained within half a second, or 0. The result of PlayUntil is ignored,
  // because a punch without points is a valid outcome.
  const auto punch = [&] {
    const std::int32_t before = panel->GetScore();
    Tap(Middle);
    Tap(Middle);  // only one punch at a time
    PlayUntil([&] { return panel->GetScore() > before; }, 0.5);
    return panel->GetScore() - before;
  };
  // The fist needs a moment to reach the bag.
  const auto isBack = [&] {
    const float before = getX();
    Play(0.01);
    // Looks a quarter of a second ahead. At x 0.1 and a move of -0.03 per frame, this gives 0.1 -
    // 0.03 * 15 = -0.35, which is beyond -0.3.
    return getX() + (getX() - before) * 60 * 0.25f < -0.3f;
  };
  Play(0.5);
  EXPECT_EQ(punch(), 20);
  for (int i = 0; i < 3; ++i) {
    // The bag has to be on the positive side first, so that isBack judges its return.
    ASSERT_TRUE(PlayUntil([&] { return getX() > 0; }, 1));
    ASSERT_TRUE(PlayUntil(isBack, 3));
    EXPECT_GT(punch(), 0);
  }
  // The last swing is not punched. It hits the athlete, who cannot punch for a while.
  ASSERT_TRUE(PlayUntil([&] { return getX() > 0; }, 1));
  ASSERT_TRUE(PlayUntil([&] { return getX() < -0.25f; }, 3));
  Play(0.1);
  EXPECT_EQ(punch(), 0);
  Play(6);
  EXPECT_EQ(punch(), 20);
  // The comparison serves as the number of reward kinds: 1 from 100 points on, otherwise 0.
  Finish(GameModel::GameBoxing, panel->GetScore() >= 100);
}

TEST_F(GamesTest, JumpsClimbAnEndlessTower) {
  Begin<GamePickBoardDialog>();
  constexpr float FlightTime = 0.65f, Storey = 2.3f;
  const engine::SceneObject& tower = *engine::Scene::Instance().Find("PickBoardScene(Clone)");
  // Storeys are 2.3 apart, so the window from 1 to 3 fits the next board but not the one after it,
  // which is about 4.6 higher.
  const auto findBoard = [&](float above) {
    const auto& parts = tower.GetChildren();
    return *std::ranges::find_if(parts, [&](const engine::SceneObject* part) {
      const float height = part->GetTransform().GetLocalPosition().y - above;
      return part->GetName() == "board(Clone)" && height > 1 && height < 3;
    });
  };
  const float start = GetPlace("sceneCamera").y;
  for (int jump = 1; jump <= 12; ++jump) {
    const Vector3 athlete = GetPlace("animalContent");
    const engine::Transform& board = findBoard(athlete.y)->GetTransform();
    ASSERT_TRUE(PlayUntil([&] {
      const float before = board.GetLocalPosition().x;
      Play(0.01);
      const float x = board.GetLocalPosition().x;
      const float own = GetPlace("animalContent").x;
      const float speed = (x - before) * 60;  // a board's speed equals its reach
      return std::abs(PredictPosition(x, speed, std::abs(speed), FlightTime) - own) < 0.1f;
    }));
    Tap(Middle);
    // Longer than the flight of 0.65 seconds, so the athlete has landed before the next board is
    // looked up.
    Play(0.8);
  }
  EXPECT_NEAR(GetPlace("sceneCamera").y, start + 12 * Storey, 0.1f);
  Finish(GameModel::GamePickBoard, 1);
}

// Slow frames end a jump below the next board.
TEST_F(GamesTest, TowersViewFollowsTheAthleteAtAnyFrameRate) {
  constexpr double Frame = 0.15;
  Begin<GamePickBoardDialog>();
  const auto getDistance = [] { return GetPlace("sceneCamera").y - GetPlace("animalContent").y; };
  const float start = getDistance();
  int misses = 0;
  for (int jump = 1; jump <= 20; ++jump) {
    const int before = panel->GetScore();
    Tap(Middle);
    // Three seconds take about twenty frames of this length. RunFrame is called directly to choose
    // the length.
    for (double left = 3; left > 0; left -= Frame) running->RunFrame(Frame);
    misses += panel->GetScore() == before;
    ASSERT_NEAR(getDistance(), start, 0.1f) << "after jump " << jump;
  }
  // Without a missed jump, the test would not have covered the case it is for.
  EXPECT_GT(misses, 0);
}

}  // namespace
}  // namespace racer::home
