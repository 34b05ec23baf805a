#pragma once

#include "engine/host/host.h"

namespace racer::engine {

// A screen without a user: tests and pictures change it.
class ResizableHost : public Host {
 public:
  virtual void SetScreenSize(Vector2 size) = 0;
};
// Of the running engine, which must have such a host.
void SetScreenSize(Vector2 size);

}  // namespace racer::engine
