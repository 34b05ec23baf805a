/*
 * Tests the task lists in two ways. TasksTest feeds handwritten pushes to the TaskManager and
 * checks its lists, change reports, red dots and requests, with no server behind it.
 * TaskScreenTest runs against the local server: actions are counted there, the login steps bring
 * the result to the client, and taps on the open screen send claims back. Its checks mostly
 * compare the rows on screen with the tasks in the manager, so the two must agree after each
 * change.
 */
#include "server/progression/tasks.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/kits/time_kit.h"
#include "economy/resources/currency_manager.h"
#include "engine/text/text.h"
#include "progression/tasks/task_click_handler.h"
#include "progression/tasks/task_panel_view.h"
#include "progression/tasks/tasks_screens.h"
#include "server/items.h"
#include "support/served_player_test.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::progression {
namespace {

using core::Context;
using economy::RewardStatus;

class TasksTest : public test::PlayerTest {
 public:
  // Turns the changes of one notification into one string such as "op:13 op:14 ", so the size of
  // `received` is the number of notifications. It must be public: a test class derived from this
  // one may not form &TasksTest::Record from a protected member.
  void Record(const std::vector<TaskChange>& changes) {
    std::string all;
    for (const TaskChange& change : changes) {
      all += fmt::format("{}:{} ", static_cast<int>(change.OpType), change.Task->TaskId);
    }
    received.push_back(all);
  }

 protected:
  TasksTest() {
    // Task 13 is complete and claimable. The others stand at 2/10, 1/4 and 2/8, so 11 and 10 tie
    // at a quarter. Group 9 ended long ago and has no tasks. The tests below rely on these
    // numbers.
    Push("event.task.sync", R"({"items": [
      {"taskGroupId": 1, "showPos": 1, "details": [
        {"taskGroupId": 1, "taskId": 12, "prog": 10, "curProg": 2},
        {"taskGroupId": 1, "taskId": 11, "prog": 4, "curProg": 1},
        {"taskGroupId": 1, "taskId": 13, "prog": 5, "curProg": 5, "status": 1},
        {"taskGroupId": 1, "taskId": 10, "prog": 8, "curProg": 2}]},
      {"taskGroupId": 9, "showPos": 2, "endTime": 1000, "details": []}]})");
  }
  TaskManager& tasks = Context::Services<TaskManager>();
  std::vector<std::string> received;  // the changes in each push

  // Returns the ids of group 1 in the manager's own order, which is what the sorting test checks.
  std::vector<int> ListTasks() {
    std::vector<int> ids;
    for (const TaskPtr& task : tasks.GetTaskList(1)) ids.push_back(task->TaskId);
    return ids;
  }
  static int GetDots() {
    return Context::Services<ui::RedDotManager>().GetDotNum(ui::RedDotConst::HomeTasks);
  }
};

TEST_F(TasksTest, MostAdvancedTasksComeFirst) {
  // The claimable task leads, then the share of progress decides: 0.25 for 10 and 11, 0.2 for 12.
  // The tie goes to the lower id, not to the order of arrival, since the push names 11 before 10.
  EXPECT_EQ(ListTasks(), (std::vector{13, 10, 11, 12}));
  EXPECT_EQ(tasks.GetTaskGroups(TaskType::All).size(), 1u) << "must not list an expired group";
  EXPECT_TRUE(tasks.IsClaimable(1));
  EXPECT_FALSE(tasks.IsClear(1));
  // Unknown groups and tasks give an empty list and no value, so callers can ask without checking
  // first.
  EXPECT_TRUE(tasks.GetTaskList(77).empty());
  EXPECT_EQ(tasks.FindStatus(1, 77), std::nullopt);
}

TEST_F(TasksTest, ChangesOfOnePushAreReportedTogether) {
  tasks.Listener.OnTaskChanged += engine::Bind<&TasksTest::Record>(this);
  // Two of the four changes are valid. Task 99 is an update of a task that is not in the list, and
  // group 88 does not exist, so both are dropped without stopping the others.
  Push("event.task.change", R"({"details": [
    {"opType": 2, "details": {"taskGroupId": 1, "taskId": 13, "prog": 5, "curProg": 5, "status": 2}},
    {"opType": 1, "details": {"taskGroupId": 1, "taskId": 14, "prog": 9, "curProg": 5}},
    {"opType": 2, "details": {"taskGroupId": 1, "taskId": 99, "prog": 5}},
    {"opType": 1, "details": {"taskGroupId": 88, "taskId": 1, "prog": 5}}]})");
  ASSERT_EQ(received.size(), 1u);
  EXPECT_EQ(received[0],
            fmt::format("{}:13 {}:14 ", static_cast<int>(pb::Update), static_cast<int>(pb::Add)));
  EXPECT_EQ(tasks.FindStatus(1, 13), RewardStatus::Claimed);
  // Task 13 is now claimed and the new task 14 stands at 5 of 9, so nothing is left to claim.
  EXPECT_FALSE(tasks.IsClaimable(1));
}

