/*
 * Drives the race HUD the way a player and a server would, and checks what is shown and what is
 * sent. Touches go in at fixed points on the canvas, and the resulting messages are read from the
 * input log, which is emptied by reading. Server data goes in through `units` and ApplyFrame, or
 * as events for things such as the start, a reconnection or the end of the whistle. Most tests
 * begin with ShowRunning, which brings the HUD past its opening; those about the countdown, the
 * first guides or single views call ShowHud themselves.
 */
#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "progression/guide/guide_manager.h"
#include "progression/guide/guide_util.h"
#include "race/hud/athlete_badge_game_view.h"
#include "race/hud/athlete_item_view.h"
#include "race/hud/match_stats.h"
#include "race/hud/progress_markers.h"
#include "race/hud_race.h"
#include "race/room/battle_events.h"

namespace racer::race {
namespace {

using namespace engine;
using core::AppEventType;

class HudTest : public HudRace {
 protected:
  // Points on the canvas, from its lower left corner.
  static constexpr Vector2 Whistle{726, 220}, Track{540, 1000}, Rocket{980, 456}, Drink{980, 278};

  // Starts the race at frame 131 and gives the opening animations a second to end. The inputs sent
  // until then are thrown away, so a test sees only those that it causes itself.
  void ShowRunning(int ownAthletes = 1) {
    ShowHud(ownAthletes);
    run->Reach(131, GameCoreState::Running);
    Begin();
    Run(1);
    TakeInputs();
  }
  // The player's inputs, without the connection's round-trip checks.
  std::vector<std::string> TakeInputs() {
    std::vector<std::string> inputs = TakeSent();
    std::erase_if(inputs, [](const std::string& input) { return input.starts_with("check.rtt"); });
    return inputs;
  }
  // Runs a frame with a touch, and updates the controls as the frame engine does.
  void Touch(int finger, TouchPhase phase, Vector2 point) {
    Input::FeedTouch(finger, phase, point);
    // The frame has no length, but it delivers the touch to the widgets before the controls are
    // updated below.
    Run(0);
    Part<PlayerOperateView>().OnUpdateOperate();
  }
  void TapWith(int finger, Vector2 point) {
    Touch(finger, TouchPhase::Began, point);
    Touch(finger, TouchPhase::Ended, point);
  }
  // Adds an item to athlete 1 in `units`; the HUD learns of it with the next ApplyFrame. The
  // returned state stays in place when more items are added, so a test can change it later, but
  // not after the item map has been cleared.
  response::ItemState& GiveItem(int id, int count) {
    response::ItemStateEntry& entry = *Unit(1).add_itemmap();
    entry.mutable_value()->set_id(id);
    entry.mutable_value()->set_count(count);
    return *entry.mutable_value();
  }
};

TEST_F(HudTest, ShowsCountdown) {
  struct {
    // The image appears from 1 on and stays for -1, while the word "go" belongs to 0 alone.
    int viewData;
    bool isShown, isGo;
  } const steps[] = {{2, false, false}, {1, true, false}, {0, true, true}, {-1, true, false}};
  ShowHud();
  for (const auto& step : steps) {
    core::Reg::EventDispatcher().DispatchEvent(AppEventType::Start_Run_Count_Down, step.viewData);
    EXPECT_EQ(Object("countDownImg").IsActiveInHierarchy(), step.isShown) << step.viewData;
    EXPECT_EQ(Object("goSprite").IsActiveInHierarchy(), step.isGo) << step.viewData;
  }
  // The words appear at one and a half times their size, which must fit the screen.
  for (const engine::Language& language : engine::GetLanguages()) {
    engine::Localisation::Instance().SetLanguage(language.code);
    for (const auto& [viewData, word] : {std::pair(1, "readySprite"), {0, "goSprite"}}) {
      core::Reg::EventDispatcher().DispatchEvent(AppEventType::Start_Run_Count_Down, viewData);
      const TextLine& line = Object(word).GetComponent<Text>()->GetLayout().GetLines().front();
      EXPECT_TRUE(!line.isCut && line.width * 1.6f < Canvas::ReferenceSize.x) << language.name;
    }
  }
  // The language is a global setting, so it is put back for the tests that follow.
  engine::Localisation::Instance().SetLanguage("en");
  Begin();
  EXPECT_FALSE(Object("countDownImg").IsActive());
  EXPECT_FALSE(Object("prepareUI").IsActive());
}

// The drum roll depends only on the frame, however much of the presentation the player has seen.
TEST_F(HudTest, DrumRollStartsBeforeCountdown) {
  ShowHud();
  // No time passes between these frames and the race has not begun, so nothing but the frame
  // number can start the sound. It is silent at 73 and sounds at 74.
  for (const auto& [frame, isRolling] : {std::pair(61, false), {73, false}, {74, true}}) {
    ApplyFrame(frame);
    EXPECT_EQ(Object("drumRoll").IsActive(), isRolling) << frame;
  }
}

TEST_F(HudTest, ShowsViewsOfTheRoomUntilAthleteFinishes) {
  // ShowHud keeps a rule that is already set. This one lists only the rank, so the button for
  // quitting must stay hidden.
  rule = std::make_shared<RoomRule>(RoomRule{{"Rank_TopRight"}, {}});
  ShowHud();
  const float before = Object("topContentTrans").GetRect()->GetAnchoredPosition().y;
  Begin();
  Run(0.3);
  Begin();  // the event may come twice
  Run(0.3);
  // The bar has moved by 200 once. A second start event that repeated the movement would end up
  // somewhere else.
  EXPECT_FLOAT_EQ(Object("topContentTrans").GetRect()->GetAnchoredPosition().y, before - 200);
  EXPECT_TRUE(Object("rank").IsActiveInHierarchy());
  EXPECT_FALSE(Object("quit").IsActiveInHierarchy());

  Unit(1).set_rank(3);
  ApplyFrame(140);
  EXPECT_EQ(TextOf("playerRankText") + TextOf("totalRankText"), "3/8");

  Finish(5);  // a rival finishes first: only the progress bar disappears
  Run(0.3);
  EXPECT_FLOAT_EQ(Object("topContentTrans").GetRect()->GetAnchoredPosition().y, before);
  EXPECT_TRUE(Object("rank").IsActiveInHierarchy());
  // The finish of the player's own athlete removes the room's views, unlike that of the rival
  // above. The whole canvas is gone after the event that all have finished.
  Finish(1);
  EXPECT_FALSE(Object("rank").IsActiveInHierarchy());
  core::Bus().Publish(core::EventAthleteAllReachFinish{});
  EXPECT_FALSE(Object("matchUICanvas").IsActive());
}

// The clock counts tenths of a second from frame 130. Frame 131 is therefore 0.1 s, and 1234
// frames are 123.4 s, or 2 minutes and 3.4 seconds. It halts in the End state, though frame 1430
// alone would give 2'10''00.
TEST_F(HudTest, ClockCountsServerFrames) {
  ShowRunning();
  EXPECT_EQ(TextOf("runningTimeText"), "0'00''10");
  run->Reach(130 + 1234, GameCoreState::Running);
  Run(1);
  EXPECT_EQ(TextOf("runningTimeText"), "2'03''40");
  run->Reach(130 + 1300, GameCoreState::End);
  Run(1);
  EXPECT_EQ(TextOf("runningTimeText"), "2'03''40");
}

TEST_F(HudTest, ProgressMarkersNeverMoveBack) {
  ShowRunning();
  auto& markers = Part<RunCampDragonTipContentMag>();
  markers.ItemCreate(200);
  const auto own = markers.GetObject().GetChildren().back();  // on top of the others
  // The 200 units of the track are spread over x from -350 to 350, so 100 lies at 0. A distance of
  // 60 would lie at -140, but the marker stays at 0 because it never goes back.
  const struct { float distance, x; } steps[] = {{0, -350}, {100, 0}, {60, 0}, {200, 350}};
  for (const auto& step : steps) {
    // Unit 99 has no marker. Its distance must be passed over without disturbing the others.
    markers.UpdateItemsAbsPos({{1, step.distance}, {99, 10}});
    Run(2);
    EXPECT_NEAR(own->GetTransform().GetLocalPosition().x, step.x, 0.1) << step.distance;
  }
}

// The player has several athletes in the race, as in the arena.
TEST_F(HudTest, CardAndMarkerShowFollowedAthlete) {
  GameCoreManager& core = GameCoreManager::Instance();
  // Set in advance because ShowHud only adds to this set. Units 2 and 3 thus stay in the
  // competition beside the ones it inserts.
  core.AthleteData.CompetitionUnits = {1, 2, 3};
  ShowRunning(3);
  auto& markers = Part<RunCampDragonTipContentMag>();
  markers.ItemCreate(200);
  const auto getNumber = [&] {
    // The followed athlete's marker is drawn last, on top, so the last child must change with the
    // tracked unit.
    return markers.GetObject().GetChildren().back()->Find("numberText")->GetComponent<Text>();
  };
  // The second value is the end of the icon's name, the model id that ShowHud gave to the unit.
  for (const auto& [unit, head] : {std::pair(1, "2102"), {3, "2502"}, {2, "1402"}}) {
    core.SetTrackedUnit(unit);
    EXPECT_EQ(getNumber()->GetText(), std::to_string(unit));
    const SceneObject& card = *Object("athleteStateView").GetChildren().front();
    EXPECT_EQ(card.GetTransform().GetLocalScale().x, 1);
    EXPECT_TRUE(card.Find("animalIcon")->GetComponent<Icon>()->GetIcon().ends_with(head));
  }
}

TEST_F(HudTest, WhistleIsHeldByOneFinger) {
  ShowRunning();
  AthleteCoreData& athletes = GameCoreManager::Instance().AthleteData;
  // Unit 0 shares the data of unit 1. It checks that an id of 0 counts as a real athlete and not
  // as none.
  athletes.Units[0] = athletes.Units.at(1);
  for (const int unit : {1, 0}) {
    athletes.TrackedUnit = unit;
    const std::string input = fmt::format("manual.speed.up 0 {} ", unit);
    Touch(0, TouchPhase::Began, Whistle);
    // The second finger neither repeats the press nor ends it. Just one 1 is sent, and the 0
    // follows when the first finger lifts.
    Touch(1, TouchPhase::Began, Whistle);
    Touch(1, TouchPhase::Ended, Whistle);
    EXPECT_EQ(TakeInputs(), std::vector<std::string>{input + "1"});
    Touch(0, TouchPhase::Ended, Whistle);
    EXPECT_EQ(TakeInputs(), std::vector<std::string>{input + "0"});
  }
}

// The player may press or release the whistle while the connection is down.
TEST_F(HudTest, ReconnectResendsWhistleState) {
  ShowRunning();
  const auto reconnect = [this] {
    // Drops the message of the press itself, so the result holds only what the reconnection sends.
    TakeInputs();
    core::Bus().Publish(EventRoomConnected{});
    return TakeInputs();
  };
  // The state is sent even when the whistle is not held. Otherwise a release during the
  // interruption would leave the server believing that it is.
  EXPECT_EQ(reconnect(), std::vector<std::string>{"manual.speed.up 0 1 0"});
  Touch(0, TouchPhase::Began, Whistle);
  EXPECT_EQ(reconnect(), std::vector<std::string>{"manual.speed.up 0 1 1"});
  Touch(0, TouchPhase::Ended, Whistle);
}

TEST_F(HudTest, CardExpandsWhileWhistleIsHeld) {
  ShowRunning();
  // Gives the world x of a part's left edge for side 0 and of its right edge for side 1, so parts
  // with different parents can be compared.
  const auto getEdge = [&](const char* part, float side) {
    const RectTransform& rect = *Object(part).GetRect();
    return rect.ToWorld({rect.GetLocalRect().x + side * rect.GetWidth(), 0, 0}).x;
  };
  const float before = getEdge("statsInfo", 1);
  Touch(0, TouchPhase::Began, Whistle);
  Run(0.5);
  EXPECT_GT(getEdge("statsInfo", 1), before);
  // The wider card must still end to the left of the whistle's halo.
  EXPECT_LT(getEdge("statsInfo", 1), getEdge("halo", 0));
  Touch(0, TouchPhase::Ended, Whistle);
}

TEST_F(HudTest, ServerOrChangeOfAthleteEndsWhistle) {
  ShowRunning(2);
  Touch(0, TouchPhase::Began, Whistle);
  // The server has ended the run-up itself, so lifting the finger afterwards sends nothing more.
  // Only the initial press is in the log.
  Begin(AppEventType::Manual_Speed_Finish);
  Touch(0, TouchPhase::Ended, Whistle);
  EXPECT_EQ(TakeInputs(), std::vector<std::string>{"manual.speed.up 0 1 1"});

  Touch(0, TouchPhase::Began, Whistle);
  GameCoreManager::Instance().AthleteData.TrackedUnit = 2;
  // The release is sent at the change and still names unit 1, although unit 2 is tracked by now.
  // Otherwise athlete 1 would keep sprinting. Lifting the finger then adds no second release.
  core::Bus().Publish(core::EventChangeFollow{2});
  Touch(0, TouchPhase::Ended, Whistle);
  EXPECT_EQ(TakeInputs(),
            (std::vector<std::string>{"manual.speed.up 0 1 1", "manual.speed.up 0 1 0"}));

  // Outside the Running state the whistle sends nothing at all.
  run->Reach(200, GameCoreState::Ready);
  TapWith(0, Whistle);
  EXPECT_EQ(TakeInputs(), std::vector<std::string>());
}

TEST_F(HudTest, WhistleShowsThatAthleteRecovers) {
  ShowRunning(2);
  response::FrameState frame;
  response::UnitStateEntry& own = *frame.add_unitstatemap();
  own.set_key(1);
  response::ProgressState& stamina = *own.mutable_value()->mutable_hpprogressstate();
  stamina.set_progressmaxvalue(100);
  run->Apply(frame);
  // Feeds one stamina value to the controls, with an arrow of -1 while the whistle is working. It
  // also checks that of the two labels, one for recovering and one for holding, exactly one is
  // shown.
  const auto isRecoveringAt = [&](int value, bool isWorking = false) {
    stamina.set_progressvalue(value);
    stamina.set_arrowtype(isWorking ? -1 : 0);
    Part<PlayerOperateView>().FixedUpdateOperate();
    EXPECT_NE(Object("breathe").IsActive(), Object("hold").IsActive());
    return Object("breathe").IsActive();
  };
  const auto runOut = [&] {
    EXPECT_FALSE(isRecoveringAt(100));
    Touch(0, TouchPhase::Began, Whistle);
    // Stamina falls from 99 to 0 in steps of 3. Low values alone must not count as recovering
    // while the whistle still works.
    for (int value = 99; value >= 0; value -= 3) EXPECT_FALSE(isRecoveringAt(value, true));
    Begin(AppEventType::Manual_Speed_Finish);
    Touch(0, TouchPhase::Ended, Whistle);
  };
  // Servers differ in how much stamina the whistle needs. The game learns it while the player holds
  // the whistle.
  for (const int needed : {30, 10, 50}) {
    runOut();
    Touch(0, TouchPhase::Began, Whistle);
    // Holding while the stamina climbs, and then seeing it fall, reveals the limit. For 30 the
    // values go 1 to 30 and then 29, so 30 was enough to start.
    for (int value = 1; value <= needed; ++value) isRecoveringAt(value);
    EXPECT_FALSE(isRecoveringAt(needed - 1, true));
    runOut();
    // After the next exhaustion the learned limit is applied: with 30 needed, 15 fills the
    // recovery bar to 0.5, 29 is still too little and 30 is enough. The order 30, 10, 50 makes the
    // limit go down as well as up.
    EXPECT_TRUE(isRecoveringAt(needed / 2));
    EXPECT_FLOAT_EQ(Object("recovery").GetRect()->GetAnchorMax().y, 0.5f);
    EXPECT_TRUE(isRecoveringAt(needed - 1));
    EXPECT_FALSE(isRecoveringAt(needed));
  }
  // The stamina of another athlete has not fallen, even if it is lower.
  runOut();
  EXPECT_TRUE(isRecoveringAt(25));
  GameCoreManager::Instance().AthleteData.TrackedUnit = 2;
  core::Bus().Publish(core::EventChangeFollow{2});
  own.set_key(2);
  Touch(0, TouchPhase::Began, Whistle);
  EXPECT_TRUE(isRecoveringAt(10));
  Touch(0, TouchPhase::Ended, Whistle);
  // The limit is still 50. If the step from 25 to the other athlete's 10 had been taken for a
  // fall, a lower limit would have been learned and 45 would count as enough.
  EXPECT_TRUE(isRecoveringAt(45));
}

TEST_F(HudTest, TapsAttackWhileTheWhistleIsHeld) {
  ShowRunning();
  Touch(0, TouchPhase::Began, Whistle);
  TakeInputs();
  // A different finger may attack without letting go of the whistle: no release is sent until the
  // first finger lifts.
  TapWith(1, Track);
  EXPECT_EQ(TakeInputs(), std::vector<std::string>{"input.operate 0 1"});
  Touch(0, TouchPhase::Ended, Whistle);
  EXPECT_EQ(TakeInputs(), std::vector<std::string>{"manual.speed.up 0 1 0"});
}

TEST_F(HudTest, TapAttacksIfAllowedAndNotOnButton) {
  const std::vector<std::string> attack{"input.operate 0 1"}, nothing;
  ShowRunning();
  AthleteUnitData& athlete = *GameCoreManager::Instance().AthleteData.Units.at(1).Data;
  athlete.ManualAttack = false;
  TapWith(0, Track);
  EXPECT_EQ(TakeInputs(), nothing);
  athlete.ManualAttack = true;
  TapWith(0, Drink);  // the button consumes the tap
  EXPECT_EQ(TakeInputs(), nothing);
  // Closes any dialog that the button has opened, so the next tap reaches the track.
  core::Dialog<>::CloseAllDialogs();
  TapWith(0, Track);
  EXPECT_EQ(TakeInputs(), attack);
  // After the finish the same tap is ignored. OnRunResumed below turns the controls on again, for
  // attacks as well as for the whistle, whose tap gives two messages, press and release.
  Finish(1);
  TapWith(0, Track);
  EXPECT_EQ(TakeInputs(), nothing);

  // The server lets the athlete run on after the finish.
  Part<PlayerOperateView>().OnRunResumed(GameCoreManager::Instance().AthleteData.GetFullData(1));
  Run(1);
  TapWith(0, Track);
  EXPECT_EQ(TakeInputs(), attack);
  TapWith(0, Whistle);
  EXPECT_EQ(TakeInputs().size(), 2u);
}

TEST_F(HudTest, ItemsAreUsedOrBought) {
  // Both users must be in the room before it is initialised by ShowRunning. User 7 is the player,
  // and user 8 serves to show that other people's purchases don't matter.
  for (const char* user : {"7", "8"}) room.add_userinfomap()->set_key(user);
  const auto giveGems = [](const char* user, int count) {
    response::InsideBuyChange change;
    change.set_buyuserid(user);
    response::Int64Entry& gems = *change.add_basicbalance();
    gems.set_key(901);
    gems.set_value(count);
    BattleRoomManager::Instance().ResourceChange(change);
  };
  ShowRunning();
  giveGems("7", 4);
  SceneObject& bar = Object("athleteItemView");
  SceneObject &rocket = *bar.GetChildren().at(0), &drink = *bar.GetChildren().at(1);
  const auto textOf = [](SceneObject& item, const char* part) {
    return item.Find(part)->GetComponentInChildren<Text>(true);
  };
  response::ItemState& rocketState = GiveItem(122, 150);
  rocketState.set_itemallcd(100);
  GiveItem(222, 0);
  ApplyFrame(140);
  Run(0.2);
  // Counts are cut at 99+, and an item in stock shows no price. The drink with a count of 0 does
  // the opposite.
  EXPECT_EQ(textOf(rocket, "countRoot")->GetText(), "99+");
  EXPECT_FALSE(rocket.Find("price")->IsActive());
  EXPECT_EQ(textOf(drink, "price")->GetText(), "5");
  EXPECT_FALSE(drink.Find("countRoot")->IsActive());

  TapWith(0, Rocket);
  EXPECT_EQ(TakeInputs(), std::vector<std::string>{"item.release.v2 122 1"});
  // The remaining 25 of 100 cover a quarter of the button. At 0 the cover is hidden altogether.
  rocketState.set_itemcd(25);
  ApplyFrame(141);
  Run(0.2);
  EXPECT_FLOAT_EQ(rocket.Find("rest")->GetRect()->GetAnchorMax().y, 0.25f);
  rocketState.set_itemcd(0);
  ApplyFrame(142);
  Run(0.2);
  EXPECT_FALSE(rocket.Find("rest")->IsActive());

  Run(1);
  TapWith(0, Drink);
  // With 4 gems and a price of 5 nothing is sent; a dialog tells the player instead.
  EXPECT_EQ(TakeInputs(), std::vector<std::string>());
  EXPECT_TRUE(core::Dialog<>::CheckDialogShowing("TipsDialog"));
  core::Dialog<>::CloseAllDialogs();
  // The colour of the price tells whether the player can pay. It must not react to user 8 getting
  // gems, only to the player's own balance.
  const Color tooExpensive = textOf(drink, "price")->GetColor();
  giveGems("8", 5);
  EXPECT_EQ(textOf(drink, "price")->GetColor(), tooExpensive);
  giveGems("7", 5);
  EXPECT_NE(textOf(drink, "price")->GetColor(), tooExpensive);
  Run(1);
  TapWith(0, Drink);
  // Buying uses the same message as using an item that is in stock.
  EXPECT_EQ(TakeInputs(), std::vector<std::string>{"item.release.v2 222 1"});
}

// Some servers list an item only when it has changed, others until it is used up.
TEST_F(HudTest, UnlistedItemIsGoneOnlyAfterLastUse) {
  ShowRunning();
  const SceneObject& price = *Object("athleteItemView").GetChildren().at(0)->Find("price");
  int frame = 140;
  const auto apply = [&](int count) {
    // Clearing first means that item 122 is listed once or, for a count of 0, not at all.
    Unit(1).clear_itemmap();
    if (count > 0) GiveItem(122, count);
    ApplyFrame(++frame);
  };
  // The item disappears from the list although none was used, so it must be taken as unchanged and
  // no price may appear.
  apply(2), apply(0);
  EXPECT_FALSE(price.IsActive());
  for (const int left : {1, 0}) {
    Run(1);
    TapWith(0, Rocket);
    EXPECT_EQ(TakeInputs(), std::vector<std::string>{"item.release.v2 122 1"});
    // The first of the two frames still has the old count, as if the server had not handled the
    // use yet. With 1 left the item stays; when the last is used and the item goes unlisted, the
    // price appears.
    apply(left + 1), apply(left);
    EXPECT_EQ(price.IsActive(), left == 0);
  }
}

// The guides of a player who has finished none. Records those that are shown.
struct Guides : progression::GuideManager {
  bool IsFinished(net::GuidePipelineType) const override { return false; }
  bool IsConditionMet(net::GuidePipelineType, int) const override { return true; }
  // Records the guide and drops the callback, which this test doesn't need.
  bool Trigger(net::GuidePipelineType type, int step, std::function<void()>) override {
    shown.emplace_back(static_cast<int>(type), step);
    return true;
  }
  std::vector<std::pair<int, int>> shown;
};

TEST_F(HudTest, GuidesIntroduceWhistleThenRocket) {
  const auto guides = std::make_shared<Guides>();
  core::ServiceContainer& services = core::Context::GetPlayerCtx()->GetContainer();
  // The service is exchanged before ShowHud, so that the HUD finds the recording guides from the
  // beginning.
  services.Unregister<progression::GuideManager>();
  services.Register<progression::GuideManager>(guides);
  ShowHud();
  Begin();
  Run(0.5);
  // The start event comes a second time while the guides are pending. The list below has each
  // guide once, so the repetition must not schedule them again.
  Begin();
  SceneObject &whistle = *Object("operateView").Find("content"),
              &state = Object("athleteStateView"),
              &rocket = *Object("athleteItemView").GetChildren().at(0);
  EXPECT_FALSE(whistle.IsActive() || state.IsActive() || rocket.IsActive());
  // Now 2.6 s have passed since the first start event, and the whistle and the athlete's card are
  // visible. The rocket follows by 4.2 s, so the two introductions don't overlap.
  Run(2.1);
  EXPECT_TRUE(whistle.IsActive() && state.IsActive());
  EXPECT_FALSE(rocket.IsActive());
  Run(1.6);
  EXPECT_TRUE(rocket.IsActive());
  EXPECT_EQ(guides->shown, (std::vector<std::pair<int, int>>{{3, 1}, {16, 1}}));
  // The rocket's button must have registered itself as the place to tap for its guide.
  EXPECT_EQ(progression::CommonGuideClick::GetClick(net::GuidePipelineType::ItemRocket, 1),
            rocket.GetComponent<AthleteItem>());
  // A player who returns after the athlete has finished gets no guides.
  guides->shown.clear();
  const AthleteCoreData& athletes = GameCoreManager::Instance().AthleteData;
  athletes.Units.at(athletes.TrackedUnit).Data->ReachedFinish = true;
  Begin();
  Run(5);
  EXPECT_TRUE(guides->shown.empty());
}

// The whistle's own guide ends once the player has seen it and holds the whistle.
TEST_F(HudTest, WhistleWorksDuringGuides) {
  ShowRunning();
  const auto open = [](net::GuidePipelineType about) {
    // The pipelines are made anew and only the wanted one is executed. The search assumes that it
    // exists.
    auto guides = progression::MakeGuidePipelines();
    std::ranges::find(guides, about, &progression::GuidePipeline::Type)->Execute(1, nullptr);
  };
  const auto isOpen = [] { return core::IsOpen<progression::CommonGuideDialog>(); };
  auto& rocket = *Object("athleteItemView").GetChildren().at(0)->GetComponent<AthleteItem>();
  // Makes the rocket the target of its guide, so a tap on it can close the guide's dialog.
  rocket.RegisterGuide(net::GuidePipelineType::ItemRocket, 1);
  for (const auto about :
       {net::GuidePipelineType::ItemRocket, net::GuidePipelineType::FirstTimeOperate}) {
    TapWith(0, Track);
    open(about);
    TakeInputs();
    Touch(0, TouchPhase::Began, Whistle);
    EXPECT_EQ(TakeInputs(), std::vector<std::string>{"manual.speed.up 0 1 1"});
    EXPECT_TRUE(isOpen());
    Run(0.6);
    // Holding the whistle for 0.6 s closes the whistle's own guide, while the rocket's guide waits
    // for a tap on the rocket.
    EXPECT_EQ(isOpen(), about == net::GuidePipelineType::ItemRocket);
    EXPECT_EQ(TakeInputs(), std::vector<std::string>()) << "must still be held";
    Touch(0, TouchPhase::Ended, Whistle);
    TapWith(0, Rocket);
    EXPECT_FALSE(isOpen());
  }
  // The player may hold the whistle before its guide opens.
  Touch(0, TouchPhase::Began, Whistle);
  open(net::GuidePipelineType::FirstTimeOperate);
  EXPECT_TRUE(isOpen());
  // The press came before the dialog, so no new touch arrives. Holding on must be enough to close
  // it.
  Run(0.6);
  EXPECT_FALSE(isOpen());
}

TEST_F(HudTest, BarsFollowTypeAndAcceptAnyNumber) {
  ShowHud();
  auto& stats = Part<MatchStatsInfo>();
  const auto update = [&](int type, double value, double max, int arrows, int valueType = 0) {
    response::ProgressState progress;
    progress.set_progresstype(type);
    progress.set_progressvalue(value);
    progress.set_progressmaxvalue(max);
    progress.set_arrowtype(arrows);
    progress.set_valuetype(valueType);
    stats.UpdateSlider(progress);
  };
  const auto bars = [&] { return stats.GetComponentsInChildren<MatchProgressSlider>(); };
  const auto countArrows = [&] {
    return bars()[0]->GetComponentsInChildren<MatchProgressArrow>().size();
  };
  // Values of type 1 are shown as a percentage, 0.25 of 1 as 25.0. The bar for progress type 2 is
  // added first but ends up second, because bars are ordered by type, and type 0 gets no bar.
  update(2, 0.25, 1, 0, 1);
  // A maximum of 0 must not upset the bar through a division, and -2 gives two arrows, as the sign
  // sets only their direction.
  update(1, 50, 0, -2);
  update(0, 1, 1, 0);
  ASSERT_EQ(bars().size(), 2u);
  EXPECT_EQ(bars()[0]->GetComponentInChildren<Text>()->GetText(), "50");
  EXPECT_EQ(bars()[1]->GetComponentInChildren<Text>()->GetText(), "25.0");
  EXPECT_EQ(countArrows(), 2u);
  // The smallest int has no positive counterpart, so simply negating it would overflow. The number
  // of arrows is limited to 10.
  update(1, 50, 100, std::numeric_limits<int>::min());
  EXPECT_EQ(countArrows(), 10u);
  // Fewer arrows than before: the surplus ones have to be removed, not just new ones added.
  update(1, 50, 100, 1);
  EXPECT_EQ(countArrows(), 1u);
}

TEST_F(HudTest, ShowsAtMostThreeBadges) {
  ShowRunning();
  auto& badges = Part<AthleteBadgeGameView>();
  for (const int id : {1001, 2001, 3001, 1002}) {
    // Only the newest buff is active in each update, yet the toasts of earlier ones go on. Four
    // come in quick succession, and three are left on the screen.
    Unit(1).clear_skillbuffstate();
    response::SkillAndBuffState& buff = *Unit(1).add_skillbuffstate();
    buff.set_skillid(id);
    buff.set_stateflag(1);
    badges.UpdateView(units);
    Run(0.1);
  }
  Run(0.8);
  const auto toasts = badges.GetComponentsInChildren<AthleteBadgeGameItem>();
  ASSERT_EQ(toasts.size(), 3u);
  EXPECT_GT(toasts[2]->GetTransform().GetLocalPosition().y,
            toasts[1]->GetTransform().GetLocalPosition().y);
  Run(3);
  // The toast is gone, but the buff is still reported. It must not be announced again as long as
  // it lasts.
  badges.UpdateView(units);  // the last badge is still active
  EXPECT_TRUE(badges.GetComponentsInChildren<AthleteBadgeGameItem>().empty());
}

TEST_F(HudTest, SelectorKeepsTheFinalRank) {
  ShowRunning(2);
  SceneObject& first = *Object("trackedView").GetChildren().at(0);
  const auto place = [&] {
    return first.Find("rankNum")->GetComponent<Text>()->GetText() +
           first.Find("rankEx")->GetComponent<Text>()->GetText();
  };
  // 11 is the exception among the endings: a rule that looks at the last digit alone would give
  // 11st.
  const std::pair<int, const char*> places[] = {{2, "2nd"}, {11, "11th"}, {3, "3rd"}};
  for (const auto& [rank, text] : places) {
    Unit(1).set_rank(rank);
    ApplyFrame(140);
    EXPECT_EQ(place(), text);
  }
  Unit(1).set_isfinish(true);
  run->isExtrapolated = true;  // the athlete may still be overtaken
  ApplyFrame(141);
  EXPECT_FALSE(first.Find("Complete")->IsActive());
  run->isExtrapolated = false;
  // The same frame again, this time confirmed by the server, so the finish now counts.
  ApplyFrame(141);
  Finish(1);
  // A later rank must not replace the one at the finish, so the text stays at 3rd.
  Unit(1).set_rank(5);
  ApplyFrame(142);
  EXPECT_EQ(place(), "3rd");
  EXPECT_TRUE(first.Find("Complete")->IsActive());
  Run(1);
  // The selector remains fully visible after the finish, and fades only when the game stops.
  EXPECT_EQ(Object("trackedView").GetComponent<CanvasGroup>()->GetAlpha(), 1);
  core::Bus().Publish(core::EventStopGame{});
  Run(1);
  EXPECT_EQ(Object("trackedView").GetComponent<CanvasGroup>()->GetAlpha(), 0);
}

TEST_F(HudTest, SlowConnectionShowsBlinkingWarning) {
  ShowHud();
  const auto opacity = [&] { return Object("warningImage").GetComponent<Graphic>()->GetAlpha(); };
  core::Bus().Publish(core::EventPingWarning{});
  Run(0.5);
  EXPECT_NEAR(opacity(), 1, 0.1);
  Run(1.7);
  // The second warning comes 2.2 s after the first and prolongs the display. The icon is still
  // bright 4.5 s after the first warning and gone 3 s after the second.
  core::Bus().Publish(core::EventPingWarning{});
  Run(2.3);
  EXPECT_NEAR(opacity(), 1, 0.1);
  Run(0.7);
  EXPECT_EQ(opacity(), 0);
}

}  // namespace
}  // namespace racer::race
