#pragma once

#include "engine/text/styled_text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"

namespace racer::engine {
class SpriteRenderer;
class WorldText;
}  // namespace racer::engine

namespace racer::core {

// What views do to their elements all the time. Missing and destroyed elements are left alone,
// except for canvas groups.
class DizozIvi {
 public:
  // The object's own flag. False when nothing had to change.
  static bool SetActiveVirtual(const engine::Ref<engine::SceneObject>& obj, bool isActive);
  static bool SetActiveVirtual(const engine::Ref<engine::Component>& component, bool isActive);

  // Shows or hides everything in the group; hidden things let touches through.
  static void SetCanvasGroupActive(engine::CanvasGroup& group, bool active,
                                   bool blocksRaycasts = true);
  static bool IsCanvasGroupActive(const engine::CanvasGroup& group);

  static void SetAlpha(const engine::Ref<engine::Graphic>& target, float alpha);
  static void SetAlpha(const engine::Ref<engine::SpriteRenderer>& target, float alpha);
  static void SetAlpha(const engine::Ref<engine::WorldText>& target, float alpha);

  // To its parent's place, turn and size.
  static void Normalize(engine::Transform& transform);

  // False when there is no label.
  static bool SafeValue(const engine::Ref<engine::StyledText>& label, std::string_view value);
};

}  // namespace racer::core
