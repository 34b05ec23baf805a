/*
 * Tests the panels on which one athlete or a lineup is chosen, with the 3D stage that shows the
 * models and the guides that point at entries and buttons. A test usually adds athletes on the
 * server, shows a panel from its template, calls SetUp or Setup with a context, and then chooses
 * entries or follows the guide. Results are read from several places that must agree: the entries
 * of the list, the static MainSelectAthletes or the shared lineup, the models on the stage and the
 * main athlete in the roster. Play has to run between a change on the server and the check, so
 * that the client receives it.
 */
#include <boost/json.hpp>

#include "athletes/capture/capture_screens.h"
#include "athletes/roster/athlete_detail_dialog.h"
#include "athletes/training/athlete_upgrade_btn.h"
#include "athletes/widgets/athlete_select_info.h"
#include "core/audio/audio_controller.h"
#include "core/dialog/samples.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/screen/ui_camera.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "engine/widgets/list_view.h"
#include "modes/pvp/home_pvp.h"
#include "modes/selection/athlete_select_panel.h"
#include "modes/selection/select_hard_dialog.h"
#include "modes/selection/select_many_ath_panel.h"
#include "progression/guide/common_guide_dialog.h"
#include "progression/guide/guide_manager.h"
#include "progression/unlock/main_game.h"
#include "race/preview/energy_click_check.h"
#include "race/preview/energy_mark.h"
#include "race/stage/game_maps.h"
#include "roster/athletes/athlete.h"
#include "roster/model/sub_scene_athlete.h"
#include "server/athletes.h"
#include "server/entries.h"
#include "server/items.h"
#include "server/player_data.h"
#include "support/served_player_test.h"

