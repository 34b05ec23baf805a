#pragma once

#include "engine/base/singleton.h"

namespace racer::launch {

// Published when the application goes to the background or comes back.
struct EventApplicationPause {
  bool PauseStatus = false;
};

// Lives as long as the process. In each frame, it passes received messages to their handlers before
// any other component runs.
class AppInstance : public engine::MonoSingleton<AppInstance> {
 public:
  static constexpr int executionOrder = -1000;

  void OnCreated() override;
  void OnUpdate() override;

  // Returns the time since the last frame. After a pause, this is how long the player was away.
  double GetSecondsSinceLastFrame() const;

 private:
  void GoBack();
  void OnPaused() { Report(true); }
  void OnResumed() { Report(false); }
  void Report(bool pauseStatus);

  double lastFrame = 0;

  BOOST_DESCRIBE_CLASS(AppInstance, (Component), (), (), ())
};

}  // namespace racer::launch
