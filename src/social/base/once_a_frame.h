#pragma once

#include <functional>

#include "engine/base/object.h"

namespace racer::social {

// Does something once at the end of a frame, however often it was asked for.
class OnceAFrame : public engine::Tracked {
 public:
  explicit OnceAFrame(std::function<void()> action) : action(std::move(action)) {}
  void Ask();

 private:
  void Act();

  std::function<void()> action;
  bool isAsked = false;
};

}  // namespace racer::social
