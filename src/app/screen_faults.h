#pragma once

#include <string>
#include <vector>

namespace racer::engine {
class SceneObject;
}

namespace racer::app {

// Returns everything below the object that players would notice as an error: texts that are empty,
// cut off, not translated or without glyphs in their font, and missing images. Each line begins
// with the path of the object: "panel/title: …".
std::vector<std::string> FindScreenFaults(const engine::SceneObject& screen);

// Returns the visible texts below the object, each with its path: "panel/title: Tasks".
std::vector<std::string> GetVisibleTexts(const engine::SceneObject& screen);

}  // namespace racer::app
