#pragma once

#include "home/room/hub_element.h"

namespace racer::home {

class HubInteractAthlete;

// Furniture that athletes can play on.
class HubElementPlayable : public HubElementDraggable {
 public:
  const engine::Transform& GetPlayablePoint(int index) const { return *playablePoints.at(index); }
  // Returns the template of the object that athletes use while they play.
  const engine::SceneObject& GetToy() const { return *toy; }
  const engine::Transform& GetRestingToy() const { return resting->GetTransform(); }
  // Shows or hides the toy that lies on the furniture while no athlete uses it.
  void Show(bool show);
  // Plays the furniture's own animation while an athlete uses it. An empty state stops it.
  void Animate(std::string_view state);
  // Call it when no athlete uses the furniture any more.
  void Rest();

 private:
  std::vector<engine::Ref<engine::Transform>> playablePoints;
  engine::Ref<engine::SceneObject> toy, resting, shadow;

  BOOST_DESCRIBE_CLASS(HubElementPlayable, (HubElementDraggable), (), (),
                       (playablePoints, toy, resting, shadow))
};

// How athletes play on a type of furniture. Enter moves an athlete that was dropped on the
// furniture to its place. Apply puts an athlete in its place at once, when the room appears.
struct HubPlayable {
  int MaxPlayerCount;
  // Starts what the athlete does on the furniture until Exit.
  void (*play)(HubInteractAthlete& athlete, HubElementPlayable& element);
  // Whether `play` starts before the athlete has reached its place.
  bool isQuick;
  // If not null, used instead of `play` after the move. Adds steps to the sequence, such as
  // fetching the ball, and then starts to play.
  void (*prepare)(HubInteractAthlete& athlete, HubElementPlayable& element,
                  engine::Tween& sequence);

  // Returns null for furniture that athletes cannot play on.
  static const HubPlayable* Find(HubElementType type);
  // The athlete's model must have loaded.
  static void Apply(HubInteractAthlete& athlete, HubElementPlayable& element, int index);
  static void Enter(HubInteractAthlete& athlete, HubElementPlayable& element, int index);
  static void Exit(HubInteractAthlete& athlete, HubElementPlayable& element);
};

}  // namespace racer::home