// A task with several targets keeps its id, and may have reached the next target already.
TEST_F(TasksTest, MultiTargetTaskIsClaimedStepByStep) {
  const auto claim = [&] {
    // Looks the task up on each call, because a push may have replaced it since the last one.
    tasks.OnClaimTask(*tasks.FindTask(1, 13));
    Run(0.1);
  };
  claim();
  claim();  // ignored: the first claim is in progress
  // The same id comes back with the next target, 8 of 8, already claimable. This update must end
  // the block set by the first claim, or the third claim would be ignored like the second.
  Push("event.task.change", R"({"details": [{"opType": 2, "details":
      {"taskGroupId": 1, "taskId": 13, "prog": 8, "curProg": 8, "status": 1}}]})");
  Run(0.1);
  claim();
  const std::string request = R"(task.claim {"taskGroupId":1,"taskId":13})";
  // Three claims, two requests: the second claim sent nothing.
  EXPECT_EQ(TakeRequests(2), (Requests{request, request}));
}

TEST_F(TasksTest, ProgressIsReportedToLobbyOnce) {
  const auto advance = [](int progress) {
    Push("event.task.change", fmt::format(R"({{"details": [{{"opType": 2, "details":
           {{"taskGroupId": 1, "taskId": 12, "prog": 10, "curProg": {}}}}}]}})",
                                          progress));
  };
  // Throws away what the first sync has collected, so that only the two advances below count.
  tasks.CleanProcessUpdate();
  advance(4);
  advance(7);
  const auto progress = tasks.CleanProcessUpdate();
  // Two pushes for one task give one entry. Its CurProg is 2, the value before the first push and
  // not 4 or 7, so the entry covers the whole step from 2 to 7.
  ASSERT_EQ(progress.size(), 1u);
  EXPECT_EQ(progress[0].TaskId, 12);
  EXPECT_EQ(progress[0].CurProg, 2);
  // Reading the progress also clears it, so a second call must find nothing.
  EXPECT_TRUE(tasks.CleanProcessUpdate().empty());
}

TEST_F(TasksTest, GroupRefreshUpdatesRedDot) {
  EXPECT_GT(GetDots(), 0);
  // A refresh replaces the whole group. Task 13 is missing from the new list, and with it goes the
  // only claimable task, so the dot must vanish.
  Push("--task.group.refresh", R"({"taskGroupId": 1, "showPos": 1, "details": [
      {"taskGroupId": 1, "taskId": 12, "prog": 10, "curProg": 2}]})");
  EXPECT_EQ(GetDots(), 0);
}

TEST_F(TasksTest, ExcludedGroupsShowNoRedDot) {
  EXPECT_GT(GetDots(), 0);
  tasks.AddNoRedDotGroup({1});
  // Counts again with group 1 left out. It holds the only claimable task, so no dot remains.
  tasks.CheckRedDot();
  EXPECT_EQ(GetDots(), 0);
}

// The task screen, against the local server.
class TaskScreenTest : public test::ServedPlayerTest {
 protected:
  // Searches the open dialog anew on each call, so the result reflects the rows present at that
  // moment. The dialog must be open.
  static std::vector<TaskItemView*> FindRows() {
    return core::FindOpenNamed("TaskTabListDialog")
        ->GetObject()
        .GetComponentsInChildren<TaskItemView>();
  }
  // Claimed tasks stay in the manager's list but get no row, so they are left out when the list is
  // compared with the screen.
  static std::size_t CountOpen() {
    const auto& all = Context::Services<TaskManager>().GetTaskList(TaskGroupData::Career);
    return std::ranges::count_if(
        all, [](const TaskPtr& task) { return task->Status != RewardStatus::Claimed; });
  }
  // Reads the balance the client knows, so a change shows up here only after the server's answer
  // has arrived.
  static int GetBalance(const core::RewardData& reward) {
    return economy::ResHandler::GetResCnt(reward.ItemId);
  }
};

