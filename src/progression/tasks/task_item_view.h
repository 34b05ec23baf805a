#pragma once

#include <functional>
#include <optional>

#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_element.h"
#include "engine/ui/shape.h"
#include "progression/guide/common_guide_click.h"
#include "progression/tasks/task_data.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::progression {

// A reward of a task. Template: tasks/reward.
class TaskRewardItem : public engine::Component {
 public:
  void Setup(const core::RewardData& reward, bool isClaimable);
  void ShowBubbleTip();

 private:
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Shape> Bg;
  engine::Ref<engine::Text> countText;
  std::vector<std::string> BgColor;  // [0] in progress, [1] claimable
  core::RewardData rwData;

  BOOST_DESCRIBE_CLASS(TaskRewardItem, (Component), (ShowBubbleTip), (),
                       (Icon, Bg, countText, BgColor))
};

// A task with its progress and rewards. Golden if it can be claimed. Template: tasks/item.
class TaskItemView : public engine::Component, public ICommonGuideClick {
 public:
  using ClickType = TaskClickType;
  std::function<void(const TaskPtr&, ClickType)> onClick;

  void Setup(TaskPtr task, bool canRefresh);
  // Animate the task into or out of the list. `onEnd` runs at the end.
  void PlayAppear(float delay, std::function<void()> onEnd);
  void PlayClaim(float delay, std::function<void()> onEnd);

  void OnClickEvent();
  void OnRefreshClick() { onClick(taskData, ClickType::Refresh); }

  net::GuidePipelineType GetType() const override { return net::GuidePipelineType::TaskClaim; }
  int GetStep() const override { return 2; }
  engine::RectTransform* GetClickTransform() const override { return &GetRect(); }
  ui::AnimatedButton* GetClickButton() const override { return claimButton.Get(); }

  void OnDisabled() override;

 private:
  void ShowRewards(bool isClaimable);
  void SetSize(float share, float contentScale);

  engine::Ref<engine::SceneObject> normalBg, claimBg, claimPar, refreshBtn, goButton;
  engine::Ref<ui::AnimatedButton> claimButton;
  engine::Ref<engine::Text> nameText, text, progressText, targetText, slash;
  engine::Color norColor, canClaimColor;  // text colors of the progress
  engine::Ref<engine::RectTransform> content;
  engine::Ref<engine::LayoutElement> layout;
  engine::Ref<engine::SceneObject> container;
  engine::Ref<TaskRewardItem> rewardTemplate;

  TaskPtr taskData;
  std::optional<ui::InstantiatePool<TaskRewardItem>> rewardPool;
  engine::Tween aniTween;
  float height = 0;  // in the list; 0 before the first Setup

  BOOST_DESCRIBE_CLASS(TaskItemView, (Component), (OnClickEvent, OnRefreshClick), (),
                       (normalBg, claimBg, claimPar, refreshBtn, goButton, claimButton, nameText,
                        text, progressText, targetText, slash, norColor, canClaimColor, content,
                        layout, container, rewardTemplate))
};

}  // namespace racer::progression
