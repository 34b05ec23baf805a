#pragma once

#include "engine/base/object.h"

namespace racer::engine {

// Base of textures, meshes and materials. Destroy ends one; what nobody has destroyed ends with the
// engine, whose graphics it lives in.
class GraphicsObject : public Object {
 public:
  static void DestroyAll();

 protected:
  GraphicsObject();
  ~GraphicsObject() override;

 private:
  std::size_t place;  // in the list of all
};

}  // namespace racer::engine
