/*
 * Checks the home scene as a player would see it. The fixture loads the scene and waits for its
 * UI. The tests then look up scene objects by name, open and close dialogs and feed in JSON
 * messages through ReceivePush. Screens slide and open over time, so checks are separated by Run,
 * which lets time pass, or by WaitFor, which polls a condition. The tests rely on the state after
 * loading, with the race tab open and the shop locked.
 */
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/dialog.h"
#include "core/dialog/tips_dialog.h"
#include "economy/resources/currency_manager.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "home/lobby/home_tab_controller.h"
#include "modes/pvp/pvp_screens.h"
#include "net/push/receive_push.h"
#include "progression/tasks/tasks_screens.h"
#include "support/game_test.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::home {

using ui::HomeUI;

namespace {

using net::ModuleType;

// The player at home, on the tab with the race button.
class LobbyTest : public test::GameTest {
 protected:
  LobbyTest() {
    engine::Scene::Instance().Load("First");
    EXPECT_TRUE(WaitFor([] { return IsHome() && HomeUI::InsHome(); }));
    // Gives dialogs that open at the start time to appear, so that closing them all leaves a bare
    // lobby for the test.
    Run(1);
    core::Dialog<>::CloseAllDialogs();
  }
  // The named object must exist on the current screen and carry a T, since both pointers are
  // dereferenced unchecked.
  template <class T>
  static T& Find(std::string_view name) {
    engine::SceneObject* found = ui::SceneMag::Instance().GetCurrent()->Find(name);
    return *found->GetComponent<T>();
  }
  static HomeTabController& GetTabs() { return Find<HomeTabController>("homeTab"); }
  // A tab at rest has x = 0 whether it is open or closed, so the position alone does not tell
  // which tab is open. IsTouchable covers that.
  static float GetX(ModuleType tab) {
    return GetTabs().GetPanel(tab)->GetRect().GetAnchoredPosition().x;
  }
  static bool IsTouchable(ModuleType tab) {
    return engine::CanvasGroup::IsInteractable(GetTabs().GetPanel(tab)->GetObject());
  }
};

TEST_F(LobbyTest, TabsSlideInAndIgnoreTouchesWhileClosed) {
  EXPECT_TRUE(GetTabs().IsShow(ModuleType::Pvp));
  GetTabs().ShowPanel(ModuleType::AthleteList, true, nullptr);
  // Stops partway through the slide: the new tab is still left of its place and the old one has
  // been pushed to the right.
  Run(0.1);
  EXPECT_LT(GetX(ModuleType::AthleteList), 0);
  EXPECT_GT(GetX(ModuleType::Pvp), 0);
  // The player goes back before the tab has arrived.
  GetTabs().ShowPanel(ModuleType::Pvp, true, nullptr);
  // No time has passed since the call, so the interrupted tab must be put back at once. The race
  // tab still slides in from the right afterwards.
  EXPECT_EQ(GetX(ModuleType::AthleteList), 0);
  Run(0.1);
  EXPECT_GT(GetX(ModuleType::Pvp), 0);
  Run(0.5);
  EXPECT_EQ(GetX(ModuleType::Pvp), 0);
  EXPECT_TRUE(IsTouchable(ModuleType::Pvp));
  EXPECT_FALSE(IsTouchable(ModuleType::AthleteList));
}

TEST_F(LobbyTest, LockedTabShowsMessageAndStaysClosed) {
  auto* const shop = Find<NavBar>("navBar").GetItemByType(ModuleType::Shop);
  shop->Onclick();
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  EXPECT_TRUE(GetTabs().IsShow(ModuleType::Pvp));
  // A locked event is not offered.
  EXPECT_FALSE(engine::Scene::Instance()
                   .Find("HomeItemTimingRace(Clone)")
                   ->Find("item")
                   ->IsActiveInHierarchy());
  EXPECT_FALSE(Find<engine::Text>("bpNameText").GetText().empty());
  // A filled text on an inactive object would be invisible, so both are checked.
  EXPECT_TRUE(Find<engine::Text>("bpNameText").GetObject().IsActiveInHierarchy());
  // There is no platform to sign in with, so the account settings have no red dot.
  const auto& dots = core::Context::Services<ui::RedDotManager>();
  EXPECT_EQ(dots.GetDotNum(ui::RedDotConst::HomeSettingAccount), 0);
}

TEST_F(LobbyTest, FeaturesUnlockWhileLevelUpDialogIsOpen) {
  // Searches in two steps because an icon name is looked up within one part of the lobby, here the
  // shop or the claw.
  const auto isShown = [](std::string_view part, std::string_view name) {
    return ui::SceneMag::Instance().GetCurrent()->Find(part)->Find(name)->IsActiveInHierarchy();
  };
  // Without these two checks, the ones after the push could pass although nothing had changed.
  ASSERT_TRUE(isShown("shop", "lockIcon"));
  ASSERT_FALSE(isShown("claw", "redDot"));
  net::ReceivePush("game.item.sync", R"({"currencyBalance": {"501": 3000, "1301": 20}})");
  ASSERT_TRUE(WaitFor([] { return core::FindOpenNamed("PlayerLevelUpgradeDialog"); }))
      << (core::Dialog<>::GetTop() ? core::Dialog<>::GetTop()->GetName() : "nothing")
      << " is open instead, with experience "
      << economy::ResHandler::GetResCnt(core::ResType::PlayerExp);
  // The dialog is still open here, so the lobby behind it must refresh without waiting for it to
  // close.
  EXPECT_FALSE(isShown("shop", "lockIcon"));
  EXPECT_TRUE(isShown("claw", "redDot"));
}

TEST_F(LobbyTest, ReappearsOnceAllScreensAreClosed) {
  core::Open<modes::PvpRankTabsDialog>();
  core::Open<progression::TaskTabListDialog>();
  Run(1);
  // Closes the dialog that was opened first. The second one still covers the lobby, which must not
  // count as showing yet.
  core::Close<modes::PvpRankTabsDialog>();
  Run(0);
  EXPECT_FALSE(HomeUI::InsHome()->OnShowing());
  core::Close<progression::TaskTabListDialog>();
  Run(0);
  EXPECT_TRUE(HomeUI::InsHome()->OnShowing());
  const auto& bar = Find<NavBar>("navBar").GetRect();
  // The bar starts below its place when the lobby returns and has reached y = 0 half a second
  // later.
  EXPECT_LT(bar.GetAnchoredPosition().y, 0);
  Run(0.5);
  EXPECT_EQ(bar.GetAnchoredPosition().y, 0);
}

// As after a race of an event, which leads back to the event's own screen.
TEST_F(LobbyTest, ProgressOfTasksWaitsUntilPlayerSeesLobby) {
  const auto isShown = [] { return Find<engine::CanvasGroup>("bubble").GetAlpha() > 0; };
  // Task 101 needs 4 and the change reports 2 reached, which the bubble would show as "2/4".
  net::ReceivePush("event.task.sync", R"({"items": [{"taskGroupId": 1, "details": [
      {"taskGroupId": 1, "taskId": 101, "prog": 4}]}]})");
  net::ReceivePush("event.task.change", R"({"details": [{"opType": 2, "details":
      {"taskGroupId": 1, "taskId": 101, "prog": 4, "curProg": 2}}]})");
  core::Open<modes::PvpRankTabsDialog>();
  Run(0.1);
  core::Close<modes::PvpRankTabsDialog>();
  Run(0);  // the lobby appears
  // The lobby was visible for just one step of no duration, so covering it again must hold the
  // bubble back.
  core::Open<modes::PvpRankTabsDialog>();
  Run(1);
  HomeUI::InsHome()->ModuleShowImmediately(ModuleType::AthleteList);
  // Leaves ample time for the bubble to appear by mistake while another tab is in front.
  Run(3);
  EXPECT_FALSE(isShown());
  HomeUI::InsHome()->ModuleShowImmediately(ModuleType::Pvp);
  core::Open<core::CommonMsgDialog>(core::CommonMsgDialogCtx());
  Run(1);
  EXPECT_FALSE(isShown()) << "must not start behind a message";
  core::Close<core::CommonMsgDialog>();
  // Nothing is pushed again, so the progress reported at the beginning must have been kept through
  // all the interruptions.
  EXPECT_TRUE(WaitFor(isShown));
}

