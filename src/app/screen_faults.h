#pragma once

#include <string>
#include <vector>

namespace racer::engine {
class SceneObject;
}

namespace racer::app {

// What players would take for a mistake in all that stands below the object: a text that is empty,
// cut, the key of another one or without letters in its font, and pictures that are not there. Each
// begins with the object's place: "panel/title: …".
std::vector<std::string> FindScreenFaults(const engine::SceneObject& screen);

// The words that can be seen there, each with its place: "panel/title: Tasks".
std::vector<std::string> ReadWords(const engine::SceneObject& screen);

}  // namespace racer::app
