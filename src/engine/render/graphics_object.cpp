/*
 * Tracks all living graphics objects in one list, where each object knows its own index and can
 * leave without a search.
 */
#include "engine/render/graphics_object.h"

#include <vector>

namespace racer::engine {
namespace {

std::vector<GraphicsObject*>& All() {
  static std::vector<GraphicsObject*> all;
  return all;
}

}  // namespace

GraphicsObject::GraphicsObject() : place(All().size()) { All().push_back(this); }

GraphicsObject::~GraphicsObject() {
  // Update the moved object's index before the last entry is popped.
  All().back()->place = place;
  All()[place] = All().back();
  All().pop_back();
}

void GraphicsObject::DestroyAll() {
  for (GraphicsObject* object : All()) Destroy(object);
}

}  // namespace racer::engine
