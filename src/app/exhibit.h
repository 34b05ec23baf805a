#pragma once

#include <string>

namespace racer::engine {
class SceneObject;
}

namespace racer::app {

// Shows a template, model, athlete or track in an empty scene, and adds what it needs to be
// visible: a camera that frames it, light and a floor. Returns null if there is nothing of that
// name. A model or athlete plays the given animation state.
engine::SceneObject* Exhibit(const std::string& name, const std::string& state = {});

}  // namespace racer::app
