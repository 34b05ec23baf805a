#pragma once

#include "engine/host/host.h"

namespace racer::engine {

// A host without a display, which tests and screenshots resize.
class ResizableHost : public Host {
 public:
  virtual void SetScreenSize(Vector2 size) = 0;
};
// Resizes the screen of the running engine, whose host must be a ResizableHost.
void SetScreenSize(Vector2 size);

}  // namespace racer::engine
