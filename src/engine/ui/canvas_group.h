#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::engine {

// Fades everything in a rectangle together, and lets touches through or keeps them out.
class CanvasGroup : public Component {
 public:
  float GetAlpha() const { return alpha; }
  void SetAlpha(float value) { alpha = value; }

  bool isInteractable = true;  // else buttons and other widgets below refuse input
  bool blocksTouches = true;   // else touches fall through all graphics below

  // What the groups on the object and its ancestors allow together.
  static bool IsInteractable(const SceneObject& object);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  float alpha = 1;

  BOOST_DESCRIBE_CLASS(CanvasGroup, (Component), (isInteractable, blocksTouches), (), (alpha))
};

}  // namespace racer::engine
