#pragma once

#include "engine/text/styled_text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"

namespace racer::engine {
class SpriteRenderer;
class WorldText;
}  // namespace racer::engine

namespace racer::core {

// Common operations on the elements of views. Null and destroyed elements are ignored.
class DizozIvi {
 public:
  // Sets the object's active flag. Returns whether that changed it.
  static bool SetActiveVirtual(const engine::Ref<engine::SceneObject>& obj, bool isActive);
  static bool SetActiveVirtual(const engine::Ref<engine::Component>& component, bool isActive);

  // Shows or hides the whole group. A hidden group lets touches through.
  static void SetCanvasGroupActive(engine::CanvasGroup& group, bool active,
                                   bool blocksRaycasts = true);
  static bool IsCanvasGroupActive(const engine::CanvasGroup& group);

  static void SetAlpha(const engine::Ref<engine::Graphic>& target, float alpha);
  static void SetAlpha(const engine::Ref<engine::SpriteRenderer>& target, float alpha);
  static void SetAlpha(const engine::Ref<engine::WorldText>& target, float alpha);

  // Resets the local position, rotation and scale.
  static void Normalize(engine::Transform& transform);

  // Sets the label's text. Returns false if there is no label.
  static bool SafeValue(const engine::Ref<engine::StyledText>& label, std::string_view value);
};

}  // namespace racer::core
