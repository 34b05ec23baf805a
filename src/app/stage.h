#pragma once

namespace racer::engine {
class SceneObject;
}

namespace racer::app {

// Adds to the scene what an object lacks to be seen by itself: a camera that frames it, light, and
// a floor for its shadow. What the object brings stays as it is.
void PutOnStage(engine::SceneObject& object);

}  // namespace racer::app
