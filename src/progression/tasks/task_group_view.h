#pragma once

#include "progression/tasks/task_item_view.h"
#include "progression/tasks/task_manager.h"

namespace racer::progression {

// The tab of a task group.
class TaskTabItem : public engine::Component {
 public:
  std::int32_t GetGroupId() const { return groupId; }
  void Setup(bool isSelected);

 private:
  engine::Ref<engine::SceneObject> selectedGroup, unSelectedGroup, redDot;
  std::int32_t groupId = 0;

  BOOST_DESCRIBE_CLASS(TaskTabItem, (Component), (), (),
                       (selectedGroup, unSelectedGroup, redDot, groupId))
};

// The tasks of a group, with tabs to select another group. Claimed tasks leave the list and new
// ones enter it with an animation. Taps are ignored while it runs.
class TaskGroupView : public engine::Component {
 public:
  std::function<void()> OnClose;  // called when the player follows a task to its screen

  // Opens the first tab with a reward to claim.
  void SetUp();
  void SetGroup(std::int32_t id);
  void TabClick(int index) { SetGroup(tabItems.at(index)->GetGroupId()); }
  void OnClaimAllClick();

  void OnCreated() override;
  void OnDestroyed() override { LeaveCountDown(); }

 private:
  void OnItemClick(const TaskPtr& task, TaskItemView::ClickType type);
  void OnTaskChanged(const std::vector<TaskChange>& changes);
  void OnGroupChanged(const TaskGroupData& group);
  void OnAllChanged(const std::vector<const TaskGroupData*>&);

  void UpdateView();
  void UpdateTabs();
  void UpdateTasks();
  void ShowTasks(const std::vector<TaskPtr>& tasks);
  // Adds the tasks that were claimed since the last update, at their old positions.
  std::vector<TaskPtr> AddClaimed(std::vector<TaskPtr> tasks) const;
  void OnAniEnd();

  void JoinCountDown();
  void LeaveCountDown();
  void ShowTimeLeft(std::int32_t seconds);

  engine::Ref<engine::SceneObject> time, emptyView, btnMask, claimAllBtn, taskContent, taskList;
  engine::Ref<engine::Text> timeText, lockMsg;
  std::vector<engine::Ref<TaskTabItem>> tabItems;
  engine::Ref<TaskItemView> viewTemplate;

  std::int32_t groupId = 0;
  std::vector<TaskPtr> shownTasks;  // last shown tasks of the group
  bool isFresh = true;              // the group has not been shown yet
  int runningAnis = 0;              // running animations; at 0, changes are shown
  std::string countDownKey;
  std::optional<ui::InstantiatePool<TaskItemView>> taskPool;

  BOOST_DESCRIBE_CLASS(TaskGroupView, (Component), (TabClick, OnClaimAllClick), (),
                       (time, emptyView, btnMask, claimAllBtn, taskContent, taskList, timeText,
                        lockMsg, tabItems, viewTemplate))
};

}  // namespace racer::progression
