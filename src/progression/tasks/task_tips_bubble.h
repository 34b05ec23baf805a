#pragma once

#include "engine/task/task.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"
#include "progression/tasks/task_manager.h"
#include "ui/home/home_layout.h"
#include "ui/widgets/wrapped_slider.h"

namespace racer::progression {

// Shows the tasks that have advanced since the player was last at home, one after another, while
// nothing covers the lobby. Template: home/task_tip.
class TaskTipsBubble : public engine::Component, public ui::HomeLayoutBase {
 public:
  void Refresh() override;

 private:
  engine::Task<> ShowTasks();
  // Returns false if the task must not be shown, for example because its reward has been claimed.
  bool ShowTask(const TaskProgress& progress);

  engine::Ref<ui::WrappedSlider> slider;
  engine::Ref<engine::Text> msg, prog;
  engine::Ref<engine::CanvasGroup> bubble;
  std::vector<TaskProgress> unseen;
  engine::TaskId showing = 0;
  engine::Tween innerTween;

  BOOST_DESCRIBE_CLASS(TaskTipsBubble, (Component), (), (), (slider, msg, prog, bubble))
};

}  // namespace racer::progression