namespace racer::modes {
namespace {

using athletes::AthleteSelectPanelOsa;

// First is an athlete that the test player owns from the start, so tests use it without calling
// Add.
constexpr int Track = 102, First = 103, Whistle = 10122;

// Screens on which athletes are chosen for a race, with the stage behind them.
class SelectionTest : public test::ServedPlayerTest {
 protected:
  SelectionTest() {
    // The manager must exist before the stage can be registered with it through Instance().
    engine::SceneObject::Create("subScenes").AddComponent<core::SubSceneManager>();
    auto& stage = *engine::Instantiate(*engine::FindTemplate("home/showcase"))
                       .GetComponent<roster::SubSceneAthlete>();
    core::SubSceneManager::Instance()->RegisterScene(stage);
    // The check is a singleton and outlives a test. A track left over from an earlier test would
    // suppress the warning in this one.
    SelectHardCheck::Instance().HadShowMapId.clear();
    engine::SceneObject& eye = engine::SceneObject::Create("uicam");
    eye.AddComponent<core::UICamera>().UiCam = &eye.AddComponent<engine::Camera>();
    eye.GetComponent<engine::Camera>()->isOrthographic = true;
  }
  // Adds an athlete of the given species on the server and returns its id. The short Play lets the
  // client's roster receive it, so callers may look it up at once.
  int Add(int model) {
    const int id = server::AddAthlete(GetServerPlayer(), model);
    Play(0.05);
    return id;
  }
  static roster::Athlete& GetRoster() { return core::Context::Services<roster::Athlete>(); }
  AthleteSelectPanelOsa::Items GetEntries() {
    return screen->GetComponentInChildren<AthleteSelectPanelOsa>()->GetItems();
  }
  // Throws if the id is missing, so a test stops at the cause and not at a later check.
  athletes::SelectAthleteControl& FindEntry(int id) {
    for (const auto& entry : GetEntries()) {
      if (entry->Id == id) return *entry;
    }
    throw std::runtime_error("not in the list");
  }
  // Calls the click handler of the list directly, so the entry need not be scrolled into view.
  // Choosing an unowned species takes the species number as id.
  void Choose(int id) {
    const auto& list = *screen->GetComponentInChildren<AthleteSelectPanelOsa>();
    list.ItemCLick(FindEntry(id));
    Play(0.1);
  }
  bool IsShown(const char* name) { return screen->Find(name)->IsActive(); }
  // Shows the panel to an experienced player who has not seen these guides.
  void ShowWithGuides(const std::vector<int>& guides, AthleteSelectCtx context) {
    server::Rewards experience;
    server::AddReward(experience, 501, 100'000);
    server::ChangeBalances(GetServerPlayer(), experience);
    // A guide counts as unseen when it has no entry in the guide state. With an empty list nothing
    // is erased, and progress made earlier in the test remains.
    server::ChangePush(GetServerPlayer(), server::Events::GuideSync, [&](auto& data) {
      for (const int guide : guides) server::EraseEntry(*data.mutable_guidestate(), guide);
    });
    // The experience and the guide state must have reached the client before the panel is set up.
    Play(0.1);
    auto& panel = *Show("<Use template=\"athletes/AthleteSelectPanel\"/>")
                       .GetComponentInChildren<AthleteSelectPanel>();
    screen->GetComponent<engine::Canvas>()->camera = core::UICamera::Current->UiCam;
    panel.SetUp(std::move(context));
  }
  // Waits up to five seconds for a guide that has a place. If none comes, the failed assertion
  // ends this helper but not the test that called it.
  void TapWhereGuidePoints() {
    const auto getPlace = [] {
      const auto* const guide = core::FindOpen<progression::CommonGuideDialog>();
      return guide ? guide->GetPlace() : std::nullopt;
    };
    ASSERT_TRUE(PlayUntil([&] { return getPlace().has_value(); }, 5));
    Play(1);  // until the pointer has stopped
    // Asks for the place again, since the pointer may have moved during the wait.
    Tap(*getPlace());
    Play(0.5);
  }
};

TEST_F(SelectionTest, TrackDeterminesRecommendedAthletes) {
  const auto& maps = core::Context::Services<race::GameMaps>();
  const auto favorites = maps.GetMapRecommendAnimals(*maps.GetMapData(Track));
  ASSERT_GE(favorites.size(), 2u);
  // Two athletes of one species, of which just one may be marked as recommended. The first
  // favorite is not added, so that it appears as a species the player lacks.
  const int strong = Add(favorites[1]), weak = Add(favorites[1]);
  Add(1302);
  auto& panel = *Show("<Use template=\"athletes/AthleteSelectPanel\"/>")
                     .GetComponentInChildren<AthleteSelectPanel>();
  panel.SetUp({.MapId = Track, .AthleteRecommend = true});
  Play(0.3);
  const auto entries = GetEntries();
  EXPECT_EQ(entries[0]->Id, favorites[0]);  // one that the player does not have
  // For a species that the player does not own, Id holds the species number and not the id of an
  // athlete, and IsAthleteId tells the two apart.
  EXPECT_FALSE(entries[0]->IsAthleteId);
  EXPECT_EQ(entries[1]->Id, strong);
  EXPECT_TRUE(entries[1]->RecommendTip);
  EXPECT_FALSE(FindEntry(weak).RecommendTip);
  EXPECT_TRUE(FindEntry(First).SelectBorder);  // raced last

  Choose(favorites[0]);
  EXPECT_TRUE(IsShown("athletePanelConfirm"));
  // An unowned species only opens its card; the athlete selected before stays selected.
  EXPECT_EQ(roster::AthleteSelected::MainSelectAthletes, std::vector{First});
  panel.HideConfirm();
  Choose(weak);
  Choose(strong);
  EXPECT_EQ(roster::AthleteSelected::MainSelectAthletes, std::vector{strong});
  EXPECT_FALSE(FindEntry(weak).SelectBorder);
  Play(0.5);
  // Two choices in quick succession must leave one model on the stage, that of the last choice.
  const auto& models = roster::SubSceneAthlete::Instance()->RunBases;
  ASSERT_EQ(models.size(), 1u);
  EXPECT_EQ(models[0]->BigAnimalData.AthleteId, strong);

  // Without AthleteRecommend, the list holds owned athletes only, and none has the tip.
  panel.SetUp({.MapId = Track});
  for (const auto& entry : GetEntries()) EXPECT_TRUE(entry->IsAthleteId && !entry->RecommendTip);

  // The marks on the track tell more about the athlete.
  EXPECT_FALSE(IsShown("athletePanelConfirm"));
  ASSERT_TRUE(PlayUntil([] { return bool(core::FindView<race::EnergyMark>()); }));
  Play(3);
  const engine::Ref mark = core::FindView<race::EnergyMark>();
  const auto* const eye =
      core::FindView<race::EnergyClickCheck>()->GetComponentInChildren<engine::Camera>();
  // The mark stands in the 3D scene, so the camera that belongs to the click check has to project
  // its position to a point on the screen.
  const engine::Vector2 place(eye->WorldToScreen(mark->GetTransform().GetPosition()));
  Tap(place);
  EXPECT_TRUE(IsShown("athletePanelConfirm"));
  Play(1);
  Tap(place);
  EXPECT_FALSE(IsShown("athletePanelConfirm")) << "the tap that closes it must not open it again";
}

TEST_F(SelectionTest, RestingAthleteIsBlockedAndWeakOneWarned) {
  const int tired = Add(202);
  // Unlocks the items for use in races, which the whistle further down needs.
  core::Context::Services<progression::MainGame>().MustUnlockModel.insert(
      static_cast<int>(net::ModuleType::OutBattleItem));
  server::Rewards whistle;
  server::AddReward(whistle, Whistle, 1);
  server::ChangeBalances(GetServerPlayer(), whistle);
  Play(0.1);
  int starts = 0;
  auto& panel = *Show("<Use template=\"athletes/AthleteSelectPanel\"/>")
                     .GetComponentInChildren<AthleteSelectPanel>();
  const auto setUp = [&] {
    // The suggested power is above what First has, so that the warning is due. OnConfirm counts
    // how often a race really starts.
    AthleteSelectCtx ctx{.MapId = Track, .SuggestPower = 99999, .OnConfirm = [&] { ++starts; }};
    ctx.SleepAthlete.insert(tired);
    panel.SetUp(std::move(ctx));
    Play(0.4);
  };
  setUp();
  Choose(tired);
  // For a resting athlete the player gets a tip and no power warning, so rest is checked before
  // strength.
  panel.ContinueButtonClick();
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  EXPECT_FALSE(core::IsOpen<SelectHardDialog>());

  // The player is warned once per track.
  Choose(First);
  panel.ContinueButtonClick();
  auto* const warning = core::FindOpen<SelectHardDialog>();
  ASSERT_TRUE(warning);
  EXPECT_EQ(starts, 0);
  // Closes the warning and has a guide point at the training button instead of starting the race.
  warning->TrainGuide();
  Play(0.7);
  EXPECT_FALSE(core::IsOpen<SelectHardDialog>());
  auto* const pointer = core::FindOpen<progression::CommonGuideDialog>();
  ASSERT_TRUE(pointer);
  EXPECT_TRUE(pointer->GetPlace());  // at the training button
  pointer->Close();
  // The track is now among those already warned about, so the same press starts the race this
  // time.
  panel.ContinueButtonClick();
  EXPECT_EQ(starts, 1);
  // Starting the race has made the chosen athlete the main one.
  EXPECT_EQ(GetRoster().MainAthleteId, First);

  // Training makes the warning unnecessary, even while the displayed power still counts up.
  SelectHardCheck::Instance().HadShowMapId.clear();
  std::int32_t& power = GetRoster().Find(First)->BasicInfo.CombatPower;
  // Writes the power straight into the client's roster, so the panel is not told and still shows
  // the suggestion. The button has to look at the real value, not at the displayed one.
  const std::int32_t before = std::exchange(power, 10'000'000);
  EXPECT_TRUE(IsShown("suggestObj"));
  panel.ContinueButtonClick();
  // Checks for the second start and sets the counter back to 1, so the whistle's start below
  // brings it to 2 again.
  EXPECT_EQ(std::exchange(starts, 1), 2);
  // With the old power back, the whistle alone can be the reason why no warning comes.
  power = before;

  // A golden whistle makes the warning unnecessary.
  SelectHardCheck::Instance().HadShowMapId.clear();
  EXPECT_TRUE(IsShown("suggestObj"));
  screen->GetComponentInChildren<athletes::GoldWhistle>()->OnClick();
  EXPECT_FALSE(IsShown("suggestObj"));
  panel.ContinueButtonClick();
  EXPECT_EQ(starts, 2);
  // The item goes into the race with the athlete, so the panel must report it as selected.
  ASSERT_EQ(panel.GetSelectItems().size(), 1u);
  EXPECT_EQ(panel.GetSelectItems()[0].ItemId, Whistle);

  AthleteSelectCtx nextRound{.MapId = Track};
  // Now First rests and the other athlete does not. The selection must move away from First
  // without a tap.
  nextRound.SleepAthlete.insert(First);
  panel.SetUp(std::move(nextRound));
  EXPECT_EQ(roster::AthleteSelected::MainSelectAthletes, std::vector{tired});
}

TEST_F(SelectionTest, WarningNamesStrongerAthlete) {
  const int strong = Add(202);
  // Displayed power is a hundredth of the stored one: 10,000,000 appears as 100000 in the text
  // below.
  GetRoster().Find(strong)->BasicInfo.CombatPower = 10'000'000;
  auto& panel = *Show("<Use template=\"athletes/AthleteSelectPanel\"/>")
                     .GetComponentInChildren<AthleteSelectPanel>();
  // First is still selected here; the added athlete is only the better one that the warning should
  // name.
  panel.SetUp({.MapId = Track, .SuggestPower = 99999});
  panel.ContinueButtonClick();
  const auto* const warning = core::FindOpen<SelectHardDialog>();
  ASSERT_TRUE(warning);
  EXPECT_EQ(warning->GetObject().Find("question")->GetComponent<engine::Text>()->GetText(),
            engine::Localise("ui_somebody_stronger",
                             GetRoster().Find(strong)->GetDisplayName() + " (100000)"));
}

TEST_F(SelectionTest, SelectedAthleteFillsFirstGapOfLineup) {
  // An id that the roster does not contain, as if the athlete had left since the lineup was
  // stored.
  constexpr int Gone = 99903;
  const int a = Add(202), b = Add(302), c = Add(402), d = Add(502);
  // The panel and the test share this vector, so choices can be read from it directly. The value
  // -1 marks a free slot.
  const auto line = std::make_shared<std::vector<int>>(std::vector{Gone, a, -1});
  int changes = 0;
  auto& panel = *Show("<Use template=\"athletes/SelectManyAthPanel\"/>")
                     .GetComponentInChildren<SelectManyAthPanel>();
  panel.Setup({.MapId = Track, .SelectAth = line, .SelectChange = [&] { ++changes; }});
  Play(0.3);
  const auto count = [&] { return Find<engine::Text>("selectNum").GetText(); };
  // The missing athlete does not count, and its slot is treated as free.
  EXPECT_EQ(count(), "1/3");
  // Athletes that are already in the lineup come first in the list.
  EXPECT_EQ(GetEntries()[0]->Id, a);
  Choose(b);
  Choose(c);
  // The first slot held the missing athlete and is filled before the last one: {b, a, -1} and then
  // {b, a, c}.
  EXPECT_EQ(*line, (std::vector{b, a, c}));
  Choose(d);  // there is no free slot
  // Two athletes were added. Neither the refused fourth athlete nor the cleaning of the first slot
  // is reported as a change.
  EXPECT_EQ(changes, 2);
  // Choosing a member again removes it and leaves a gap: {b, -1, c}.
  Choose(a);
  EXPECT_EQ(count(), "2/3");
  // An athlete that is added, removed and added again has one model.
  Choose(d);
  Choose(d);
  Choose(d);
  EXPECT_EQ(*line, (std::vector{b, d, c}));
  Play(0.5);
  std::vector<int> standing;
  const engine::SceneObject& podium = *engine::Scene::Instance().Find("places");
  for (const auto* model : podium.GetComponentsInChildren<roster::SoldierRunBase>()) {
    standing.push_back(model->BigAnimalData.AthleteId);
  }
  // The order of the models in the scene need not be that of the slots, so only the set of ids is
  // compared. The ids given out for b, c and d are expected to rise.
  std::ranges::sort(standing);
  EXPECT_EQ(standing, (std::vector{b, c, d}));
  panel.ClearAnimals();
}

TEST_F(SelectionTest, LineupShowsNameChangedOnOtherDevice) {
  const auto line = std::make_shared<std::vector<int>>(std::vector{First, -1});
  auto& panel = *Show("<Use template=\"athletes/SelectManyAthPanel\"/>")
                     .GetComponentInChildren<SelectManyAthPanel>();
  panel.Setup({.MapId = Track, .SelectAth = line});
  Play(0.5);
  // A copy of the server's athlete. Only StoreAthlete makes the new name count and sends the
  // client an AthChange event.
  auto renamed = *server::FindAthlete(GetServerPlayer(), First);
  renamed.set_name("Zoom");
  server::StoreAthlete(GetServerPlayer(), renamed, server::Events::AthChange);
  Play(0.5);
  EXPECT_EQ(Find<engine::Text>("athleteName").GetText(), "Zoom");
  panel.ClearAnimals();
}

TEST_F(SelectionTest, LineupLabelsDoNotCoverHats) {
  constexpr int PartyHat = 3520;
  // Both are of the same species, so the hat is the only thing that can make the heights of their
  // labels differ.
  const int withHat = Add(202), plain = Add(202);
  GetRoster().Find(withHat)->FashionSet.insert(PartyHat);
  const auto line = std::make_shared<std::vector<int>>(std::vector{withHat, plain});
  auto& panel = *Show("<Use template=\"athletes/SelectManyAthPanel\"/>")
                     .GetComponentInChildren<SelectManyAthPanel>();
  panel.Setup({.MapId = Track, .SelectAth = line});
  Play(1);
  const auto labels = screen->GetComponentsInChildren<athletes::AthleteSelectInfo>();
  ASSERT_EQ(labels.size(), 2u);
  // The labels come in the order of the lineup, so the first belongs to the athlete with the hat
  // and has to be higher up.
  EXPECT_GT(labels[0]->GetTransform().GetPosition().y, labels[1]->GetTransform().GetPosition().y);
  panel.ClearAnimals();
}

TEST_F(SelectionTest, GuideLeadsFromRecommendedAthleteToCapsules) {
  constexpr int Capsules = 10;
  // No recommended athlete is added, so the guide leads to a species that the player can still
  // capture.
  ShowWithGuides({Capsules}, {.MapId = Track, .AthleteRecommend = true});
  TapWhereGuidePoints();
  EXPECT_TRUE(IsShown("athletePanelConfirm"));
  TapWhereGuidePoints();
  EXPECT_TRUE(core::IsOpen<athletes::CaptureGachaDialog>());
  TapWhereGuidePoints();
  EXPECT_FALSE(core::IsOpen<progression::CommonGuideDialog>());
  const auto& guides = server::GetPush(GetServerPlayer(), server::Events::GuideSync).guidestate();
  // Progress is kept on the server; after the three taps the stored step is 3.
  EXPECT_EQ(server::FindEntry(guides, Capsules)->value(), 3);
}

TEST_F(SelectionTest, GuideContinuesWithTextThatPlayerHasNotRead) {
  constexpr auto Race = net::GuidePipelineType::PvpMatch;
  auto& guides = core::Context::Services<progression::GuideManager>();
  const auto getText = [] {
    const auto* const guide = core::FindOpen<progression::CommonGuideDialog>();
    return guide ? guide->GetObject().Find("guideLabel")->GetComponent<engine::Text>()->GetText()
                 : "";
  };
  ShowWithGuides({static_cast<int>(Race)}, {.MapId = Track});
  // The first step belongs to the home screen. It is triggered by hand, so the texts on this panel
  // begin with step 2.
  ASSERT_TRUE(guides.Trigger(Race, 1));
  for (const int step : {2, 3, 4}) {
    SCOPED_TRACE(step);
    const std::string text = engine::Localise(fmt::format("label_guide_match_{}", step));
    ShowWithGuides({}, {.MapId = Track});
    // Each text is expected twice. The first time the guide is interrupted without a tap, so the
    // step does not count as read and must come again; only the tap after the second showing leads
    // on to the next step.
    EXPECT_EQ(getText(), text);
    core::Dialog<>::CloseAllDialogs();
    guides.InterruptGuides();
    ShowWithGuides({}, {.MapId = Track});
    EXPECT_EQ(getText(), text);
    TapWhereGuidePoints();
    core::Dialog<>::CloseAllDialogs();
    guides.InterruptGuides();
  }
}

// The player presses the race button before the coach points at it.
TEST_F(SelectionTest, GuideFollowsFasterPlayer) {
  constexpr auto Race = net::GuidePipelineType::PvpMatch;
  ShowWithGuides({static_cast<int>(Race)}, {});
  // No step has been triggered here, so pressing the button itself must move the guide on to step
  // 2.
  Show("<Use template=\"home/pvp_button\"/>").GetComponentInChildren<HomePvp>()->OnClick();
  Play(0.5);
  EXPECT_EQ(core::Context::Services<progression::GuideManager>().GetPipelineStep(Race), 2);
}

TEST_F(SelectionTest, TrainingButtonDoesNotPulseWhileGuidePointsAtStart) {
  constexpr auto Race = net::GuidePipelineType::PvpMatch;
  ShowWithGuides({static_cast<int>(Race)}, {});
  core::Context::Services<progression::GuideManager>().Trigger(Race, 1);
  ShowWithGuides({}, {.MapId = Track});
  // Goes through the steps up to the training of the athlete. The guide that is open afterwards
  // points at the start button.
  for (int step = 2; step <= 4; ++step) TapWhereGuidePoints();
  Play(3);  // until the new level is shown
  ASSERT_TRUE(core::IsOpen<progression::CommonGuideDialog>());
  const auto& button =
      screen->GetComponentInChildren<athletes::AthleteUpgradeBtnAnim>()->GetTransform();
  // The scale is copied while the transform is a reference, so a pulse within the next 0.3 seconds
  // would make the two differ.
  const engine::Vector3 scale = button.GetLocalScale();
  Play(0.3);
  EXPECT_EQ(button.GetLocalScale(), scale);
}

TEST_F(SelectionTest, GuidesAreShownOneAtATime) {
  server::Rewards gifts;
  server::AddReward(gifts, 301, 1);
  server::AddReward(gifts, Whistle, 1);
  server::ChangeBalances(GetServerPlayer(), gifts);
  // Both guides are unseen and due at the same time. One must wait until the other has been
  // confirmed and then appear by itself.
  ShowWithGuides({11, 17}, {.MapId = Track});
  Play(0.5);
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);
  core::FindOpen<progression::CommonGuideDialog>()->OnPositiveClick();
  Play(0.5);
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);
}

// The guide's choice must not replace the main athlete, which is the one that the player trains.
TEST_F(SelectionTest, GuidesChoiceDoesNotBecomeMainAthlete) {
  const auto& maps = core::Context::Services<race::GameMaps>();
  const int recommended = Add(maps.GetMapRecommendAnimals(*maps.GetMapData(Track))[0]),
            other = Add(1302);
  server::Rewards trophy;  // the player has raced before
  server::AddReward(trophy, 301, 1);
  server::ChangeBalances(GetServerPlayer(), trophy);
  ShowWithGuides({11}, {.MapId = Track, .AthleteRecommend = true});
  // The guide, not the player, picks the recommended athlete here.
  TapWhereGuidePoints();
  auto& panel = *screen->GetComponentInChildren<AthleteSelectPanel>();
  // Forgets the warned tracks before each start, so both presses of the button meet the same
  // conditions, and returns the athletes that race.
  const auto race = [&] {
    SelectHardCheck::Instance().HadShowMapId.clear();
    panel.ContinueButtonClick();
    return roster::AthleteSelected::MainSelectAthletes;
  };
  EXPECT_EQ(race(), std::vector{recommended});
  // The athlete that the guide picked races, yet First stays the main athlete. After the player's
  // own choice below, the main athlete changes as well.
  EXPECT_EQ(GetRoster().MainAthleteId, First);
  Choose(other);
  EXPECT_EQ(race(), std::vector{other});
  EXPECT_EQ(GetRoster().MainAthleteId, other);
}

TEST_F(SelectionTest, GuideDoesNotSuggestWeakerAthlete) {
  const auto& maps = core::Context::Services<race::GameMaps>();
  Add(maps.GetMapRecommendAnimals(*maps.GetMapData(Track))[0]);
  // Makes First stronger than the recommended athlete. Otherwise the conditions are those under
  // which guide 11 does appear.
  GetRoster().Find(First)->BasicInfo.CombatPower = 10'000'000;
  server::Rewards trophy;  // the player has raced before
  server::AddReward(trophy, 301, 1);
  server::ChangeBalances(GetServerPlayer(), trophy);
  ShowWithGuides({11}, {.MapId = Track, .AthleteRecommend = true});
  Play(1);
  EXPECT_FALSE(core::IsOpen<progression::CommonGuideDialog>());
}

TEST_F(SelectionTest, ListScrollsToSelectedAthleteOrGuideTarget) {
  constexpr int Stronger = 8, ChoiceGuide = 11;
  for (int i = 0; i < Stronger; ++i) Add(1302);
  // With the lowest power First comes last, at index 8 behind the eight others, and is selected.
  // The list has to scroll to reach it.
  GetRoster().Find(First)->BasicInfo.CombatPower = 1;
  server::Rewards trophy;  // the player has raced before
  server::AddReward(trophy, 301, 1);
  server::ChangeBalances(GetServerPlayer(), trophy);
  // FindRow gives null for a row outside the view. A start of at least 0 means that the shown row
  // is not cut off at the beginning.
  const auto expectShown = [&](int shown, int hidden) {
    Play(0.3);
    const auto& list = *screen->Find("panelOSA")->GetComponent<engine::ListView>();
    ASSERT_TRUE(list.FindRow(shown));
    EXPECT_GE(list.GetStart(shown), 0);
    EXPECT_FALSE(list.FindRow(hidden));
  };
  ShowWithGuides({}, {.MapId = Track});
  expectShown(Stronger, 0);
  // Takes the old panel away, so the next one cannot inherit its scroll position.
  Show("");
  ShowWithGuides({ChoiceGuide}, {.MapId = Track});
  // The guide points at the first entry, which therefore takes precedence over the selected
  // athlete at index 8.
  expectShown(0, Stronger);
  TapWhereGuidePoints();
  EXPECT_EQ(roster::AthleteSelected::MainSelectAthletes, std::vector{GetEntries()[0]->Id});
}

// In a wide window, more athletes fit beside each other.
TEST_F(SelectionTest, ListFillsWindowAndKeepsFewAthletesInMiddle) {
  Add(1302);
  GetRoster().Find(First)->BasicInfo.CombatPower = 1;  // the last in the list, and selected
  engine::SceneObject& window = *Show(
                                     "<Object name=\"window\" rect=\"center 3000x1920\">"
                                     "<Use template=\"athletes/AthleteSelectPanel\"/></Object>")
                                     .Find("window");
  auto& panel = *window.GetComponentInChildren<AthleteSelectPanel>();
  panel.SetUp({.MapId = Track});
  Play(0.3);
  const auto& list = Find<engine::ListView>("panelOSA");
  const auto getWidth = [&] { return list.GetRect().GetSize().x; };
  const float left = list.GetStart(0);
  // Two athletes do not fill 3000 units. The list shrinks to its rows, with the same margin after
  // the last one as before the first, and is centred in the window.
  EXPECT_EQ(getWidth(), list.GetStart(1) + list.GetLength(1) + left);
  EXPECT_FLOAT_EQ(GetCenter(list.GetObject()).x, GetCenter(window).x);
  for (int i = 0; i < 10; ++i) Add(1302);
  Play(0.3);
  // With ten more there are twelve entries, 0 to 11, and all of them fit beside each other.
  EXPECT_TRUE(list.FindRow(0) && list.FindRow(11));

  panel.Hide();
  // The width changes while the panel is hidden, so it must be measured again at the next SetUp
  // and not kept from before.
  window.GetRect()->SetWidth(1080);  // while another screen is open
  panel.SetUp({.MapId = Track});
  Play(0.3);
  EXPECT_EQ(getWidth(), 1080);
  EXPECT_TRUE(list.FindRow(11)) << "must scroll to the selected athlete";
}

// The player can also train the athlete in its details, which cover this screen.
TEST_F(SelectionTest, TrainingInDetailsIsHeardOnce) {
  server::Rewards milk;
  server::AddReward(milk, 101, 500);
  server::ChangeBalances(GetServerPlayer(), milk);
  // Trains the athlete once in the open details, closes them and returns how many sounds were
  // started meanwhile. The counter runs on through the whole test, so only the difference counts.
  const auto countSounds = [&] {
    Play(0.8);
    const auto* const details = core::FindOpen<athletes::AthleteDetailDialog>();
    TapOn(*details, "attrBtn");
    Play(0.5);
    const int before = core::AudioController::GetShotCount();
    TapOn(*details, "attrBottom");
    Play(5);
    core::Close<athletes::AthleteDetailDialog>();
    Play(0.5);
    return core::AudioController::GetShotCount() - before;
  };
  athletes::AthleteDetailDialogCtx context;
  context.AthleteId = First;
  core::Open<athletes::AthleteDetailDialog>(std::move(context));
  // The number of sounds without a selection panel below serves as the measure. Both screens react
  // to the training, but the covered one must add no sound.
  const int alone = countSounds();
  auto& panel = *Show("<Use template=\"athletes/AthleteSelectPanel\"/>")
                     .GetComponentInChildren<AthleteSelectPanel>();
  panel.SetUp({.MapId = Track});
  Play(0.3);
  // This opens the details that countSounds then looks up, taps and closes.
  panel.FashionClick();
  EXPECT_EQ(countSounds(), alone);
  // Makes sure that both taps really trained the athlete; otherwise equal counts would prove
  // nothing.
  EXPECT_EQ(GetRoster().Find(First)->Lv, 3);
}

TEST_F(SelectionTest, ResentRosterKeepsScrollPosition) {
  for (int i = 0; i < 8; ++i) Add(1302);
  auto& panel = *Show("<Use template=\"athletes/AthleteSelectPanel\"/>")
                     .GetComponentInChildren<AthleteSelectPanel>();
  panel.SetUp({.MapId = Track});
  Play(0.5);
  auto& list = *screen->Find("panelOSA")->GetComponent<engine::ListView>();
  list.JumpTo(8);
  // Index 8 is the last of the nine entries. Its place is recorded after the jump and must be
  // exactly the same later.
  const float place = list.GetStart(8);
  auto trained = *server::FindAthlete(GetServerPlayer(), First);  // on another device
  trained.mutable_athletebasicinfo()->set_combatpower(12'345'600);
  server::StoreAthlete(GetServerPlayer(), trained, server::Events::AthChange);
  // Announces a received state, as when the server sends everything again. The list must take over
  // the new values without jumping to the selected athlete.
  core::Bus().Publish(core::EventStateReceived{});
  Play(1);
  // The stored 12,345,600 is displayed as a hundredth, so the text proves that the new data has
  // arrived before the position is compared.
  EXPECT_EQ(Find<engine::Text>("powerText").GetText(), "123456");
  EXPECT_EQ(list.GetStart(8), place);
}

}  // namespace
}  // namespace racer::modes
