#pragma once

#include "engine/data/authored_event.h"
#include "engine/tween/tween.h"
#include "engine/ui/pointer_events.h"

namespace racer::engine {

// The plain button: it clicks, and nothing else. Subclasses add looks and further gestures; they
// call these handlers from their own.
class Button : public Component,
               public PointerDownHandler,
               public PointerUpHandler,
               public PointerClickHandler {
 public:
  bool interactable = true;
  AuthoredEvent<> click;

  // Interactable, and no group above refuses input.
  bool CanBePressed() const;

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent&) override {}
  void OnPointerClick(PointerEvent& event) override;

 private:
  BOOST_DESCRIBE_CLASS(Button, (Component), (interactable, click), (), ())
};

// On or off. `mark` is shown while it is on.
class Toggle : public Component, public PointerClickHandler {
 public:
  bool interactable = true;
  AuthoredEvent<bool> changed;
  Ref<SceneObject> mark;

  bool IsOn() const { return isOn; }
  void SetIsOn(bool value);
  void SetIsOnWithoutNotify(bool value);

  void OnCreated() override { Show(false); }
  void OnPointerClick(PointerEvent& event) override;

 protected:
  // The present state; at once, or in a movement when somebody has just changed it.
  virtual void Show(bool isMoving);

 private:
  bool isOn = false;
  BOOST_DESCRIBE_CLASS(Toggle, (Component), (interactable, changed, mark), (), (isOn))
};

class Slider;

// A toggle whose handle slides over: the slider's ends are off and on.
class Switch : public Toggle {
 public:
  Ref<Slider> slider;

 protected:
  void Show(bool isMoving) override;

 private:
  Tween slide;

  BOOST_DESCRIBE_CLASS(Switch, (Toggle), (slider), (), ())
};

}  // namespace racer::engine
