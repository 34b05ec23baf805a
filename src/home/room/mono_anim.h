#pragma once

#include "engine/scene/transform.h"
#include "engine/tween/tween.h"

namespace racer::home {

// How things of the living room move when they are touched. All take the part that the player sees,
// and put it back to its rest first.
struct MonoAnim {
  static void Click(engine::Transform& content);
  static void DragStart(engine::Transform& content);
  static void DragEnd(engine::Transform& content);        // furniture
  static void DragAnimalEnd(engine::Transform& content);  // an athlete lands

  // An athlete is held over furniture on which it could play.
  static void PlayableAnim(engine::Transform& content);
  static void ResetPlayableAnim(engine::Transform& content);

  // New furniture pops up, and bobs until it is touched.
  static engine::Tween UnlockAnim(engine::Transform& thing);
  static engine::Tween UnlockIdleAnim(engine::Transform& content);

  // The athlete stands at the place at once, and what the player sees of it glides there.
  static void InteractionTransfer(engine::Tween& sequence, const engine::Transform& place,
                                  engine::Transform& athlete, engine::Transform& content);
};

}  // namespace racer::home
