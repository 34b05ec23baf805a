#pragma once

#include "engine/scene/scene_object.h"
#include "engine/task/task.h"

namespace racer::launch {

// Starts the services of the whole process, in the order of their dependencies.
struct ApplicationModule {
  static void Startup();
  // Adds information about the program to crash reports.
  static void SetEngineLog();
};

// The entry point of the game, in the first scene. Applies the settings when it is created, and
// then starts the platform, the services and the login.
class Launcher : public engine::Component {
 public:
  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  engine::Task<> Run();

  BOOST_DESCRIBE_CLASS(Launcher, (Component), (), (), ())
};

}  // namespace racer::launch
