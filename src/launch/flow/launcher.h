#pragma once

#include "engine/scene/scene_object.h"
#include "engine/task/task.h"

namespace racer::launch {

// What the whole process needs, in the order in which the parts rely on each other.
struct ApplicationModule {
  static void Startup();
  // What the report of a crash tells of the program.
  static void SetEngineLog();
};

// The entry of the game's own logic, in the first scene: settings when it is created, then the
// platform, the services and the login.
class Launcher : public engine::Component {
 public:
  void OnCreated() override;
  void OnFirstFrame() override;

 private:
  engine::Task<> Run();

  BOOST_DESCRIBE_CLASS(Launcher, (Component), (), (), ())
};

}  // namespace racer::launch
