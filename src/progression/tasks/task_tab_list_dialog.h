#pragma once

#include "core/dialog/dialog.h"

namespace racer::economy {
struct EventResChange;
}

namespace racer::progression {

class TaskGroupView;

class TaskTabListDialog : public core::Dialog<> {
 public:
  using Dialog<>::CloseWith;
  void CloseWith(std::function<void()> onComplete) override;
  void Show() override;

 private:
  void OnResChange(const economy::EventResChange& change);

  engine::Ref<TaskGroupView> panel;
  std::int32_t bpChangeValue = 0;  // points of the pass that were gained here

  BOOST_DESCRIBE_CLASS(TaskTabListDialog, (Dialog<>), (), (), (panel))
};

}  // namespace racer::progression
