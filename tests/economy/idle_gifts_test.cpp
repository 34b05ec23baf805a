/*
 * Tests the gifts that pile up as time passes, from counting the boxes to the counter that
 * receives their contents. OfflineRes computes the boxes from the level and the last claim,
 * OfflineResControl shows them, and its dialog claims them; the server's state then arrives as a
 * push. The tests move the clock, let the game play for a moment so that the display can catch up,
 * and look at boxes, dialogs and the milk counter. A push with a new state must be told apart from
 * a real claim, which is what several of the tests are about.
 */
#include "economy/collect/collect_anim_helper.h"
#include "economy/collect/collector_manager.h"
#include "economy/gifts/offline_res.h"
#include "economy/gifts/offline_res_control.h"
#include "economy/gifts/offline_res_dialog.h"
#include "economy/resources/currency_manager.h"
#include "engine/data/localisation.h"
#include "engine/text/text.h"
#include "net/config/boot_config_manager.h"
#include "server/items.h"
#include "support/served_player_test.h"

namespace racer::economy {
namespace {

using core::ResType;

constexpr int BoxTime = 1800, MilkInABox = 30;  // at the first level

// Records the balances from which a counter would start to count up, and the icons that reach it.
struct Counter : engine::Tracked, ICollectUIUpdater {
  engine::Vector3 GetPosition() const override { return engine::Vector3(0); }
  void SetUpdateOriginValue(std::int64_t value) override { origins.push_back(value); }
  void ResponseCollection() override { ++icons; }
  std::vector<std::int64_t> origins;
  int icons = 0;
};

class IdleGiftsTest : public test::ServedPlayerTest {
 protected:
  IdleGiftsTest() {
    CollectorManager::Instance().RegisterCollectTarget(ResType::Milk, milk);
    // The counter is registered before the control exists, so that it is known from the first
    // claim on.
    control = engine::Instantiate(*engine::FindTemplate("home/idle_rewards"))
                  .GetComponent<OfflineResControl>();
    Play(1.5);
  }
  ~IdleGiftsTest() override {
    // CollectorManager outlives the test and must not keep a reference to the counter, which is
    // destroyed with the fixture.
    CollectorManager::Instance().DestroyCollectTarget(ResType::Milk, milk);
  }
  void Pass(double seconds) {
    // The clock jumps in one step. The play time after it lets the control notice the change.
    engine::Time::AdvanceManualClock(seconds);
    Play(1.5);
  }
  std::size_t CountBoxes() const {
    // Counts what is on the screen, not what OfflineRes computes.
    return control->GetComponentsInChildren<OfflineResBox>().size();
  }
  // Needs a state in which a click opens the dialog, since the result of FindOpen is used
  // unchecked. The half second lets the dialog appear before the tap.
  void Claim() {
    control->OnClick();
    Play(0.5);
    TapOn(*core::FindOpen<OfflineResDialog>(), "claimBtn");
  }

