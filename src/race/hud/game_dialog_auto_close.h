#pragma once

#include "core/events/event_bus.h"
#include "engine/scene/scene_object.h"
#include "race/flow/race_events.h"

namespace racer::race {

// Beside a dialog that would only be in the way once an athlete has finished.
template <class T>
class GameDialogAutoCloseBase : public engine::Component {
 public:
  engine::Ref<T> Dialog;

  virtual void ExecutedClose() = 0;

  void OnCreated() override {
    Dialog = GetComponent<T>();
    core::Bus().Subscribe<EventAthleteReachFinish>(
        engine::Bind<&GameDialogAutoCloseBase::ReachFinish>(this));
  }

 private:
  void ReachFinish(const EventAthleteReachFinish&) {
    if (Dialog) ExecutedClose();
  }

  BOOST_DESCRIBE_CLASS(GameDialogAutoCloseBase, (Component), (), (), ())
};

}  // namespace racer::race