// The message about a new level opens once the points have been counted.
TEST_F(LobbyTest, ProgressOfTasksContinuesAfterNewLevel) {
  // Compares the text as well as the visibility, to tell the two tasks apart: "2/4" belongs to
  // task 101 and "2/5" to task 102.
  const auto isShown = [](std::string_view progress) {
    const auto& bubble = Find<engine::CanvasGroup>("bubble");
    return bubble.GetAlpha() > 0 &&
           bubble.GetObject().Find("prog")->GetComponent<engine::Text>()->GetText() == progress;
  };
  net::ReceivePush("event.task.sync", R"({"items": [{"taskGroupId": 1, "details": [
      {"taskGroupId": 1, "taskId": 101, "prog": 4}, {"taskGroupId": 1, "taskId": 102, "prog": 5}]}]})");
  net::ReceivePush("event.task.change", R"({"details": [
      {"opType": 2, "details": {"taskGroupId": 1, "taskId": 101, "prog": 4, "curProg": 2}},
      {"opType": 2, "details": {"taskGroupId": 1, "taskId": 102, "prog": 5, "curProg": 2}}]})");
  core::Open<modes::PvpRankTabsDialog>();
  Run(0.1);
  core::Close<modes::PvpRankTabsDialog>();
  ASSERT_TRUE(WaitFor([&] { return isShown("2/4"); }));
  // Arrives while the first task is on display and the second still waits for its turn.
  net::ReceivePush("game.item.sync", R"({"currencyBalance": {"501": 3000}})");
  ASSERT_TRUE(WaitFor([] { return core::FindOpenNamed("PlayerLevelUpgradeDialog"); }));
  Run(3);
  EXPECT_TRUE(WaitFor([&] {
    // Runs on each poll, so dialogs that open one after another cannot keep the second task
    // hidden.
    core::Dialog<>::CloseAllDialogs();
    return isShown("2/5");
  }));
}

}  // namespace
}  // namespace racer::home