  Counter milk;
  engine::Ref<OfflineResControl> control;
};

TEST_F(IdleGiftsTest, BoxesAccumulateAndOpenWhenClaimed) {
  // One box is on the screen whether it is ready or still filling. The hidden time text shows that
  // this one is ready.
  EXPECT_EQ(CountBoxes(), 1u);
  EXPECT_FALSE(control->GetObject().Find("timeText")->IsActive());
  Pass(2 * BoxTime);
  EXPECT_EQ(CountBoxes(), 3u);
  const std::int64_t before = ResHandler::GetResCnt(ResType::Milk);
  Claim();
  EXPECT_FALSE(core::IsOpen<OfflineResDialog>());
  // The counter shows the old balance until the gifts land on it.
  EXPECT_EQ(milk.origins, std::vector{before});
  // The balance rises at once by 3 * 30 = 90, while the counter is still told the old value.
  EXPECT_EQ(ResHandler::GetResCnt(ResType::Milk), before + 3 * MilkInABox);
  control->OnClick();  // nothing else opens while the boxes do
  EXPECT_FALSE(core::IsOpen<OfflineResDialog>());
  // Long enough for the boxes to open. Then a single box is left, and its time text shows that it
  // is filling.
  Play(4);
  EXPECT_EQ(CountBoxes(), 1u);
  EXPECT_TRUE(control->GetObject().Find("timeText")->IsActive());

  // If the server repeats its state, the game must not take that for a new claim.
  net::ReceivePush("game.idle.v2.sync",
                   fmt::format(R"({{"idleLevel": 1, "claimTime": {}}})",
                               core::Context::Services<OfflineRes>().LastClaimTime));
  Play(1.5);
  // The push repeats the level and the time of the claim, so no second entry may appear.
  EXPECT_EQ(milk.origins.size(), 1u);

  // Without a box there is nothing to claim.
  Claim();
  // The tap had no effect: without a box the dialog stays open.
  EXPECT_TRUE(core::IsOpen<OfflineResDialog>());
  // The box becomes ready while the dialog is open, and the same dialog must then be able to claim
  // it.
  Pass(BoxTime);
  EXPECT_EQ(CountBoxes(), 1u);
  TapOn(*core::FindOpen<OfflineResDialog>(), "claimBtn");
  EXPECT_FALSE(core::IsOpen<OfflineResDialog>());
}

// Otherwise, the counter would keep the old balance.
TEST_F(IdleGiftsTest, GiftsReachCounterAlthoughServerRepeatsState) {
  // Sends the icons that the counter waits for.
  engine::SceneObject::Create("gains").AddComponent<CollectAnimHelper>();
  Claim();
  // Arrives between the claim and the landing of the icons, which is when it could disturb them.
  net::ReceivePush("game.idle.v2.sync",
                   fmt::format(R"({{"idleLevel": 1, "claimTime": {}}})",
                               core::Context::Services<OfflineRes>().LastClaimTime));
  Pass(BoxTime);
  Play(5);
  EXPECT_GT(milk.icons, 0);
  EXPECT_FALSE(control->GetObject().Find("timeText")->IsActive()) << "the next box is ready";
}

TEST_F(IdleGiftsTest, LevelUpMayReduceBoxesWithoutClaim) {
  Pass(2 * BoxTime);
  EXPECT_EQ(CountBoxes(), 3u);
  // At level 1, three boxes stand for at least 5400 seconds. A box of level 5 takes 3600, so the
  // same time is worth just one.
  net::ReceivePush("game.idle.v2.sync",
                   fmt::format(R"({{"idleLevel": 5, "claimTime": {}}})",
                               core::Context::Services<OfflineRes>().LastClaimTime));
  Play(1.5);
  EXPECT_EQ(CountBoxes(), 1u);
  // Fewer boxes look like a claim at first glance, but the time of the last claim is the same, so
  // nothing may be sent to the counter.
  EXPECT_TRUE(milk.origins.empty());
}

TEST_F(IdleGiftsTest, LevelWithoutBoxesShowsNoTimeLeft) {
  auto& table = net::BootConfigManager::Pvp;
  const auto earlier = table.GetValue();
  // Changes a copy, so that `earlier` keeps the original values for the last line.
  auto changed = std::make_shared<net::PvpCfgBundle>(*earlier);
  changed->IdleRewardCfg.front().BoxLimit = 0;
  table.SetValue(changed);
  Pass(BoxTime);
  // With a limit of 0 there is no next box, so there is no time to show, however long the player
  // waits.
  EXPECT_FALSE(control->GetComponentInChildren<OfflineResTip>());
  control->OnClick();
  Play(0.5);
  const auto* const dialog = core::FindOpen<OfflineResDialog>();
  ASSERT_TRUE(dialog);
  EXPECT_FALSE(dialog->GetObject().Find("claimBtn")->IsActive());
  EXPECT_EQ(dialog->GetObject().Find("bottomTipText")->GetComponent<engine::Text>()->GetText(),
            engine::Localise("label_mail_no_reward"));
  table.SetValue(earlier);
}

TEST_F(IdleGiftsTest, BoxesAreCountedFromTheLastClaim) {
  OfflineRes& gifts = core::Context::Services<OfflineRes>();
  struct Case {
    // `left` is the time until the next box, or -1 once the limit is reached. 9000 seconds at
    // level 5 make 2 boxes and leave 2 * 3600 + 3600 - 9000 = 1800; 20,000 would make 5, but the
    // limit is 4. A claim 5000 seconds in the future gives no box and 3600 + 5000 = 8600 to wait.
    // Level 99 falls back to boxes of 7200 seconds, and level -1 to those of 1800.
    std::int32_t level, passed, boxes, left;
  };
  // Level 5 has 4 boxes of an hour each. Unknown levels count as the nearest known level.
  for (const Case& one :
       {Case{5, 9000, 2, 1800}, Case{5, 20'000, 4, -1}, Case{5, 0, 0, 3600},
        Case{5, -5000, 0, 8600}, Case{99, 7300, 1, 7100}, Case{-1, 1900, 1, 1700}}) {
    SCOPED_TRACE(one.passed);
    gifts.Level = one.level;
    gifts.LastClaimTime = core::TimeKit::GetServerTime() - one.passed;
    EXPECT_EQ(gifts.GetOwnedBoxCnt(), one.boxes);
    EXPECT_EQ(gifts.GetLeftTimeForNextBox(), one.left);
  }
}

}  // namespace
}  // namespace racer::economy
