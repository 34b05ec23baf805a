#pragma once

#include "home/room/hub_element.h"

namespace racer::home {

class HubInteractAthlete;

// Furniture on which athletes play.
class HubElementPlayable : public HubElementDraggable {
 public:
  const engine::Transform& GetPlayablePoint(int index) const { return *playablePoints.at(index); }
  // What an athlete takes in its hands there: a template.
  const engine::SceneObject& GetToy() const { return *toy; }
  const engine::Transform& GetRestingToy() const { return resting->GetTransform(); }
  // The toy that lies there while nobody has it.
  void Show(bool show);
  // Its own movement while somebody plays; the empty state is rest.
  void Animate(std::string_view state);

 private:
  std::vector<engine::Ref<engine::Transform>> playablePoints;
  engine::Ref<engine::SceneObject> toy, resting, shadow;

  BOOST_DESCRIBE_CLASS(HubElementPlayable, (HubElementDraggable), (), (),
                       (playablePoints, toy, resting, shadow))
};

// How athletes use a kind of furniture. One is dropped there and glides to its place, or sits there
// already when the room appears.
struct HubPlayable {
  int MaxPlayerCount;
  // What it does there, for as long as it stays.
  void (*play)(HubInteractAthlete& athlete, HubElementPlayable& element);
  // Begins while it still glides, not after that.
  bool isQuick;
  // Between the glide and the play; null when there is nothing.
  void (*prepare)(HubInteractAthlete& athlete, HubElementPlayable& element,
                  engine::Tween& sequence);

  // Null for furniture on which nobody plays.
  static const HubPlayable* Find(HubElementType type);
  // The athlete's model must be there.
  static void Apply(HubInteractAthlete& athlete, HubElementPlayable& element, int index);
  static void Enter(HubInteractAthlete& athlete, HubElementPlayable& element, int index);
  static void Exit(HubInteractAthlete& athlete, HubElementPlayable& element);
};

}  // namespace racer::home
