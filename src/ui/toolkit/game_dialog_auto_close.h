/*
 * Finds the dialog of type T on its own object and waits for the finish event, which leads to
 * ExecutedClose() while the dialog exists.
 */
#pragma once

#include "core/events/event_bus.h"
#include "core/events/race_events.h"
#include "engine/scene/scene_object.h"

namespace racer::ui {

// Closes the dialog beside it when an athlete reaches the finish.
template <class T>
class GameDialogAutoCloseBase : public engine::Component {
 public:
  engine::Ref<T> Dialog;

  virtual void ExecutedClose() = 0;

  // A derived class that overrides this must call it, or Dialog stays unset and the event is not
  // received.
  void OnCreated() override {
    Dialog = GetComponent<T>();
    core::Bus().Subscribe<core::EventAthleteReachFinish>(
        engine::Bind<&GameDialogAutoCloseBase::ReachFinish>(this));
  }

 private:
  void ReachFinish(const core::EventAthleteReachFinish&) {
    if (Dialog) ExecutedClose();
  }

  BOOST_DESCRIBE_CLASS(GameDialogAutoCloseBase, (Component), (), (), ())
};

}  // namespace racer::ui
