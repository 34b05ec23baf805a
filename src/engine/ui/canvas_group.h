#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::engine {

// Fades everything below its object, and can make it ignore input or let touches through.
class CanvasGroup : public Component {
 public:
  float GetAlpha() const { return alpha; }
  void SetAlpha(float value) { alpha = value; }

  bool isInteractable = true;  // if false, the group's buttons and other widgets ignore input
  bool blocksTouches = true;   // if false, touches pass through the group's graphics

  // Whether all groups on the object and its ancestors are interactable.
  static bool IsInteractable(const SceneObject& object);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  float alpha = 1;

  BOOST_DESCRIBE_CLASS(CanvasGroup, (Component), (isInteractable, blocksTouches), (), (alpha))
};

}  // namespace racer::engine
