#pragma once

#include "engine/scene/transform.h"
#include "engine/tween/tween.h"

namespace racer::home {

// Animations of objects in the living room. `content` is the part that the player sees.
struct MonoAnim {
  static void Click(engine::Transform& content);
  static void DragStart(engine::Transform& content);
  static void DragEnd(engine::Transform& content);        // furniture lands
  static void DragAnimalEnd(engine::Transform& content);  // an athlete lands

  // Enlarge furniture while an athlete that can play there is held over it, and shrink it again.
  static void PlayableAnim(engine::Transform& content);
  static void ResetPlayableAnim(engine::Transform& content);

  // New furniture pops up, and then bobs until it is touched.
  static engine::Tween UnlockAnim(engine::Transform& thing);
  static engine::Tween UnlockIdleAnim(engine::Transform& content);

  // Moves the athlete to its place at once, while the visible part glides there.
  static void InteractionTransfer(engine::Tween& sequence, const engine::Transform& place,
                                  engine::Transform& athlete, engine::Transform& content);
};

}  // namespace racer::home
