/*
 * Checks what the player sees after a race: the panel with rank and rewards, the advert that
 * multiplies rewards, the banner that waits for the result, and the strip of scrolling rows. The
 * panel tests build a view model, hand it to the panel and let time run, then read texts, cells
 * and visibility from the scene. Event bus, dialogs, player context and managers are reached
 * through static accessors, so what one test leaves there can reach the next.
 */
#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "core/platform/desktop_native.h"
#include "core/services/context.h"
#include "engine/text/text.h"
#include "launch/flow/app_instance.h"
#include "modes/pvp/pvp_complete_star.h"
#include "net/config/config_manager.h"
#include "net/config/config_type.h"
#include "progression/advert/ad_manager.h"
#include "progression/unlock/main_game.h"
#include "race/flow/game_flow_manager.h"
#include "race/results/complete_ad.h"
#include "race/results/complete_panel.h"
#include "race/results/finish_leader_board.h"
#include "race/results/pve_result_dialog.h"
#include "race/units/game_core_manager.h"
#include "support/widget_test.h"

namespace racer::race {
namespace {

using engine::SceneObject;

class ResultsTest : public test::WidgetTest {
 protected:
  ResultsTest() {
    SceneObject& app = SceneObject::Create("app");
    app.AddComponent<core::EventBusObj>().MyEventBus = &app.AddComponent<core::EngineEventBus>();
    app.AddComponent<launch::AppInstance>();
    // The rank is looked up under the tracked unit, so this number has to equal the key of
    // AllRankResult that ResultAt fills.
    GameCoreManager::Instance().AthleteData.TrackedUnit = 4;
  }
  // Open dialogs are kept outside the fixture, so one left open here would still be counted by the
  // next test.
  ~ResultsTest() override { core::Dialog<>::ClearAllDialogs(); }

