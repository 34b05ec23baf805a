#pragma once

#include "progression/tasks/task_item_view.h"
#include "progression/tasks/task_manager.h"

namespace racer::progression {

// A group's tab.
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

// The tasks of a group, and tabs to choose another one. What is claimed leaves the list before the
// player's eyes, and what comes grows into it; meanwhile taps do nothing.
class TaskGroupView : public engine::Component {
 public:
  std::function<void()> OnClose;  // the player follows a task to where it is done

  // Begins with the first tab where something is due.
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
  // Those of the last time that were claimed since, at their places.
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
  std::vector<TaskPtr> shownTasks;  // of that group; empty at first
  bool isFresh = true;              // nothing of the group was shown yet
  int runningAnis = 0;              // what changes meanwhile shows when they have ended
  std::string countDownKey;
  std::optional<ui::InstantiatePool<TaskItemView>> taskPool;

  BOOST_DESCRIBE_CLASS(TaskGroupView, (Component), (TabClick, OnClaimAllClick), (),
                       (time, emptyView, btnMask, claimAllBtn, taskContent, taskList, timeText,
                        lockMsg, tabItems, viewTemplate))
};

}  // namespace racer::progression
