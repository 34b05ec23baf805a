#pragma once

#include "engine/data/template_event.h"
#include "engine/tween/tween.h"
#include "engine/ui/appearance.h"
#include "engine/ui/pointer_events.h"

namespace racer::engine {

// A basic button that only clicks. Subclasses add animations and gestures, and call these handlers
// from their own.
class Button : public Component,
               public PointerDownHandler,
               public PointerUpHandler,
               public PointerClickHandler {
 public:
  bool interactable = true;
  TemplateEvent<> click;

  // Whether the button is active and interactable, and no CanvasGroup above disables input.
  bool CanBePressed() const;

  void OnPointerDown(PointerEvent& event) override;
  void OnPointerUp(PointerEvent&) override {}
  void OnPointerClick(PointerEvent& event) override;

 private:
  BOOST_DESCRIBE_CLASS(Button, (Component), (interactable, click), (), ())
};

// An area that continues or closes something by a tap anywhere, such as the ground behind a popup.
// Ignores taps that begin before the player has noticed the area.
class TapArea : public Button {
 public:
  void OnEnabled() override { appearance.Restart(); }
  void OnPointerDown(PointerEvent& event) override;
  void OnPointerClick(PointerEvent& event) override;

 private:
  Appearance appearance;
  bool isMeant = false;  // the last press began late enough

  BOOST_DESCRIBE_CLASS(TapArea, (Button), (), (), ())
};

// A control that a tap switches on or off. `mark` is shown while it is on.
class Toggle : public Component, public PointerClickHandler {
 public:
  bool interactable = true;
  TemplateEvent<bool> changed;
  Ref<SceneObject> mark;

  bool IsOn() const { return isOn; }
  void SetIsOn(bool value);
  void SetIsOnWithoutNotify(bool value);

  void OnCreated() override { Show(false); }
  void OnPointerClick(PointerEvent& event) override;

 protected:
  // Shows the current state, at once or with an animation.
  virtual void Show(bool isMoving);

 private:
  bool isOn = false;
  BOOST_DESCRIBE_CLASS(Toggle, (Component), (interactable, changed, mark), (), (isOn))
};

class Slider;

// A toggle whose handle slides along `slider`: to the right end for on, to the left end for off.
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