  // A result in which the athlete that the player followed has this rank.
  static CompletePanelVm ResultAt(int rank) {
    CompletePanelVm vm;
    vm.RoomDetail = std::make_shared<RoomDetail>(RoomDetail{6, "", "r1"});
    vm.AllRankResult[4].set_rank(rank);
    vm.Rewards = {{601, 30}, {201, 850}, {101, 12}};
    return vm;
  }
  CompletePanel& ShowPanel(CompletePanelVm vm) {
    auto* panel =
        Show("<Use template='Race/complete_panel'/>").GetComponentInChildren<CompletePanel>();
    panel->SetUp(std::move(vm));
    return *panel;
  }
  std::string Read(const std::string& name) { return Find<engine::Text>(name).GetText(); }
  bool IsShown(const std::string& name) { return screen->Find(name)->IsActiveInHierarchy(); }
  int CountCells() {
    return static_cast<int>(
        screen->Find("cells")->GetComponentsInChildren<economy::BoxRewardItem>().size());
  }
};

// Twelve is the special case: a rule that looks only at the last digit would give 12nd.
TEST_F(ResultsTest, ShowsRankWithOrdinalSuffix) {
  for (const auto& [rank, suffix] : std::initializer_list<std::pair<int, std::string>>{
           {1, "st"}, {2, "nd"}, {3, "rd"}, {4, "th"}, {12, "th"}}) {
    ShowPanel(ResultAt(rank));
    EXPECT_EQ(Read("rankText") + Read("rankSuffixText"), std::to_string(rank) + suffix);
    engine::Destroy(screen);
  }
}

// The steps follow one clock: the panel has not arrived at 0.5 seconds but has at 0.65, the three
// rewards are there at 0.85, 1.05 and 1.25, and the button has its full size at 1.65.
TEST_F(ResultsTest, ShowsRewardsOneByOneThenButtons) {
  CompletePanelVm vm = ResultAt(1);
  int arrivals = 0;
  vm.OnAnimComplete = [&] { ++arrivals; };
  ShowPanel(std::move(vm));
  const auto buttonScale = [&] {
    return screen->Find("continueBtn")->GetTransform().GetLocalScale().x;
  };
  Run(0.5);
  EXPECT_EQ(arrivals, 0);
  Run(0.15);  // both halves of the panel have arrived
  EXPECT_EQ(arrivals, 1);
  for (int shown = 0; shown <= 3; ++shown) {
    EXPECT_EQ(CountCells(), shown);
    EXPECT_EQ(buttonScale(), 0);
    if (shown < 3) Run(0.2);
  }
  Run(0.4);
  EXPECT_EQ(buttonScale(), 1);
}

TEST_F(ResultsTest, WatchedAdMultipliesRewards) {
  core::Context::SetPlayerContext(std::make_shared<core::PlayerContext>());
  core::ServiceContainer& services = core::Context::GetPlayerCtx()->GetContainer();
  services.Register(core::MakeManager<progression::MainGame>());
  services.Register(core::MakeManager<progression::AdManager>());
  core::FakeAds::Install();
  SceneObject::Create("ads").AddComponent<core::AndroidAdBridge>();
  core::Bus().Publish(net::EventConfigUpdated{std::string(net::ConfigType::ResourceCfg)});
  const int viewId = core::Context::Services<progression::AdManager>()
                         .GetAdGame()
                         .at(CompetitionType::SinglePvp)
                         .ViewId;

  CompletePanelVm vm = ResultAt(1);
  vm.MultiplierState = true;
  // The model is passed by copy, because a second panel is built from it after the unlock.
  ShowPanel(vm);
  EXPECT_FALSE(IsShown("adBtn"));  // the feature is still locked
  core::Context::Services<progression::MainGame>().MustUnlockModel.insert(
      static_cast<int>(net::ModuleType::BattleFinishAd));
  engine::Destroy(screen);
  ShowPanel(vm);
  Run(2);
  EXPECT_TRUE(IsShown("loading"));
  core::FakeAds::Deliver(viewId);
  EXPECT_TRUE(IsShown("adIcon") && !IsShown("loading"));

  screen->GetComponentInChildren<CompleteAd>()->OnBtnClick();
  EXPECT_FALSE(IsShown("adBtn"));
  core::FakeAds::End(viewId, true);
  Run(1.2);
  const auto cells = screen->Find("cells")->GetComponentsInChildren<economy::BoxRewardItem>();
  std::vector<int> counts;
  for (const auto* cell : cells) counts.push_back(cell->GetRewardData().ItemCnt);
  // Only some of the rewards are doubled: 850 becomes 1700 and 12 becomes 24, while the 30 of item
  // 601 stay as they were.
  EXPECT_EQ(counts, (std::vector{30, 1700, 24}));
  EXPECT_EQ(cells[1]->GetObject().Find("rewardNumText")->GetComponent<engine::Text>()->GetText(),
            "1700");
  // The panel goes first, while the services it was built with still exist; then the static
  // context is cleared for the tests that follow.
  engine::Destroy(screen);
  core::Context::GetPlayerCtx()->Dispose();
  core::Context::SetPlayerContext(nullptr);
}

// Gives GameFlowManager::Init a pipeline whose steps do nothing, so that only the game data
// matters to the banner.
struct QuietPipeline : GamePipeline {
  struct Request : IMatchReq {
    void StartMatch() override {}
    void CancelMatch() override {}
    void Dispose() override {}
  };
  std::unique_ptr<IMatchReq> CreateMatchReq() override { return std::make_unique<Request>(); }
  void ShowFinishView() override {}
  void HideFinishView() override {}
  void DoResultViewShow() override {}
};

TEST_F(ResultsTest, BannerWaitsForResult) {
  int closed = 0;
  const auto open = [&] { core::OpenOnce<PveResultDialog>(PveResultCtx{{}, [&] { ++closed; }}); };
  auto& flow = GameFlowManager::Instance();
  flow.Init(std::make_shared<QuietPipeline>(), std::make_shared<GameData>());
  open();
  open();
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 1);
  Run(2);
  EXPECT_EQ(closed, 0);
  // The event carries no result, so the data has to be in place before it is published. Two
  // seconds have already passed, so the banner closes at once.
  flow.GetGameData()->FinishResult = std::make_shared<FinishResult>();
  core::Bus().Publish(core::EventReceiveFinishResult{});
  EXPECT_EQ(closed, 1);

  // The result is known from the start this time, yet the banner stays for a full second and is
  // gone by 1.1.
  open();
  Run(1);
  EXPECT_EQ(closed, 1);
  Run(0.1);
  EXPECT_EQ(closed, 2);
  // Closing the banner from outside drops its callback: the count stays at 2 even after the time
  // has run out.
  open();
  core::Close<PveResultDialog>();
  Run(2);
  EXPECT_EQ(closed, 2);
  flow.Dispose();
}

TEST_F(ResultsTest, MarqueeRowsDoNotOverlap) {
  auto* view = Show("<Use template='Race/star_strip'/>")
                   .GetComponentInChildren<modes::PvpCompleteStarView>();
  view->Setup({{true, {}, "First"}, {true, {}, "A much longer one"}, {true, {}, "Last"}});
  // The layout has to hold on repeated calls, not just the first. Rows may overlap by one unit at
  // most, and the returned end has to match the end of the last row.
  for (int pass = 0; pass < 20; ++pass) {
    const float end = view->SetupMove();
    float lastEnd = 0;
    for (const auto* row : view->GetComponentsInChildren<modes::PvpCompleteStarItem>()) {
      const float x = row->GetRect().GetAnchoredPosition().x;
      EXPECT_GE(x, lastEnd - 1);
      lastEnd = x + row->GetLength();
    }
    EXPECT_NEAR(end, lastEnd, 1);
  }
}

}  // namespace
}  // namespace racer::race
