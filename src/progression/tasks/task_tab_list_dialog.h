/*
 * Declares the dialog that joins a task panel with a coach and totals pass points until it closes.
 * References and engine::Ref members need only the forward declarations, so the task headers stay
 * out.
 */
#pragma once

#include "core/dialog/dialog.h"

namespace racer::economy {
struct EventResChange;
}

namespace racer::progression {

class TaskGroupView;
struct TaskChange;

class TaskTabListDialog : public core::Dialog<> {
 public:
  void OnClosed() override;
  void Show() override;

 private:
  void OnResChange(const economy::EventResChange& change);
  void OnTaskChanged(const std::vector<TaskChange>& changes);

  engine::Ref<TaskGroupView> panel;
  engine::Ref<engine::SceneObject> coach;
  std::int32_t bpChangeValue = 0;  // pass points earned while the dialog is open

  BOOST_DESCRIBE_CLASS(TaskTabListDialog, (Dialog<>), (), (), (panel, coach))
};

}  // namespace racer::progression
