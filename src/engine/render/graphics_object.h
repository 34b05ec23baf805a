#pragma once

#include "engine/base/object.h"

namespace racer::engine {

// Base class of textures, meshes and materials. Free them with Destroy. Objects that have not been
// destroyed are freed when the engine stops, while its graphics still exist.
class GraphicsObject : public Object {
 public:
  static void DestroyAll();

 protected:
  GraphicsObject();
  ~GraphicsObject() override;

 private:
  std::size_t place;  // index in the list of all graphics objects
};

}  // namespace racer::engine