TEST_F(TaskScreenTest, ClaimPaysAndShowsNextTask) {
  const auto& tasks = Context::Services<TaskManager>();
  server::CountAction(GetServerPlayer(), server::TaskAction::race, 6);
  // Running the login steps brings the races counted on the server into the client's task list
  // before the screen opens.
  server::LoginStep::RunAll(GetServerPlayer());
  Play(0.1);
  core::Open<TaskTabListDialog>();
  Play(3);
  ASSERT_EQ(FindRows().size(), CountOpen());
  const TaskPtr first = tasks.GetTaskList(TaskGroupData::Career).front();
  // The six races must have completed a task, and the sorting puts it first, so the top row is the
  // one with a claim button.
  ASSERT_EQ(first->Status, RewardStatus::CanClaim);
  const core::RewardData& pay = first->Rewards.at(0);
  const int before = GetBalance(pay);
  TapOn(*FindRows().front(), "claim");
  TapOn(*FindRows().front(), "claim");  // the row is already leaving
  Play(3);
  // Two taps but one payment: the balance must rise by a single ItemCnt.
  EXPECT_EQ(GetBalance(pay), before + pay.ItemCnt);
  EXPECT_EQ(tasks.FindStatus(TaskGroupData::Career, first->TaskId), RewardStatus::Claimed);
  EXPECT_EQ(FindRows().size(), CountOpen());
}

