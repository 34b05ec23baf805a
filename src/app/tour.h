#pragma once

#include <filesystem>

#include "engine/input/input.h"
#include "engine/loop/engine.h"
#include "engine/loop/time.h"

namespace racer::app {

// Plays the game as a new player does, from the first picture to the end of the first race, back
// home and to the first new friend, and draws each stage to a PNG file. Throws at the stage that is
// not reached.
class Tour {
 public:
  // The servers' races run so many times as fast; so does the tour.
  Tour(engine::Engine& engine, std::filesystem::path folder, int raceSpeed)
      : engine(engine), folder(std::move(folder)), raceSpeed(raceSpeed) {}

  void Play();

 private:
  void PlayFirstRace();
  void PlayRace();
  void DrawCapsule();
  void DrawSettings();
  // Does what a guide asks for, as long as it does, and draws each step.
  void FollowGuide(const char* name);

  void RunFrame();
  void RunFor(double seconds);
  template <class Condition>
  void RunUntil(const char* stage, const Condition& condition);
  // A place on the screen: (0, 0) is the lower left, (1, 1) the upper right.
  void Touch(engine::Vector2 place, engine::TouchPhase phase);
  void Tap(engine::Vector2 place);
  void Draw(const char* name);

  engine::Engine& engine;
  std::filesystem::path folder;
  int raceSpeed;
  int count = 0;
  double lastFrame = engine::Time::SinceStart();
};

}  // namespace racer::app
