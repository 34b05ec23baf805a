#pragma once

#include <string>

namespace racer::engine {
class SceneObject;
}

namespace racer::app {

// Puts one authored thing into an empty scene, with all that it lacks to be seen by itself: a
// camera that frames it, light and a floor. The name is that of a template, model, athlete or
// track; null when there is none. A model or athlete plays the given animation state.
engine::SceneObject* Exhibit(const std::string& name, const std::string& state = {});

}  // namespace racer::app