TEST_F(TaskScreenTest, GroupRefreshDuringClaimShowsTimeLeft) {
  server::CountAction(GetServerPlayer(), server::TaskAction::race, 6);
  server::LoginStep::RunAll(GetServerPlayer());
  Play(0.1);
  core::Open<TaskTabListDialog>();
  Play(3);
  TapOn(*FindRows().front(), "claim");
  // Short enough that the claimed row is still on its way out when the group is replaced.
  Play(0.1);
  pb::TaskGroupSync group;
  group.set_taskgroupid(TaskGroupData::Career);
  // Ends two hours from now, close enough for the remaining time to be shown.
  group.set_endtime(static_cast<std::int32_t>(core::TimeKit::GetServerTime()) + 7200);
  GetServerPlayer().Push(net::WsClientEvents::TaskGroupRefresh, group);
  Play(3);
  const auto& time = *core::FindOpenNamed("TaskTabListDialog")->GetObject().Find("time");
  EXPECT_TRUE(time.IsActiveInHierarchy());
  // The largest signed 32-bit number is 2,147,483,647, so this end lies beyond it. The label must
  // be hidden and not show a wrapped time.
  group.set_endtime(4'000'000'000);  // later than the clock can show
  GetServerPlayer().Push(net::WsClientEvents::TaskGroupRefresh, group);
  Play(3);
  EXPECT_FALSE(time.IsActiveInHierarchy());
}

TEST_F(TaskScreenTest, AllCompletedTasksCanBeClaimedAtOnce) {
  server::CountAction(GetServerPlayer(), server::TaskAction::race, 6);
  // Counting a win besides the races completes tasks of more than one kind, which gives the button
  // several to claim.
  server::CountAction(GetServerPlayer(), server::TaskAction::win, 1);
  server::LoginStep::RunAll(GetServerPlayer());
  Play(0.1);
  const auto& tasks = Context::Services<TaskManager>();
  core::Open<TaskTabListDialog>();
  Play(1);
  ASSERT_TRUE(tasks.IsClaimable(TaskGroupData::Career));
  const std::size_t before = tasks.GetTaskList(TaskGroupData::Career).size();
  TapOn(*core::FindOpenNamed("TaskTabListDialog"), "claimAllBtn");
  Play(4);
  // Claimed tasks stay in the list, so it can grow only if the next tasks were added.
  EXPECT_GT(tasks.GetTaskList(TaskGroupData::Career).size(), before) << "must add the next tasks";
  EXPECT_EQ(FindRows().size(), CountOpen());
}

TEST_F(TaskScreenTest, OpenListShowsTasksOfNextDay) {
  constexpr int Level = 501;
  server::Rewards experience;
  server::AddReward(experience, Level, 3000);
  server::ChangeBalances(GetServerPlayer(), experience);
  core::Open<TaskTabListDialog>();
  Play(1);
  TapOn(*core::FindOpenNamed("TaskTabListDialog"), "daily");
  // Joins the names as the rows show them, from top to bottom. The list below is built the same
  // way from the manager, so comparing the two checks content and order.
  const auto getTasks = [] {
    std::string tasks;
    for (const TaskItemView* row : FindRows()) {
      tasks += row->GetObject().Find("nameText")->GetComponent<engine::Text>()->GetText() + "\n";
    }
    return tasks;
  };
  const auto list = [] {
    std::string tasks;
    for (const auto& task : Context::Services<TaskManager>().GetTaskList(TaskGroupData::Daily)) {
      tasks += TaskExt::GetTaskName(*task) + "\n";
    }
    return tasks;
  };
  const std::string yesterday = getTasks();
  EXPECT_EQ(yesterday, list());
  // The day begins while the connection is down, so the new tasks arrive with the next login.
  engine::Time::AdvanceManualClock(86400);
  server::LoginStep::RunAll(GetServerPlayer());
  Play(5);
  // Needed besides the next check: if neither the manager nor the screen had changed, the two
  // would still be equal.
  EXPECT_NE(getTasks(), yesterday);
  EXPECT_EQ(getTasks(), list());
}

// The list is hidden while a group without open tasks is shown.
TEST_F(TaskScreenTest, TasksAreListedAfterAnEmptyGroup) {
  server::Rewards experience;
  server::AddReward(experience, core::ResType::PlayerExp, 3000);
  server::ChangeBalances(GetServerPlayer(), experience);
  pb::TaskGroupSync career;
  career.set_taskgroupid(TaskGroupData::Career);
  // The refresh carries no tasks, which leaves the career group empty.
  GetServerPlayer().Push(net::WsClientEvents::TaskGroupRefresh, career);
  Play(0.1);
  core::Open<TaskTabListDialog>();
  Play(1);
  EXPECT_TRUE(FindRows().empty());
  TapOn(*core::FindOpenNamed("TaskTabListDialog"), "daily");
  Play(0.5);
  ASSERT_FALSE(FindRows().empty());
  // Counting the rows is not enough: rows made while the list was hidden could exist without a
  // proper height and so be invisible.
  for (const TaskItemView* row : FindRows()) EXPECT_GT(row->GetRect().GetHeight(), 100);
}

TEST_F(TaskScreenTest, PanelShowsAllGroupsOfAType) {
  auto& panel = *Show(R"(<Use template="tasks/panel" name="panel"/>)")
                     .GetComponentInChildren<TaskPanelView>();
  const auto countRows = [&] {
    return panel.GetObject().GetComponentsInChildren<TaskItemView>().size();
  };
  panel.Setup(TaskType::MainLevel, {});
  Play(0.5);
  const std::size_t careerTasks = countRows();
  // The career tasks are the ones shown for MainLevel, which is why CountOpen fits here as well.
  EXPECT_EQ(careerTasks, CountOpen());
  server::CountAction(GetServerPlayer(), server::TaskAction::race, 6);
  server::LoginStep::RunAll(GetServerPlayer());
  Play(0.5);
  TapOn(panel, "claim");
  Play(3);
  EXPECT_EQ(countRows(), CountOpen());
  // Sets up the same panel a second time. Group views left over from the first setup would make
  // the count below too high.
  panel.Setup(TaskType::All, {});
  Play(0.5);
  EXPECT_EQ(panel.GetObject().GetComponentsInChildren<TaskGroupView>().size(),
            Context::Services<TaskManager>().GetTaskGroups(TaskType::All).size());
}

TEST_F(TaskScreenTest, DestroyedHiddenPanelRemovesGuideTarget) {
  auto& panel = *Show(R"(<Use template="tasks/panel" name="panel"/>)")
                     .GetComponentInChildren<TaskPanelView>();
  server::CountAction(GetServerPlayer(), server::TaskAction::race, 6);
  server::LoginStep::RunAll(GetServerPlayer());
  Play(0.1);
  // Hides the panel before Setup, so the guide target is registered while the panel is inactive.
  // It must be removed on destruction all the same, or the guide would point to an object that is
  // gone.
  panel.GetObject().SetActive(false);
  panel.Setup(TaskType::MainLevel, {});
  EXPECT_TRUE(CommonGuideClick::GetClick(net::GuidePipelineType::TaskClaim, 2));
  engine::Destroy(&panel.GetObject());
  Play(0.1);
  EXPECT_FALSE(CommonGuideClick::GetClick(net::GuidePipelineType::TaskClaim, 2));
}

TEST_F(TasksTest, RefreshingTaskAsksForConfirmation) {
  using Click = TaskClickType;
  // In the order of the list, entry 0 is the claimable task 13 and entry 1 is task 10 at 2 of 8.
  const auto& list = tasks.GetTaskList(1);
  int gone = 0;
  // Sends nothing, as task 10 is not complete. The same click on task 13 sends the claim that is
  // checked at the end.
  TaskClickHandler::OnItemClick(list[1], Click::Seek);  // not complete
  TaskClickHandler::OnItemClick(list[0], Click::Seek);
  TaskClickHandler::OnItemClick(list[1], Click::Jump, [&] { ++gone; });
  EXPECT_EQ(gone, 0) << "must stay on the screen if the task has no link";
  TaskClickHandler::OnItemClick(list[1], Click::Refresh);
  auto* const question = core::FindOpen<core::CommonMsgDialog>();
  ASSERT_TRUE(question);
  // The refresh request goes out with this confirmation, which is why it comes after the claim in
  // the list.
  question->OnPositiveBtnClick();
  EXPECT_EQ(TakeRequests(2), (Requests{R"(task.claim {"taskGroupId":1,"taskId":13})",
                                       R"(task.refresh {"taskGroupId":1,"taskId":10})"}));
}

}  // namespace
}  // namespace racer::progression
