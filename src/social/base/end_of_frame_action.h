#pragma once

#include <functional>

#include "engine/base/object.h"

namespace racer::social {

// Runs an action once at the end of the frame, however often Ask was called.
class EndOfFrameAction : public engine::Tracked {
 public:
  explicit EndOfFrameAction(std::function<void()> action) : action(std::move(action)) {}
  void Ask();

 private:
  void Act();

  std::function<void()> action;
  bool isAsked = false;
};

}  // namespace racer::social
