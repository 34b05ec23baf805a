// Bodies to come.
#pragma GCC diagnostic ignored "-Wunused-parameter"
#include "race/engine/units/interact_unit.h"

namespace racer::race {

// Creates no unit: each call throws engine::MissingObject, whatever the model id or parent.
InteractUnit& InteractUnitUtil::Create(int modelId, engine::SceneObject* parent) {
  throw engine::MissingObject();
}

}  // namespace racer::race
