#pragma once

#include "home/hub/hub_data.h"

namespace racer::engine {
class Tween;
}

namespace racer::home {

class HubElementPlayable;
class HubInteractAthlete;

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
